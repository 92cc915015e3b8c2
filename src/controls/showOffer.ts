import { lazy } from '../ui/navigation/lazy';
import type { AppNavigator } from '../ui/navigation/navigator';

const PremiumOffer = lazy(() => import('../features/billing/PremiumOffer'));

/** Offers the paid tariff, for a feature that needs it. */
export async function showOffer(navigator: AppNavigator): Promise<void> {
  await navigator.sheet(PremiumOffer, {});
}
