import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';
import { IncomingMark } from '../IncomingMark';

const AccessPage = lazy(() => import('../../access/AccessPage'));

export default ({ navigator }: Services): ItemHandler => ({
  trailing: () => <IncomingMark />,
  onPress: () => void navigator.push(AccessPage, {}),
});
