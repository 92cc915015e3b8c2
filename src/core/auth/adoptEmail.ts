import type { App } from '../app';
import { normaliseLogin } from '../settings/appSettings';
import { SavedCameras } from '../settings/cameras';
import { CombinedBoard } from '../settings/combinedBoard';
import { RecentSearches } from '../settings/recentSearches';

/** Moves the account's data on this phone to its new e-mail address. */
export async function adoptEmail(
  { session, platform, access, settings }: Pick<App, 'session' | 'platform' | 'access' | 'settings'>,
  email: string,
): Promise<void> {
  const { preferences, secureStore } = platform;
  const known = session.account?.email;
  // The cloud may report it again before the first call has finished.
  if (known === undefined || known === email) return;
  await new SavedCameras(preferences, secureStore).rename(known, email);
  await new CombinedBoard(preferences).rename(known, email);
  await new RecentSearches(preferences, access.address, known).rename(email);
  const { movedAccounts } = settings.current;
  const server = movedAccounts.get(normaliseLogin(known));
  if (server) await settings.change({ movedAccounts: new Map(movedAccounts).set(normaliseLogin(email), server) });
  await session.rename(email);
}
