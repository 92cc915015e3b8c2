import type { App } from '../app';
import { SavedCameras } from '../settings/cameras';
import { CombinedBoard } from '../settings/combinedBoard';
import { RecentSearches } from '../settings/recentSearches';

/** The user signs in with the new address from now on, and finds what this phone keeps of the account under it. */
export async function adoptEmail(
  { session, platform, access }: Pick<App, 'session' | 'platform' | 'access'>,
  email: string,
): Promise<void> {
  const { preferences, secureStore } = platform;
  if (session.account) {
    await new SavedCameras(preferences, secureStore).rename(session.account.email, email);
    await new CombinedBoard(preferences).rename(session.account.email, email);
    await new RecentSearches(preferences, access.address, session.account.email).rename(email);
  }
  await session.rename(email);
}
