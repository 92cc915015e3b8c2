import { observer } from 'mobx-react-lite';
import { useHub } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import styles from './more.module.css';

/** The user's name and e-mail. */
export const AccountHeader = observer(function AccountHeader() {
  const { userSettings } = useHub();
  const name = userSettings.get('user.name');
  const isLoading = userSettings.isEmpty && userSettings.state === 'loading';
  return (
    <div className={styles.account} data-testid="account.header">
      <Icon name="qci-profile" size={56} />
      {isLoading ? (
        <span className={styles.coming} />
      ) : (
        <>
          {typeof name === 'string' && name && <strong>{name}</strong>}
          {userSettings.email && <span>{userSettings.email}</span>}
        </>
      )}
    </div>
  );
});
