/** The role of a server: the new cabinet's v3 or v4, the old cabinet, or one of the services around them. */
export type Role = 'v3' | 'v4' | 'old' | 'admin' | 'files' | 'push' | 'accessPoint' | 'cameras';

const rolesByName: [RegExp, Role][] = [
  [/^(my|dev\.lk|test\.lk)\./, 'v4'],
  [/^box\./, 'v3'],
  [/^api\./, 'old'],
  [/^(dev\.|test\.)?adm\./, 'admin'],
  [/^static\./, 'files'],
  [/^push\./, 'push'],
  [/^ap\./, 'accessPoint'],
  [/^cameras\./, 'cameras'],
];

export interface Server {
  role: Role;
  isForStreams: boolean;
}

/** The server with this name, by its first labels. "s1." before them is the same server, for event streams only. */
export function serverOf(host: string): Server | undefined {
  const name = host.replace(/^s\d+\./, '');
  const role = rolesByName.find(([pattern]) => pattern.test(name))?.[1];
  return role && { role, isForStreams: name !== host };
}
