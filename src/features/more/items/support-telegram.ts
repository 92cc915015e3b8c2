import type { ItemHandler } from '../../../controls/settingsForm/form';
import { buildSettings } from '../../../platform/buildSettings';
import type { Services } from '../../../ui/services';

export default ({ app, hub }: Services): ItemHandler => ({
  onPress: buildSettings.support?.telegram
    ? async () => {
        const { openSupportChat } = await import('../../support/supportChat');
        await openSupportChat(app, hub, 'telegram');
      }
    : undefined,
});
