import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { SearchField } from '../../ui/fields/SearchField';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './picker.module.css';

/** The common interface of both cabinets' lists. */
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
  /** Replaces the items of `list`, to offer more. */
  items?: readonly T[];
  onRetry: () => Promise<void>;
  isOffered?: (item: T) => boolean;
  /** The text of an item that the search looks in. */
  textOf?: (item: T) => string;
  /** Matches an item with the search, instead of `textOf`. */
  matches?: (item: T, text: string) => boolean;
  emptyText: string;
  /** A hint if there are no items at all. */
  emptyHint?: string;
  /** Shown beside the search field. */
  toolbar?: ReactNode;
  /** Shown above the list, also during a search. */
  header?: ReactNode;
  /** Always visible below the list. */
  footer?: ReactNode;
  children: (found: readonly T[]) => ReactNode;
}

/** How many rows are rendered at first, and added each time. */
const rowsPerStep = 60;

/** A list to choose from, with a search. It adds rows as the user scrolls to its end. */
export const PickList = observer(function PickList<T>(props: PickListProps<T>) {
  const { list, items = list.items, onRetry, isOffered, textOf = String, emptyText, emptyHint, header } = props;
  const { matches = (item, text) => textOf(item).toLowerCase().includes(text), toolbar, footer, children } = props;
  const { access } = useApp();
  const [typedText, setTypedText] = useState('');
  const [rowLimit, setRowLimit] = useState(rowsPerStep);
  const searchText = typedText.trim().toLowerCase();
  const offeredItems = isOffered ? items.filter(isOffered) : items;
  const foundItems = searchText ? offeredItems.filter((item) => matches(item, searchText)) : offeredItems;
  const isBusy = list.isLoading || list.isLoadingMore;
  const hasMore = foundItems.length > rowLimit || (list.hasMore && !isBusy && !list.failure);
  const showMore = () => (foundItems.length > rowLimit ? setRowLimit(rowLimit + rowsPerStep) : void list.loadMore());
  return (
    <div className={styles.picker}>
      <div className={styles.tools}>
        <SearchField onChange={setTypedText} id="picker.search" />
        {toolbar}
      </div>
      {header}
      {foundItems.length > 0 && children(foundItems.slice(0, rowLimit))}
      {list.failure ? (
        <EmptyState icon="alert" title={access.failureText(list.failure)} onRetry={() => void onRetry()} />
      ) : (
        isBusy && <Skeleton kind="list" />
      )}
      {list.isLoaded && !hasMore && !isBusy && !list.failure && !foundItems.length && (
        <EmptyState
          icon="search"
          title={searchText ? translate('Nothing found') : emptyText}
          hint={searchText ? undefined : emptyHint}
        />
      )}
      {hasMore && <ReachedEnd key={`${searchText} ${rowLimit} ${list.items.length}`} onReach={showMore} />}
      {footer && <div className={styles.footer}>{footer}</div>}
    </div>
  );
});
