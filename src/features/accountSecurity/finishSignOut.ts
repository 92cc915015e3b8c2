import type { App } from '../../core/app';

/**
 * Signs out here after the cloud has ended the session with this token at the user's request. The cloud's event may
 * arrive before its response: the app is then signed out already, but as if the cloud had ended the session by itself.
 * If another account has signed in since, or an administrator's visit is over, does nothing.
 */
export async function finishSignOut(
  { access, admin, session }: App,
  token: string,
  beforeSignOut?: () => void,
): Promise<void> {
  if (access.token !== token && (access.token || admin.isSignedIn)) return;
  beforeSignOut?.();
  await session.signOut('user');
}
