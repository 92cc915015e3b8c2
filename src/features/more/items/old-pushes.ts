import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const PushHistoryPage = lazy(() => import('../../pushes/PushHistoryPage'));

export default ({ navigator }: Services): ItemHandler => ({
  onPress: () => void navigator.push(PushHistoryPage, { isOld: true }),
});
