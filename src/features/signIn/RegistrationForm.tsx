import { observer } from 'mobx-react-lite';
import { beginsWithEmail, isGoodPassword } from '../../core/auth/credentials';
import type { LoginFlow } from '../../core/auth/loginFlow';
import type { LoginMessage } from '../../core/auth/loginMessage';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { CheckBox } from '../../ui/basics/CheckBox';
import { useNavigator } from '../../ui/navigation/page';
import { EmailField, Field, Form, LinkRow, Submit } from './Form';
import { passwordRules, watchedPassword } from './passwordRules';
import styles from './RegistrationForm.module.css';
import { Rules } from './Rules';
import { TextLink } from './TextLink';

export const RegistrationForm = observer(function RegistrationForm() {
  const { login } = useApp();
  const navigator = useNavigator();
  const filter = watchedPassword((isFine) => login.show('registration', isFine ? undefined : passwordRules()));
  const submit = () => {
    const problem = problemWith(login);
    if (problem) login.show('registration', problem);
    else void login.register();
  };

  return (
    <Form>
      <EmailField id="registration.email" />
      <Field
        name="password"
        id="registration.password"
        kind="password"
        placeholder={translate('password')}
        autoComplete="new-password"
        filter={filter}
      />
      <Field
        name="passwordAgain"
        id="registration.password_again"
        kind="password"
        placeholder={translate('password')}
        autoComplete="new-password"
        filter={filter}
        // Enter doesn't submit, since the keyboard has covered the checkbox for the rules.
        onDone={() => undefined}
      />
      <LinkRow>
        <TextLink id="registration.to_login" onPress={() => login.show('login')}>
          {translate('Login')}
        </TextLink>
        <div className={styles.rules}>
          <CheckBox
            id="registration.rules_agreed"
            isChecked={login.acceptsRules}
            onChange={(isChecked) => login.acceptRules(isChecked)}
          >
            {translate('I agree with the ')}
          </CheckBox>
          <TextLink id="registration.rules_text" onPress={() => void navigator.sheet(Rules, {})}>
            {translate('rules.')}
          </TextLink>
        </div>
      </LinkRow>
      <Submit id="registration.submit" label={translate('Registration')} onPress={submit} />
    </Form>
  );
});

function problemWith({ fields, acceptsRules }: LoginFlow): LoginMessage | undefined {
  const { email, password, passwordAgain } = fields;
  if (!beginsWithEmail(email)) return { title: translate('email.unfit') };
  if (!password || !passwordAgain) return { title: translate('fields.empty') };
  if (!isGoodPassword(password) || !isGoodPassword(passwordAgain)) return passwordRules();
  if (password !== passwordAgain) return { title: translate('Пароли не совпадают.') };
  return acceptsRules ? undefined : { title: translate('rules_error_hint') };
}
