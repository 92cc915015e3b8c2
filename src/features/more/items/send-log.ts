import type { ItemHandler } from '../../../controls/settingsForm/form';
import { buildSettings } from '../../../platform/buildSettings';
import type { Services } from '../../../ui/services';

export default (services: Services): ItemHandler => ({
  onPress: buildSettings.support?.mail
    ? async () => {
        const { confirmAndSendLog } = await import('../../support/sendLog');
        void confirmAndSendLog(services);
      }
    : undefined,
});
