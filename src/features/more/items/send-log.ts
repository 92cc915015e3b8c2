import type { ItemHandler } from '../../../controls/settingsForm/form';
import { buildSettings } from '../../../platform/buildSettings';
import type { Services } from '../../../ui/services';

export default (services: Services): ItemHandler => ({
  onPress: buildSettings.support?.mail
    ? async () => {
        const { askToSendLog } = await import('../../support/sendLog');
        void askToSendLog(services);
      }
    : undefined,
});
