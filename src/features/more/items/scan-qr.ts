import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const QrApprovalPage = lazy(() => import('../../qrSignIn/QrApprovalPage'));

export default ({ navigator }: Services): ItemHandler => ({ onPress: () => void navigator.push(QrApprovalPage, {}) });
