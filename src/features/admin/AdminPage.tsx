import { observer } from 'mobx-react-lite';
import { Activity, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { useHolder } from '../../ui/navigation/page';
import styles from './admin.module.css';
import { AdminConsole } from './adminConsole';
import { MoreTab } from './MoreTab';
import { UserSearch } from './UserSearch';

const tabs = [
  { key: 'users', label: 'Пользователи', icon: 'qci-profile', View: UserSearch },
  { key: 'more', label: 'Еще', icon: 'assets/icons/more.svg', View: MoreTab },
];

/** The administrator's console, as long as no user's account is open. */
export default observer(function AdminPage() {
  const { admin, session } = useApp();
  const console = useHolder(() => new AdminConsole(admin, session));
  const [selected, select] = useState('users');
  return (
    <div className={styles.shell} data-testid="admin.shell">
      <div className={styles.pages}>
        {tabs.map(({ key, View }) => (
          <Activity key={key} mode={key === selected ? 'visible' : 'hidden'}>
            <View console={console} />
          </Activity>
        ))}
      </div>
      <nav className={styles.bar} data-testid="tabs">
        {tabs.map(({ key, label, icon }) => (
          <Button
            key={key}
            className={styles.tab!}
            aria-current={key === selected ? 'page' : undefined}
            onPress={() => select(key)}
            data-testid={`tabs.${key}`}
          >
            <Icon name={icon} />
            {label}
          </Button>
        ))}
      </nav>
    </div>
  );
});
