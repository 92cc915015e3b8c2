import { useState } from 'react';
import type { App } from '../../core/app';
import { AccountCalls } from '../../core/auth/accountCalls';
import { isGoodPassword } from '../../core/auth/credentials';
import { translate } from '../../core/texts/translate';
import { decide } from '../../ui/decide/decide';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { lazy } from '../../ui/navigation/lazy';
import { Done } from './Done';
import { Form } from './Form';
import { noPasswords, PasswordFields, type Passwords } from './PasswordFields';

const OldPasswordPage = lazy(() => import('./OldPasswordPage'));

/** Changes the account's password. In the new cabinet the user signs in again afterwards. */
export async function changePassword(navigator: AppNavigator, app: App): Promise<void> {
  if (app.access.cabinet === 'old') return navigator.push(OldPasswordPage, {});
  const title = translate('Change password');
  // The last step stands over the sign-in form.
  const outlivesSignOut = { stays: true };
  await decide(
    navigator,
    async (ask) => {
      await ask<void>({
        id: 'form',
        title,
        subtitle: translate('After changing your password, sign in again.'),
        content: (step) => <PasswordForm app={app} onDone={step.answer} />,
      });
      await ask<void>({
        id: 'done',
        title,
        canGoBack: false,
        content: (step) => (
          <Done id="account.password.done" text={translate('Password changed. Sign in again.')} onClose={step.answer} />
        ),
      });
    },
    outlivesSignOut,
  );
}

function PasswordForm({ app, onDone }: { app: App; onDone: () => void }) {
  const [passwords, setPasswords] = useState(noPasswords);
  const save = async () => {
    const problem = problemWith(passwords);
    if (problem) return problem;
    await new AccountCalls(app.newCabinet, app.oldCabinet).changePassword(passwords.old, passwords.wanted);
    await app.session.signOut('user');
    setPasswords(noPasswords);
    onDone();
    return undefined;
  };
  return (
    <Form submitLabel={translate('Save')} submitId="account.password.save" onSubmit={save}>
      {(isBusy) => <PasswordFields passwords={passwords} onChange={setPasswords} isDisabled={isBusy} />}
    </Form>
  );
}

function problemWith({ old, wanted, repeated }: Passwords): string | undefined {
  if (!old) return translate('Enter old password');
  if (!isGoodPassword(wanted)) return translate('Use 8–25 Latin letters, digits or allowed symbols.');
  return wanted === repeated ? undefined : translate('Passwords do not match.');
}
