import type { App } from '../../core/app';

/**
 * Signs out here too, once the cloud has ended the session that had this token at the user's wish. Its event can have
 * come before its answer: then the app is out already, but as if the cloud had ended it on its own. Whoever has signed in
 * since stays, and so does an administrator whose visit is over.
 */
export async function leave({ access, admin, session }: App, token: string, tell?: () => void): Promise<void> {
  if (access.token !== token && (access.token || admin.isSignedIn)) return;
  tell?.();
  await session.signOut('user');
}
