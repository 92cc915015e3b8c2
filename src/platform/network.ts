import { action, observable } from 'mobx';

export interface Network {
  /** False once the device reports that it is offline. Observable. */
  readonly isOn: boolean;
  /** Resolves once the server responds, whatever the status. */
  ping(origin: string, signal: AbortSignal): Promise<unknown>;
}

/** Web views report the network as browsers do. */
export function pageNetwork(): Network {
  const state = observable({ isOn: navigator.onLine });
  const updateState = action(() => (state.isOn = navigator.onLine));
  addEventListener('online', updateState);
  addEventListener('offline', updateState);
  return {
    get isOn() {
      return state.isOn;
    },
    ping: (origin, signal) => fetch(origin, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal }),
  };
}
