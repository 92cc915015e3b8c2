import { observer } from 'mobx-react-lite';
import { type ComponentType, useState } from 'react';
import type { LoginForm } from '../../core/auth/loginFlow';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Spinner } from '../../ui/basics/Spinner';
import { Icon } from '../../ui/icons/Icon';
import { lazy } from '../../ui/navigation/lazy';
import { useBack, useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Brand } from './Brand';
import { ErrorCard } from './ErrorCard';
import { followLogin } from './followLogin';
import { HowToUse } from './HowToUse';
import { NewPasswordForm } from './NewPasswordForm';
import { RecoveryForm } from './RecoveryForm';
import { RegistrationForm } from './RegistrationForm';
import { SignInForm } from './SignInForm';
import styles from './SignInPage.module.css';

const ServerChooser = lazy(() => import('./ServerChooser'));

const forms: Record<LoginForm, ComponentType> = {
  login: SignInForm,
  registration: RegistrationForm,
  recovery: RecoveryForm,
  newPassword: NewPasswordForm,
};

/** The page for sign-in, registration and a new password. */
export default observer(function SignInPage() {
  const app = useApp();
  const navigator = useNavigator();
  const [showsDetails, setShowsDetails] = useState(false);
  useHolder(() => followLogin(app, navigator));
  const { login, theme } = app;
  const { form, phase, message, hasDeveloperOptions } = login;
  const Form = forms[form];

  return (
    <div className={styles.ground} style={{ '--ground': theme.isDark ? '#000' : '#fff' }}>
      <PageFrame>
        <div className={styles.page}>
          <span className={styles.above} />
          <Brand />
          <span className={styles.between} />
          <div className={styles.form} inert={phase !== 'idle'}>
            {message && (
              <ErrorCard message={message} showsDetails={showsDetails} onDetails={() => setShowsDetails(true)} />
            )}
            <Form />
            {form !== 'login' && <BackToSignIn />}
          </div>
          <span className={styles.below} />
          <footer className={styles.footer} inert={phase !== 'idle'}>
            <HowToUse />
            {hasDeveloperOptions && <ServerChooser />}
          </footer>
          {phase !== 'idle' && (
            <div className={styles.progress} role="status">
              {phase === 'loading' ? (
                <Spinner size={40} label={translate('Loading')} />
              ) : (
                <Icon name="check" size={60} />
              )}
            </div>
          )}
        </div>
      </PageFrame>
    </div>
  );
});

/** "Back" leads from the other forms to the sign-in form, not out of the app. */
function BackToSignIn() {
  const { login } = useApp();
  useBack(() => {
    if (login.phase === 'idle') login.show('login');
  });
  return null;
}
