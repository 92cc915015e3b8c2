import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { EmailField, Field, Form, LinkRow, Submit } from './Form';
import styles from './SignInForm.module.css';
import { TextLink } from './TextLink';

const QrSignInPage = lazy(() => import('../qrSignIn/QrSignInPage'));

export const SignInForm = observer(function SignInForm() {
  const { login, access } = useApp();
  const navigator = useNavigator();
  const isNew = access.cabinet === 'new';

  const submit = () => {
    const { email, password } = login.fields;
    if (email && password) void login.signIn();
    else login.show('login', { title: translate('login_andPass_fields_error_hint') });
  };
  const showCode = async () => {
    const server = access.address;
    const token = await navigator.push(QrSignInPage, { server });
    if (token && access.cabinet === 'new') await login.signInByQr(token, server);
  };

  return (
    <Form>
      <EmailField id="login.email" />
      <Field
        name="password"
        id="login.password"
        kind="password"
        placeholder={translate('password')}
        autoComplete="current-password"
        onDone={submit}
      />
      <LinkRow>
        <TextLink id="login.to_registration" onPress={() => login.show('registration')}>
          {translate('Registration')}
        </TextLink>
        <TextLink id="login.to_recovery" onPress={() => login.show('recovery')}>
          {translate('Forgot password?')}
        </TextLink>
      </LinkRow>
      <Submit id="login.submit" label={translate('Login')} onPress={submit} />
      <div className={styles.others}>
        {isNew && login.hasDeveloperOptions && (
          <div className={styles.admin}>
            <Submit id="login.admin" label={translate('Войти как Admin')} onPress={() => void login.signInAsAdmin()} />
          </div>
        )}
        {isNew && (
          <TextLink id="login.qr" onPress={() => void showCode()}>
            {translate('Sign in with QR code')}
          </TextLink>
        )}
        <TextLink id="login.demo" onPress={() => void login.signInAsGuest()}>
          {translate('Demo Login')}
        </TextLink>
      </div>
    </Form>
  );
});
