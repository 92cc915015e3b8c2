import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { PagedList } from '../../core/lists/pagedList';
import { useApp } from '../appContext';
import { EmptyState } from '../states/EmptyState';
import { ErrorBox } from '../states/ErrorBox';
import { ProgressLine } from '../states/ProgressLine';
import styles from './PageEnd.module.css';
import { ReachedEnd } from './ReachedEnd';

type Pages = Pick<
  PagedList<unknown>,
  'items' | 'isLoading' | 'isLoadingMore' | 'hasMore' | 'failure' | 'loadMore' | 'retry'
>;

interface PageEndProps {
  list: Pages;
  /** How many pixels before the end more rows are loaded. */
  distance?: number;
  /** A title above the reason for a failure. */
  failureTitle?: string;
  retryLabel?: string;
  retryId?: string;
  /** Shown while there are more rows to load. */
  children?: ReactNode;
}

/** The end of a paged list. Loads more rows before the user gets there, or shows why that has failed. */
export const PageEnd = observer(function PageEnd(props: PageEndProps) {
  const { list, distance, failureTitle, retryLabel, retryId, children } = props;
  const { access } = useApp();
  const { items, isLoading, isLoadingMore, hasMore, failure } = list;
  if (failure) {
    const reason = access.failureText(failure);
    const retry = () => void list.retry();
    if (!items.length)
      return (
        <div className={styles.nothing} role="alert">
          <EmptyState
            icon="alert"
            title={failureTitle ?? reason}
            hint={failureTitle && reason}
            onRetry={retry}
            retryLabel={retryLabel}
            retryId={retryId}
          />
        </div>
      );
    return (
      <div className={styles.failure}>
        <ErrorBox
          text={failureTitle ? `${failureTitle}\n${reason}` : reason}
          onRetry={retry}
          retryLabel={retryLabel}
          retryId={retryId}
        />
      </div>
    );
  }
  if (isLoadingMore) return <ProgressLine isBusy />;
  // The list ignores `loadMore` while it is loading.
  if (isLoading || !hasMore) return null;
  return (
    <ReachedEnd key={items.length} distance={distance} onReach={() => void list.loadMore()}>
      {children}
    </ReachedEnd>
  );
});
