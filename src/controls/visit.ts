import type { CloudObject } from '../core/objects/cloudObject';
import type { Services } from '../ui/services';
import { showObject } from './showObject';

/** Opens an object from a list; resolves when the user is back. */
export async function visitObject(services: Services, object: CloudObject): Promise<void> {
  await showThenOffer(services, () => showObject(services.navigator, object));
}

/** Shows a page, then perhaps a question or an offer, unless the account has changed. */
export async function showThenOffer({ navigator, app, hub }: Services, show: () => Promise<void>): Promise<void> {
  const { epoch } = app.access;
  await show();
  if (app.access.epoch !== epoch) return;
  const { showOfferAfterVisit } = await import('../features/billing/showOfferAfterVisit');
  await showOfferAfterVisit(navigator, app, hub);
}
