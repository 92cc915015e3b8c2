import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { refusalText } from '../../core/api/showRefusal';
import { AccountCalls } from '../../core/auth/accountCalls';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { confirmInSheet } from '../../ui/dialogs/confirmInDialog';
import { showAlert } from '../../ui/dialogs/showAlert';
import { TextField } from '../../ui/fields/TextField';
import { ContentCard } from '../../ui/frames/ContentCard';
import { TitleBar } from '../../ui/frames/TitleBar';
import { BackButton } from '../../ui/navigation/BackButton';
import { useBack, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { finishSignOut } from './finishSignOut';
import { Form, useFormWork } from './Form';

/** Deletes the account. Only the new cabinet asks for the password. */
export default observer(function AccountRemovalPage({ close }: { close: () => void }) {
  const { access } = useApp();
  // Kept in state, since signing out switches to the old cabinet while the page is still on screen.
  const [isOld] = useState(access.cabinet === 'old');
  return isOld ? <OldAccountRemoval /> : <AccountRemoval close={close} />;
});

const AccountRemoval = observer(function AccountRemoval({ close }: { close: () => void }) {
  const app = useApp();
  const navigator = useNavigator();
  const [password, setPassword] = useState('');
  const [isDeleted, setDeleted] = useState(false);
  const { isBusy, error, run } = useFormWork(translate('Remove account'), async () => {
    if (!password) return translate('Enter your current password to delete your account.');
    const choice = await showAlert(navigator, {
      title: translate('Remove account'),
      text: translate('This permanently deletes your account. This action cannot be undone.'),
      actions: [
        { id: 'cancel', label: translate('Cancel') },
        { id: 'remove', label: translate('Remove'), isDestructive: true },
      ],
    });
    if (choice !== 'remove') return undefined;
    const { token } = app.access;
    await new AccountCalls(app).deleteAccount(password);
    setPassword('');
    setDeleted(true);
    await finishSignOut(app, token);
    return undefined;
  });
  useBack(() => {
    if (!isBusy) close();
  });

  const back = <BackButton isDisabled={isBusy} onPress={close} />;
  return (
    <PageFrame bar={<TitleBar title={translate('Remove account')} leading={back} />}>
      <ContentCard>
        <Form
          submit={{
            label: translate('Remove account'),
            id: 'account.delete.submit',
            kind: 'text',
            isDestructive: true,
          }}
          isBusy={isBusy}
          error={error}
          onSubmit={run}
          done={isDeleted ? translate('Your account has been deleted.') : undefined}
        >
          <p>{translate('This permanently deletes your account. This action cannot be undone.')}</p>
          <p>{translate('Enter your current password to delete your account.')}</p>
          <TextField
            kind="password"
            placeholder={translate('password')}
            value={password}
            onChange={setPassword}
            autoComplete="current-password"
            isDisabled={isBusy || isDeleted}
            id="account.delete.password"
          />
        </Form>
      </ContentCard>
    </PageFrame>
  );
});

const OldAccountRemoval = observer(function OldAccountRemoval() {
  const app = useApp();
  const navigator = useNavigator();
  const remove = async () => {
    const isDeleted = await confirmInSheet(navigator, {
      title: translate('Do you want to remove your account?'),
      confirmText: translate('Remove'),
      isDestructive: true,
      id: 'account.delete',
      run: () => new AccountCalls(app).deleteOldAccount(),
      errorText: refusalText,
    });
    if (!isDeleted) return;
    await showAlert(navigator, {
      title: translate('Account removal'),
      text: translate('Your acoount has been removed.'),
      actions: [{ id: 'ok', label: translate('Ok') }],
    });
    await app.session.signOut('user');
  };

  return (
    <PageFrame bar={<TitleBar title={translate('Account removal')} />}>
      <Section look="card">
        <Row
          title={translate('Remove account')}
          isDestructive
          onPress={() => void remove()}
          hidesChevron
          id="account.delete"
        />
      </Section>
    </PageFrame>
  );
});
