import { showSearch } from '../controls/showSearch';
import type { App } from '../core/app';
import type { AppNavigator } from '../ui/navigation/navigator';

/** Opens the account's search on Control+K and Meta+K. Returns a function that stops listening. */
export function followSearchKeys({ access, session }: App, navigator: AppNavigator): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    const isShortcut = event.code === 'KeyK' && (event.ctrlKey || event.metaKey) && !event.altKey && !event.shiftKey;
    if (!isShortcut || session.state !== 'signedIn' || access.cabinet !== 'new') return;
    event.preventDefault();
    showSearch(navigator);
  };
  document.addEventListener('keydown', onKeyDown);
  return () => document.removeEventListener('keydown', onKeyDown);
}
