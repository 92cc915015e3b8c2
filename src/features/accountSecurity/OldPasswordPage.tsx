import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { SessionFailure } from '../../core/api/errors';
import { showRefusal } from '../../core/api/showRefusal';
import { AccountCalls } from '../../core/auth/accountCalls';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { showAlert } from '../../ui/dialogs/showAlert';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { noPasswords, PasswordFields, type Passwords } from './PasswordFields';

/** Changes the password in the old cabinet, which alone decides whether a password is good enough. */
export default observer(function OldPasswordPage({ close }: { close: () => void }) {
  const app = useApp();
  const { notices } = app;
  const navigator = useNavigator();
  const [passwords, setPasswords] = useState(noPasswords);
  const { isBusy, run } = useTaskRunner((failure) => {
    if (!(failure instanceof SessionFailure)) showRefusal(notices, failure);
  });

  const save = async () => {
    const problem = problemWith(passwords);
    if (problem) {
      await showAlert(navigator, { title: problem, actions: [{ id: 'close', label: translate('Close') }] });
      return;
    }
    const { oldPassword, newPassword, repeatedPassword } = passwords;
    await run(async () => {
      await new AccountCalls(app).changeOldPassword(oldPassword, newPassword, repeatedPassword);
      close();
      notices.show({ title: translate('Пароль изменен.'), tone: 'success' });
    });
  };

  const action = <Button kind="text" label={translate('Save')} isBusy={isBusy} onPress={() => void save()} />;
  return (
    <PageFrame bar={<TitleBar title={translate('Change password')} action={action} />}>
      <Section look="card">
        <PasswordFields passwords={passwords} onChange={setPasswords} look="row" isDisabled={isBusy} />
      </Section>
    </PageFrame>
  );
});

function problemWith({ oldPassword, newPassword, repeatedPassword }: Passwords): string | undefined {
  if (!oldPassword) return translate('Enter old password');
  if (!newPassword) return translate('Enter new password');
  if (!repeatedPassword) return translate('Confirm new password');
  return newPassword === repeatedPassword ? undefined : translate('New password and irs confirmation are not equal');
}
