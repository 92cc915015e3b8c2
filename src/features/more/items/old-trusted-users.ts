import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const TrustedUsersPage = lazy(() => import('../../../old/trustedUsers/TrustedUsersPage'));

export default ({ navigator }: Services): ItemHandler => ({
  onPress: () => void navigator.push(TrustedUsersPage, {}),
});
