import { observer } from 'mobx-react-lite';
import { useApp } from '../../ui/appContext';
import { useHolder } from '../../ui/navigation/page';
import { AdminConsole } from './adminConsole';
import { UserSearch } from './UserSearch';

/** The user search as a tab of the home, while the administrator visits an account. */
export default observer(function AdminTab() {
  const { admin, session, notices } = useApp();
  const adminConsole = useHolder(() => new AdminConsole(admin, session, notices));
  return <UserSearch adminConsole={adminConsole} />;
});
