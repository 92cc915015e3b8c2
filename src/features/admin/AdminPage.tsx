/*
 * Draws the user search and the sign-out as two tabs over one AdminConsole, so that both see the
 * same results and the same busy state.
 */
import { observer } from 'mobx-react-lite';
import { Activity, useState } from 'react';
import { useApp } from '../../ui/appContext';
import { TabFrame } from '../../ui/frames/TabFrame';
import { useHolder } from '../../ui/navigation/page';
import { AdminConsole } from './adminConsole';
import { MoreTab } from './MoreTab';
import { UserSearch } from './UserSearch';

const tabs = [
  { key: 'users', label: 'Пользователи', icon: 'qci-profile', View: UserSearch },
  { key: 'more', label: 'Еще', icon: 'assets/icons/more.svg', View: MoreTab },
];

/** The administrator's console, shown while no user's account is open. */
export default observer(function AdminPage() {
  const { admin, session, notices } = useApp();
  const adminConsole = useHolder(() => new AdminConsole(admin, session, notices));
  const [selectedTab, selectTab] = useState('users');
  // Both tabs stay mounted: Activity hides the unselected one but keeps its state, so switching
  // tabs doesn't reset the search. Effects of the hidden tab are stopped until it is shown again.
  return (
    <TabFrame tabs={tabs} selected={selectedTab} onSelect={selectTab} id="admin.shell">
      {tabs.map(({ key, View }) => (
        <Activity key={key} mode={key === selectedTab ? 'visible' : 'hidden'}>
          <View adminConsole={adminConsole} />
        </Activity>
      ))}
    </TabFrame>
  );
});
