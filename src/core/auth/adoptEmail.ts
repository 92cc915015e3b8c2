import type { App } from '../app';
import { SavedCameras } from '../settings/cameras';
import { CombinedBoard } from '../settings/combinedBoard';

/** The user signs in with the new address from now on, and finds what this phone keeps of the account under it. */
export async function adoptEmail(
  { session, platform }: Pick<App, 'session' | 'platform'>,
  email: string,
): Promise<void> {
  const { preferences, secureStore } = platform;
  if (session.account) {
    await new SavedCameras(preferences, secureStore).rename(session.account.email, email);
    await new CombinedBoard(preferences).rename(session.account.email, email);
  }
  await session.rename(email);
}
