import type { Address } from './address';
import type { BackControl } from './back';
import type { Links } from './links';

const guard = 'guard';
const app = 'app';

/**
 * The browser's history holds two entries: a guard and, above it, the app. "Back" lands on the guard, and the app puts
 * its entry there again. So the history never grows, and after a reload both entries still stand.
 */
export function browserHistory(): { address: Address; back: BackControl; links: Links } {
  // With two slashes in front, the history would take the first word for a host.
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
