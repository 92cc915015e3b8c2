import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** Offers and charts want to know whether the account pays. Only the old cabinet tells. */
export default function askForTariff({ app, hub }: Services): void {
  if (app.access.cabinet === 'old')
    hub.billing.load().catch((failure: unknown) => logLine(`Tariffs not loaded: ${failure}`));
}
