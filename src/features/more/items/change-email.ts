import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

export default ({ app, hub, navigator }: Services): ItemHandler => ({
  value: () => hub.userSettings.email,
  onPress: async () => {
    const { changeEmail } = await import('../../accountSecurity/changeEmail');
    void changeEmail(navigator, app, hub);
  },
});
