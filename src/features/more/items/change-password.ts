import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress: async () => {
    const { changePassword } = await import('../../accountSecurity/changePassword');
    void changePassword(navigator, app);
  },
});
