import type { ItemHandler } from '../../../controls/settingsForm/form';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const SimOffer = lazy(() => import('../../billing/SimOffer'));

export default ({ app, navigator }: Services): ItemHandler => ({
  onPress() {
    app.prompts.postpone('simCard');
    void navigator.sheet(SimOffer, {});
  },
});
