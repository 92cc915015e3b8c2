import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { Services } from '../../../ui/services';

/** A row of its own in the old cabinet; it is there only when it leads somewhere. */
export default ({ app: { update } }: Services): ItemHandler =>
  update.isAvailable ? { value: () => update.latest, onPress: () => void update.open() } : {};
