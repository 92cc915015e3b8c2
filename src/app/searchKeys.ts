import { showSearch } from '../controls/showSearch';
import type { App } from '../core/app';
import type { AppNavigator } from '../ui/navigation/navigator';

/** Control+K and Meta+K open the search over the account. Returns the end of it. */
export function followSearchKeys({ access, session }: App, navigator: AppNavigator): () => void {
  const search = (event: KeyboardEvent) => {
    const isMeant = event.code === 'KeyK' && (event.ctrlKey || event.metaKey) && !event.altKey && !event.shiftKey;
    if (!isMeant || session.state !== 'signedIn' || access.cabinet !== 'new') return;
    event.preventDefault();
    showSearch(navigator);
  };
  document.addEventListener('keydown', search);
  return () => document.removeEventListener('keydown', search);
}
