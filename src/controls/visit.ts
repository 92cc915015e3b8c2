import type { ObjectRecord } from '../core/model/records/objectRecord';
import type { CloudObject } from '../core/objects/cloudObject';
import type { Services } from '../ui/services';
import { showObject } from './showObject';
import { showRecord } from './showRecord';

/** Opens an object from a list; ends when the user is back there. */
export async function visitObject(services: Services, object: CloudObject): Promise<void> {
  await visit(services, () => showObject(services.navigator, object));
}

/** The same for an object of the old cabinet. */
export async function visitRecord(services: Services, record: ObjectRecord): Promise<void> {
  await visit(services, () => showRecord(services.navigator, record));
}

/** Whoever comes back may be asked something, unless the account has gone meanwhile. */
async function visit({ navigator, app, hub }: Services, show: () => Promise<void>): Promise<void> {
  const { epoch } = app.access;
  await show();
  if (app.access.epoch !== epoch) return;
  const { afterVisit } = await import('../features/billing/afterVisit');
  await afterVisit(navigator, app, hub);
}
