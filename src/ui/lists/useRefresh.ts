import type { PagedList } from '../../core/lists/pagedList';
import { useApp } from '../appContext';

type Refreshed = Pick<PagedList<unknown>, 'items' | 'isLoading' | 'failure' | 'refresh'>;

/**
 * The `onRefresh` of a list that ends with `PageEnd`. That shows a failure below the old rows, perhaps outside the
 * viewport, so a notice shows it too.
 */
export function useRefresh(list: Refreshed, refresh: () => Promise<void> = () => list.refresh()): () => Promise<void> {
  const { access, notices } = useApp();
  return async () => {
    await refresh();
    const { items, isLoading, failure } = list;
    if (failure && items.length && !isLoading) notices.show({ title: access.failureText(failure), tone: 'error' });
  };
}
