import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress: async () => {
    const { confirmSignOut } = await import('../../accountSecurity/confirmSignOut');
    void confirmSignOut(navigator, app);
  },
});
