import { action, observable } from 'mobx';

/** The device's way to any server. */
export interface Network {
  /** False once the device tells that it has none. Observable. */
  readonly isOn: boolean;
  /** Ends with any answer from there, whatever it says. */
  reach(origin: string, signal: AbortSignal): Promise<unknown>;
}

/** Web views tell of the network as browsers do. */
export function pageNetwork(): Network {
  const state = observable({ isOn: navigator.onLine });
  const read = action(() => (state.isOn = navigator.onLine));
  addEventListener('online', read);
  addEventListener('offline', read);
  return {
    get isOn() {
      return state.isOn;
    },
    reach: (origin, signal) => fetch(origin, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal }),
  };
}
