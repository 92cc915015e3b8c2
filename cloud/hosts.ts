/** What a server of ours speaks: the new cabinet's two versions, the old cabinet, the admin service, plain files, the push services, a controller's access point, a maker's cameras. */
export type Role = 'v3' | 'v4' | 'old' | 'admin' | 'files' | 'push' | 'accessPoint' | 'cameras';

const names: [RegExp, Role][] = [
  [/^(my|dev\.lk|test\.lk)\./, 'v4'],
  [/^box\./, 'v3'],
  [/^api\./, 'old'],
  [/^(dev\.|test\.)?adm\./, 'admin'],
  [/^static\./, 'files'],
  [/^push\./, 'push'],
  [/^ap\./, 'accessPoint'],
  [/^cameras\./, 'cameras'],
];

/** A name's first labels tell its role, whatever follows. "s1." before them is the same server, for event streams only. */
export function serverOf(host: string): { role: Role; isForStreams: boolean } | undefined {
  const name = host.replace(/^s\d+\./, '');
  const role = names.find(([pattern]) => pattern.test(name))?.[1];
  return role && { role, isForStreams: name !== host };
}
