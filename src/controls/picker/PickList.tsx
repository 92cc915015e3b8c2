import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { SearchField } from '../../ui/fields/SearchField';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './picker.module.css';

/** What the lists of both cabinets have in common. */
export interface PickSource<T> {
  readonly items: readonly T[];
  readonly isLoaded: boolean;
  readonly isLoading: boolean;
  readonly isLoadingMore: boolean;
  readonly hasMore: boolean;
  readonly failure: unknown;
  loadMore(): Promise<void>;
}

interface PickListProps<T> {
  list: PickSource<T>;
  /** Where more is offered than the cloud has listed. */
  items?: readonly T[];
  onRetry: () => Promise<void>;
  isOffered?: (item: T) => boolean;
  /** In what the search looks for its text. */
  textOf?: (item: T) => string;
  /** Decides in its place. */
  fits?: (item: T, text: string) => boolean;
  emptyText: string;
  /** What to do when there is nothing at all. */
  emptyHint?: string;
  /** Stands beside the search. */
  tool?: ReactNode;
  /** Stands above the list, whatever is searched for. */
  first?: ReactNode;
  /** Stays in sight below the list. */
  footer?: ReactNode;
  children: (found: readonly T[]) => ReactNode;
}

/** So many rows are drawn at a time. */
const step = 60;

/** A list to choose from, with a search. It grows while the user scrolls to its end. */
export const PickList = observer(function PickList<T>(props: PickListProps<T>) {
  const { list, items = list.items, onRetry, isOffered, textOf = String, emptyText, emptyHint, first } = props;
  const { fits = (item, text) => textOf(item).toLowerCase().includes(text), tool, footer, children } = props;
  const { access } = useApp();
  const [search, setSearch] = useState('');
  const [limit, setLimit] = useState(step);
  const text = search.trim().toLowerCase();
  const offered = isOffered ? items.filter(isOffered) : items;
  const found = text ? offered.filter((item) => fits(item, text)) : offered;
  const isBusy = list.isLoading || list.isLoadingMore;
  const hasMore = found.length > limit || (list.hasMore && !isBusy && !list.failure);
  const showMore = () => (found.length > limit ? setLimit(limit + step) : void list.loadMore());
  return (
    <div className={styles.picker}>
      <div className={styles.tools}>
        <SearchField onChange={setSearch} id="picker.search" />
        {tool}
      </div>
      {first}
      {found.length > 0 && children(found.slice(0, limit))}
      {list.failure ? (
        <EmptyState icon="alert" title={access.failureText(list.failure)} onRetry={() => void onRetry()} />
      ) : (
        isBusy && <Skeleton kind="list" />
      )}
      {list.isLoaded && !hasMore && !isBusy && !list.failure && !found.length && (
        <EmptyState
          icon="search"
          title={text ? translate('Nothing found') : emptyText}
          hint={text ? undefined : emptyHint}
        />
      )}
      {hasMore && <ReachedEnd key={`${text} ${limit} ${list.items.length}`} onReach={showMore} />}
      {footer && <div className={styles.footer}>{footer}</div>}
    </div>
  );
});
