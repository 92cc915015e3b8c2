import type { App } from '../app';
import { normaliseLogin } from '../settings/appSettings';
import { SavedCameras } from '../settings/cameras';
import { CombinedBoard } from '../settings/combinedBoard';
import { RecentSearches } from '../settings/recentSearches';

/** Moves the account's data on this phone to its new e-mail address. */
export async function adoptEmail(
  { session, platform, access, settings }: Pick<App, 'session' | 'platform' | 'access' | 'settings'>,
  newEmail: string,
): Promise<void> {
  const { preferences, secureStore } = platform;
  const oldEmail = session.account?.email;
  // The cloud may report it again before the first call has finished.
  if (oldEmail === undefined || oldEmail === newEmail) return;
  await new SavedCameras(preferences, secureStore).rename(oldEmail, newEmail);
  await new CombinedBoard(preferences).rename(oldEmail, newEmail);
  await new RecentSearches(preferences, access.address, oldEmail).rename(newEmail);
  const { movedAccounts } = settings.current;
  const server = movedAccounts.get(normaliseLogin(oldEmail));
  if (server) await settings.change({ movedAccounts: new Map(movedAccounts).set(normaliseLogin(newEmail), server) });
  await session.rename(newEmail);
}
