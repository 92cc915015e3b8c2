import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { App } from '../../core/app';
import { AccountCalls } from '../../core/auth/accountCalls';
import { isGoodPassword } from '../../core/auth/credentials';
import { translate } from '../../core/texts/translate';
import { decide } from '../../ui/decide/decide';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { DoneStep } from './DoneStep';
import { finishSignOut } from './finishSignOut';
import { Form, useFormWork } from './Form';
import { noPasswords, PasswordFields, type Passwords } from './PasswordFields';

const OldPasswordPage = lazy(() => import('./OldPasswordPage'));

/** Changes the account's password. In the new cabinet the user has to sign in again afterwards. */
export async function changePassword(navigator: AppNavigator, app: App): Promise<void> {
  if (app.access.cabinet === 'old') return navigator.push(OldPasswordPage, {});
  await decide(navigator, (ask) =>
    ask<void>({
      title: translate('Change password'),
      subtitle: translate('After changing your password, sign in again.'),
      content: () => <PasswordForm app={app} onChanged={() => void showPasswordChanged(navigator)} />,
    }),
  );
}

/** Confirms the change, above the sign-in page. */
function showPasswordChanged(navigator: AppNavigator): Promise<void> {
  const text = translate('Password changed. Sign in again.');
  return decide(
    navigator,
    (ask) =>
      ask<void>({
        title: translate('Change password'),
        content: (step) => <DoneStep id="account.password.done" text={text} onClose={step.answer} />,
      }),
    { stays: true },
  );
}

const PasswordForm = observer(function PasswordForm({ app, onChanged }: { app: App; onChanged: () => void }) {
  const [passwords, setPasswords] = useState(noPasswords);
  const { isBusy, error, run } = useFormWork(translate('Change password'), async () => {
    const problem = problemWith(passwords);
    if (problem) return problem;
    const { token } = app.access;
    await new AccountCalls(app).changePassword(passwords.oldPassword, passwords.newPassword);
    await finishSignOut(app, token, onChanged);
    return undefined;
  });
  return (
    <Form
      submit={{ label: translate('Save'), id: 'account.password.save' }}
      isBusy={isBusy}
      error={error}
      onSubmit={run}
    >
      <PasswordFields passwords={passwords} onChange={setPasswords} isDisabled={isBusy} />
    </Form>
  );
});

function problemWith({ oldPassword, newPassword, repeatedPassword }: Passwords): string | undefined {
  if (!oldPassword) return translate('Enter old password');
  if (!isGoodPassword(newPassword)) return translate('Use 8–25 Latin letters, digits or allowed symbols.');
  return newPassword === repeatedPassword ? undefined : translate('Passwords do not match.');
}
