import type { Billing } from '../../../core/api/billing';
import type { Hub } from '../../../core/hub';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** Offers and charts want to know whether the account pays. Only the old cabinet tells. */
export default function askForTariff({ app, hub }: Services): void {
  const { billing }: Hub & { billing?: Billing } = hub;
  if (app.access.cabinet === 'old')
    billing?.load().catch((failure: unknown) => logLine(`Tariffs not loaded: ${failure}`));
}
