import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const GenerationPage = lazy(() => import('../../wifiSetup/old/GenerationPage'));

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress: app.platform.wifi ? () => void navigator.push(GenerationPage, {}) : undefined,
});
