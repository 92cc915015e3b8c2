import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const AccountRemovalPage = lazy(() => import('../../accountSecurity/AccountRemovalPage'));

export default ({ navigator }: Services): ItemHandler => ({
  onPress: () => void navigator.push(AccountRemovalPage, {}),
});
