import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';
import { confirmSignOut } from '../confirmSignOut';

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress: () => void confirmSignOut(navigator, app),
});
