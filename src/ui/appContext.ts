import { createContext, useContext } from 'react';
import type { CloudConnection } from '../core/api/connection';
import type { App } from '../core/app';
import type { Hub } from '../core/hub';

export const AppContext = createContext<App | undefined>(undefined);
export const HubContext = createContext<Hub | undefined>(undefined);
/** The state of the connection, for views that mark old values. */
export const ConnectionContext = createContext<Pick<CloudConnection, 'isLost' | 'lastHeard'>>({
  isLost: false,
  lastHeard: 0,
});

export function useApp(): App {
  const app = useContext(AppContext);
  if (!app) throw new Error('No app above this view');
  return app;
}

/** The services of the signed-in account; only below the home. */
export function useHub(): Hub {
  const hub = useContext(HubContext);
  if (!hub) throw new Error('No account above this view');
  return hub;
}
