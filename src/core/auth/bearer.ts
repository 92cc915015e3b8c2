import type { Connection } from '../api/access';

/** For a call with another token than the user's, which stays out of it. Nothing of the call is logged or shown. */
export function asBearer(token: string) {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {};
  return { headers, anonymous: true, quiet: true, secret: true };
}

/** For a call that ends the session: the cloud may tell that it is over before it answers, and is heard all the same. */
export function outliving({ address, token }: Connection) {
  return { server: address, ...asBearer(token) };
}
