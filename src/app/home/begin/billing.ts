import { reaction } from 'mobx';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/**
 * Loads the account's tariffs, on which offers and charts depend, and again whenever a lost connection is back. Only
 * the old cabinet has them.
 */
export default function loadTariffs({ app, hub }: Services): void | (() => void) {
  if (app.access.cabinet !== 'old') return undefined;
  const load = () => hub.billing.load().catch((failure: unknown) => logLine(`Tariffs not loaded: ${failure}`));
  // For an administrator, the tariff of the visited user counts.
  return reaction(
    () => [app.admin.visitedUser, app.connection.isLost],
    ([, isLost]) => isLost || void load(),
    { fireImmediately: true },
  );
}
