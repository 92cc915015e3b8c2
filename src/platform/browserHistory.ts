import type { Address } from './address';
import type { BackControl } from './back';
import type { Links } from './links';

const guard = 'guard';
const app = 'app';

/**
 * Keeps two entries in the browser's history: a guard and, above it, the app. "Back" leads to the guard, and the app
 * then pushes its own entry again. So the history never grows, and both entries survive a reload.
 */
export function browserHistory(): { address: Address; back: BackControl; links: Links } {
  // `replaceState` would take the first word after two slashes for a host.
  const first = location.pathname.replace(/^\/+/, '/') + location.search;
  let link = history.state === null ? location.href : undefined;
  let shown = first;

  const back: BackControl = {
    listen(onBack) {
      if (history.state !== app) {
        history.replaceState(guard, '', '/');
        history.pushState(app, '', shown);
      }
      const onPopState = ({ state }: PopStateEvent) => {
        if (state !== guard) return;
        history.pushState(app, '', shown);
        onBack();
      };
      addEventListener('popstate', onPopState);
      return () => removeEventListener('popstate', onPopState);
    },
  };
  return {
    back,
    address: {
      first,
      show(address) {
        shown = address;
        history.replaceState(history.state, '', address);
      },
    },
    links: {
      listen(onLink) {
        if (link) onLink(link);
        link = undefined;
        return () => {};
      },
    },
  };
}
