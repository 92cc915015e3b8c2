import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

export default ({ app: { platform } }: Services): ItemHandler => ({
  value: () => `${Math.round(platform.screen.width)}x${Math.round(platform.screen.height)}`,
});
