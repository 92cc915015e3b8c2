/** For a call with another token than the user's, which stays out of it. Nothing of the call is logged or shown. */
export function asBearer(token: string) {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {};
  return { headers, anonymous: true, quiet: true, secret: true };
}
