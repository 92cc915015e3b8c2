import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const Feedback = lazy(() => import('../../support/Feedback'));

export default ({ navigator }: Services): ItemHandler => ({ onPress: () => void navigator.sheet(Feedback, {}) });
