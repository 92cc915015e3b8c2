import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

const Feedback = lazy(() => import('../support/Feedback'));
const PremiumOffer = lazy(() => import('./PremiumOffer'));
const SimOffer = lazy(() => import('./SimOffer'));

/** Now and then shows one survey or offer, never two, when the user returns from an object's page. */
export async function showOfferAfterVisit(
  navigator: AppNavigator,
  { prompts, session, access }: App,
  { billing }: Hub,
): Promise<void> {
  if (await prompts.claim('survey')) return navigator.sheet(Feedback, {});
  if (access.cabinet === 'new') return;
  const account = { isDemo: session.isDemo, hasPaidTariff: billing.hasPaidTariff };
  if (await prompts.claim('premium', account)) return navigator.sheet(PremiumOffer, {}, { dismissible: false });
  if (await prompts.claim('simCard', account)) await navigator.sheet(SimOffer, {});
}
