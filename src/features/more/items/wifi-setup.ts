import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress: app.platform.wifi
    ? async () => {
        const { setUpWifi } = await import('../../wifiSetup/setUpWifi');
        void setUpWifi(navigator, app);
      }
    : undefined,
});
