import { reaction } from 'mobx';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** Offers and charts want to know whether the account pays. Only the old cabinet tells. */
export default function askForTariff({ app, hub }: Services): void | (() => void) {
  if (app.access.cabinet !== 'old') return undefined;
  const load = () => hub.billing.load().catch((failure: unknown) => logLine(`Tariffs not loaded: ${failure}`));
  // An administrator sees what the visited user pays for.
  return reaction(
    () => app.admin.visitedUser,
    () => void load(),
    { fireImmediately: true },
  );
}
