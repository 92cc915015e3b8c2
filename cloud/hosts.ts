import type { Cabinet } from './accounts';

interface NamedServer {
  /** Whether the server's name is for event streams only. */
  isForStreams?: boolean;
}
/** Serves the API of a cabinet, or of the admin service. The old cabinet's API has no version. */
export interface ApiServer extends NamedServer {
  cabinet: Cabinet;
  version?: 'v3' | 'v4';
}
interface OtherServer extends NamedServer {
  cabinet?: undefined;
  service: 'files' | 'push' | 'accessPoint' | 'cameras';
}
export type Server = ApiServer | OtherServer;

const serversByName: [RegExp, Server][] = [
  [/^(my|dev\.lk|test\.lk)\./, { cabinet: 'new', version: 'v4' }],
  [/^box\./, { cabinet: 'new', version: 'v3' }],
  [/^api\./, { cabinet: 'old' }],
  [/^(dev\.|test\.)?adm\./, { cabinet: 'admin', version: 'v3' }],
  [/^static\./, { service: 'files' }],
  [/^push\./, { service: 'push' }],
  [/^ap\./, { service: 'accessPoint' }],
  [/^cameras\./, { service: 'cameras' }],
];

/** The server with this name, by its first labels. "s1." before them is the same server, for event streams only. */
export function serverOf(host: string): Server | undefined {
  const name = host.replace(/^s\d+\./, '');
  const server = serversByName.find(([pattern]) => pattern.test(name))?.[1];
  return server && { ...server, isForStreams: name !== host };
}
