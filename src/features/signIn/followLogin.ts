import { reaction } from 'mobx';
import type { App } from '../../core/app';
import type { LoginNotice } from '../../core/auth/loginFlow';
import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

const AccessCodePage = lazy(() => import('../lock/AccessCodePage'));
const BiometricOfferPage = lazy(() => import('../lock/BiometricOfferPage'));

const welcomeTime = 1000;

/** Opens the notices of the sign-in page, and the steps between a sign-in and the home. */
export function followLogin(app: App, navigator: AppNavigator): { open(): void; close(): void } {
  const { login } = app;
  let reactions: (() => void)[] = [];
  return {
    open() {
      reactions = [
        reaction(
          () => login.notice,
          (notice) => notice && void showNotice(notice, app, navigator),
          { fireImmediately: true },
        ),
        reaction(
          () => login.phase === 'entered',
          (hasEntered) => hasEntered && void openHome(app, navigator),
          { fireImmediately: true },
        ),
      ];
    },
    close() {
      for (const end of reactions) end();
    },
  };
}

async function showNotice(notice: LoginNotice, { login }: App, navigator: AppNavigator): Promise<void> {
  const { email } = login.fields;
  login.noticeShown();
  const wording = {
    registrationEmailSent: { title: translate('Registration'), text: translate('registration.emailSent') },
    recoveryEmailSent: { title: translate('Passwrod recovering'), text: translate('Check your email') },
    passwordChanged: { title: translate('password.changed') },
    accountActivated: { title: translate('account.activated') },
    emailUnconfirmed: { title: translate('Check your mail'), text: email },
  }[notice];
  const label = translate(notice === 'emailUnconfirmed' ? 'Ok' : 'Close');
  await showAlert(navigator, { ...wording, actions: [{ id: 'login.dialog.close', label }] });
}

/** Offers an access code, then opens the home. Demo accounts need no code. */
async function openHome({ login, lock, session }: App, navigator: AppNavigator): Promise<void> {
  if (session.isDemo) await new Promise((resolve) => setTimeout(resolve, welcomeTime));
  else {
    const choice = await navigator.push(AccessCodePage, { purpose: 'first' });
    if (login.phase !== 'entered') return;
    if (!choice) return login.cancel();
    if (choice === 'later') await lock.disable();
    else if ((await lock.biometricKinds())?.length)
      await lock.setBiometrics((await navigator.push(BiometricOfferPage, {})) === true);
  }
  // Otherwise a link was opened meanwhile, which takes over.
  if (login.phase === 'entered') login.openHome();
}
