import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress: async () => {
    const { askToExit } = await import('../../accountSecurity/askToExit');
    void askToExit(navigator, app);
  },
});
