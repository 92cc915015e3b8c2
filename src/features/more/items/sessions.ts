import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const SessionsPage = lazy(() => import('../../accountSecurity/SessionsPage'));

export default ({ navigator }: Services): ItemHandler => ({ onPress: () => void navigator.push(SessionsPage, {}) });
