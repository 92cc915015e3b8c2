import type { Connection } from '../api/access';

/** Options for a call with another token than the user's. Its parameters aren't logged, and it shows no notice. */
export function bearerOptions(token: string) {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {};
  return { headers, anonymous: true, quiet: true, secret: true };
}

/** Options for a call that ends the session: its answer counts even if the cloud reports the end first. */
export function sessionEndOptions({ address, token }: Connection) {
  return { server: address, ...bearerOptions(token) };
}
