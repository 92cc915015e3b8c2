import { observer } from 'mobx-react-lite';
import { isGoodPassword } from '../../core/auth/credentials';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Field, Form, Submit } from './Form';
import styles from './NewPasswordForm.module.css';
import { passwordFilter, passwordRules } from './passwordRules';
import { TextLink } from './TextLink';

/** The form for a new password, opened by a link from an e-mail. */
export const NewPasswordForm = observer(function NewPasswordForm() {
  const { login } = useApp();
  const submit = () => {
    const { password, passwordAgain } = login.fields;
    if (!isGoodPassword(password)) login.show('newPassword', passwordRules());
    else if (password !== passwordAgain) login.show('newPassword', { title: translate('Пароли не совпадают') });
    else void login.setPassword();
  };
  return (
    <Form>
      <h1 className={styles.title}>{translate('password.restore')}</h1>
      <Field
        name="password"
        id="reset.password"
        kind="password"
        placeholder={translate('password.new')}
        autoComplete="new-password"
        filter={passwordFilter}
      />
      <Field
        name="passwordAgain"
        id="reset.password_again"
        kind="password"
        placeholder={translate('password.repeat')}
        autoComplete="new-password"
        onDone={submit}
      />
      <Submit id="reset.submit" label={translate('password.save')} onPress={submit} />
      <TextLink id="reset.to_login" onPress={() => login.show('login')}>
        {translate('Login')}
      </TextLink>
    </Form>
  );
});
