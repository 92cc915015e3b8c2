import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { SearchField } from '../../ui/fields/SearchField';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { EmptyState } from '../../ui/states/EmptyState';
import { LoadingSpinner } from '../../ui/states/LoadingSpinner';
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
  const { list, onRetry, emptyText, emptyHint, toolbar, header, footer, children } = props;
  const { access } = useApp();
  const [typedText, setTypedText] = useState('');
  const [rowLimit, setRowLimit] = useState(rowsPerStep);
  const searchText = typedText.trim().toLowerCase();
  const foundItems = findItems(props, searchText);
  const hasHiddenRows = foundItems.length > rowLimit;
  const isBusy = list.isLoading || list.isLoadingMore;
  const canLoadMore = list.hasMore && !isBusy && !list.failure;
  const showMore = () => (hasHiddenRows ? setRowLimit(rowLimit + rowsPerStep) : void list.loadMore());
  const status = () => {
    if (list.failure)
      return <EmptyState icon="alert" title={access.failureText(list.failure)} onRetry={() => void onRetry()} />;
    if (isBusy) return <LoadingSpinner />;
    if (foundItems.length || list.hasMore || !list.isLoaded) return null;
    if (searchText) return <EmptyState icon="search" title={translate('Nothing found')} />;
    if (emptyHint) return <EmptyState icon="search" title={emptyText} hint={emptyHint} />;
    return <p className={styles.empty}>{emptyText}</p>;
  };
  return (
    <div className={styles.picker}>
      <div className={styles.tools} data-cabinet={access.cabinet}>
        <SearchField onChange={setTypedText} id="picker.search" />
        {toolbar}
      </div>
      {header}
      {foundItems.length > 0 && children(foundItems.slice(0, rowLimit))}
      {status()}
      {(hasHiddenRows || canLoadMore) && (
        <ReachedEnd key={`${searchText} ${rowLimit} ${list.items.length}`} onReach={showMore} />
      )}
      {footer && <div className={styles.footer}>{footer}</div>}
    </div>
  );
});

/** The offered items that match the search. */
function findItems<T>(props: PickListProps<T>, searchText: string): readonly T[] {
  const { list, items = list.items, isOffered, textOf = String, matches } = props;
  const offeredItems = isOffered ? items.filter(isOffered) : items;
  if (!searchText) return offeredItems;
  return offeredItems.filter((item) =>
    matches ? matches(item, searchText) : textOf(item).toLowerCase().includes(searchText),
  );
}
