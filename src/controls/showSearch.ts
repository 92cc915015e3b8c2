import { translate } from '../core/texts/translate';
import { lazy } from '../ui/navigation/lazy';
import type { AppNavigator } from '../ui/navigation/navigator';

const SearchPage = lazy(() => import('../features/search/SearchPage'));

/** Opens the search over the whole account, unless one is open already. */
export function showSearch(navigator: AppNavigator): void {
  const isOpen = navigator.entries.some(({ View, phase }) => View === SearchPage && phase !== 'leaving');
  if (!isOpen && !navigator.address?.startsWith('/search'))
    void navigator.push(SearchPage, {}, { title: translate('accountSearch.title') });
}
