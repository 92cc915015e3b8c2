import type { PagedList } from '../../core/lists/pagedList';
import { useApp } from '../appContext';

type Refreshed = Pick<PagedList<unknown>, 'items' | 'isLoading' | 'failure' | 'refresh'>;

/**
 * For a list that the user pulls down and that ends with `PageEnd`: a failure leaves its old rows and stands below the
 * last one, out of sight, so it is told too.
 */
export function useRefresh(list: Refreshed, refresh: () => Promise<void> = () => list.refresh()): () => Promise<void> {
  const { access, notices } = useApp();
  return async () => {
    await refresh();
    const { items, isLoading, failure } = list;
    if (failure && items.length && !isLoading) notices.show({ title: access.failureText(failure), tone: 'error' });
  };
}
