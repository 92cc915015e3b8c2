import { observer } from 'mobx-react-lite';
import { CopyButton } from '../../../controls/RowGroups';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import { SessionFailure } from '../../../core/api/errors';
import { showRefusal } from '../../../core/api/showRefusal';
import { translate } from '../../../core/texts/translate';
import { phoneNumber } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import { Icon } from '../../../ui/icons/Icon';
import { lazy } from '../../../ui/navigation/lazy';
import { useHolder } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { confirmSignOut } from '../confirmSignOut';
import styles from '../more.module.css';
import { Profile } from './profile';

const AccountRemovalPage = lazy(() => import('../../accountSecurity/AccountRemovalPage'));

const maxPhoneLength = 13;

/** The profile of the old cabinet's user, with sign-out, password change and account removal. */
export default observer(function ProfilePage() {
  const { app } = useServices();
  const profile = useHolder(() => new Profile(app));
  const save = async () => {
    try {
      await profile.save();
    } catch (failure) {
      if (!(failure instanceof SessionFailure)) showRefusal(app.notices, failure);
      throw failure;
    }
  };
  return (
    <LoadedPage
      title={translate('Account')}
      source={profile.loading}
      save={save}
      isSaving={profile.isSaving}
      below={<AccountActions profile={profile} />}
    >
      {(supportNumber) => (
        <div className={styles.part}>
          {/* `save` shows its failures itself. */}
          <UnsavedGuard draft={profile} save={() => save().catch(() => {})} />
          <Section look="card">
            <div className={`${styles.account} ${styles.support}`}>
              <Icon name="assets/icons/Avatar.svg" size={21} />
              id: {supportNumber.replace(' ', '  ')}
            </div>
          </Section>
          <Fields profile={profile} />
          <Section look="card">
            <Row
              title={translate('id:')}
              value={supportNumber}
              trailing={<CopyButton text={supportNumber} done={translate('id copied')} id="profile.copy" />}
            />
          </Section>
        </div>
      )}
    </LoadedPage>
  );
});

const Fields = observer(function Fields({ profile }: { profile: Profile }) {
  const { name, phone, email } = profile;
  return (
    <Section look="card" footer={translate('Edit Your name')}>
      <TextField
        look="row"
        label={translate('Name')}
        value={name}
        onChange={(text) => profile.change({ name: text })}
        autoComplete="name"
        id="profile.name"
      />
      <TextField
        kind="phone"
        look="row"
        label={translate('Phone')}
        placeholder="+7(900)111 11 11"
        value={phone}
        filter={phoneNumber}
        onFocus={() => {
          if (!profile.phone) profile.change({ phone: '+' });
        }}
        onBlur={() => {
          if (profile.phone === '+') profile.change({ phone: '' });
        }}
        onChange={(text) => profile.change({ phone: text.slice(0, maxPhoneLength) })}
        autoComplete="tel"
        id="profile.phone"
      />
      <TextField
        kind="email"
        look="row"
        label={translate('email')}
        value={email}
        onChange={(text) => profile.change({ email: text })}
        autoComplete="email"
        id="profile.email"
      />
    </Section>
  );
});

const AccountActions = observer(function AccountActions({ profile }: { profile: Profile }) {
  const { app, navigator } = useServices();
  const { session, admin, login } = app;
  const exit = async () => {
    // An administrator may be visiting the user whose profile this is.
    const email = session.isOwn ? profile.email : session.account?.email;
    await confirmSignOut(navigator, app);
    // Fills in the e-mail on the sign-in form, for the next sign-in.
    if (session.state === 'signedOut' && email) login.setField('email', email);
  };
  const changePassword = async () => {
    const { changePassword: change } = await import('../../accountSecurity/changePassword');
    void change(navigator, app);
  };
  return (
    <div className={styles.page}>
      <Section look="card">
        <Row
          title={translate('Exit account')}
          isDestructive
          description={translate('Exit current account')}
          hidesChevron
          onPress={() => void exit()}
          id="profile.exit"
        />
        <Row
          title={translate('Change password')}
          isAction
          hidesChevron
          onPress={changePassword}
          id="profile.password"
        />
      </Section>
      {!admin.isSignedIn && !session.account?.isAdmin && (
        <Section look="card">
          <Row
            title={translate('Remove account')}
            leading="qelvo-icon-trash-can"
            onPress={() => void navigator.push(AccountRemovalPage, {})}
            id="profile.remove"
          />
        </Section>
      )}
    </div>
  );
});
