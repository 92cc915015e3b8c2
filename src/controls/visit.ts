import type { ObjectRecord } from '../core/model/old/records/objectRecord';
import type { CloudObject } from '../core/objects/cloudObject';
import type { Services } from '../ui/services';
import { showObject } from './showObject';
import { showRecord } from './showRecord';

/** Opens an object from a list; resolves when the user is back. */
export async function visitObject(services: Services, object: CloudObject): Promise<void> {
  await showThenOffer(services, () => showObject(services.navigator, object));
}

/** Like `visitObject`, for the old cabinet. */
export async function visitRecord(services: Services, record: ObjectRecord): Promise<void> {
  await showThenOffer(services, () => showRecord(services.navigator, record));
}

/** Shows a page, then perhaps a question or an offer, unless the account has changed. */
async function showThenOffer({ navigator, app, hub }: Services, show: () => Promise<void>): Promise<void> {
  const { epoch } = app.access;
  await show();
  if (app.access.epoch !== epoch) return;
  const { showOfferAfterVisit } = await import('../features/billing/showOfferAfterVisit');
  await showOfferAfterVisit(navigator, app, hub);
}
