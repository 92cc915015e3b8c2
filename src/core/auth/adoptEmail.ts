import type { App } from '../app';
import { normaliseLogin } from '../settings/appSettings';
import { SavedCameras } from '../settings/cameras';
import { CombinedBoard } from '../settings/combinedBoard';
import { RecentSearches } from '../settings/recentSearches';

/** The user signs in with the new address from now on, and finds what this phone keeps of the account under it. */
export async function adoptEmail(
  { session, platform, access, settings }: Pick<App, 'session' | 'platform' | 'access' | 'settings'>,
  email: string,
): Promise<void> {
  const { preferences, secureStore } = platform;
  const known = session.account?.email;
  // The cloud may tell it again before the first time has ended.
  if (known === undefined || known === email) return;
  await new SavedCameras(preferences, secureStore).rename(known, email);
  await new CombinedBoard(preferences).rename(known, email);
  await new RecentSearches(preferences, access.address, known).rename(email);
  const { movedAccounts } = settings.current;
  const server = movedAccounts.get(normaliseLogin(known));
  if (server) await settings.change({ movedAccounts: new Map(movedAccounts).set(normaliseLogin(email), server) });
  await session.rename(email);
}
