import type { Address } from './address';
import type { BackControl } from './back';
import type { Links } from './links';

const guardState = 'guard';
const appState = 'app';

/**
 * Keeps two entries in the browser's history: a guard and, above it, the app. "Back" leads to the guard, and the app
 * then pushes its own entry again. So the history never grows, and both entries survive a reload.
 */
export function browserHistory(): { address: Address; back: BackControl; links: Links } {
  // `replaceState` would take the first word after two slashes for a host.
  const initialAddress = location.pathname.replace(/^\/+/, '/') + location.search;
  let pendingLink = history.state === null ? location.href : undefined;
  let shownAddress = initialAddress;

  const back: BackControl = {
    listen(onBack) {
      if (history.state !== appState) {
        history.replaceState(guardState, '', '/');
        history.pushState(appState, '', shownAddress);
      }
      const onPopState = ({ state }: PopStateEvent) => {
        if (state !== guardState) return;
        history.pushState(appState, '', shownAddress);
        onBack();
      };
      addEventListener('popstate', onPopState);
      return () => removeEventListener('popstate', onPopState);
    },
  };
  return {
    back,
    address: {
      initialAddress,
      show(address) {
        shownAddress = address;
        history.replaceState(history.state, '', address);
      },
    },
    links: {
      listen(onLink) {
        if (pendingLink) onLink(pendingLink);
        pendingLink = undefined;
        return () => {};
      },
    },
  };
}
