import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { RetryLine } from '../../controls/journal/RetryLine';
import type { PagedList } from '../../core/lists/pagedList';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './notifications.module.css';

interface ListBodyProps {
  list: PagedList<unknown>;
  rows: readonly ReactNode[];
  emptyText: string;
}

/** The rows of a tab, with what there is to say of their list. */
export const ListBody = observer(function ListBody({ list, rows, emptyText }: ListBodyProps) {
  const { access } = useApp();
  const { isLoaded, isLoading, isLoadingMore, hasMore, failure } = list;
  const retry = () => void list.retry();
  return (
    <div className={styles.list}>
      {rows.length > 0 && <Section look="card">{rows}</Section>}
      {!!failure &&
        (isLoaded ? (
          <RetryLine text={access.failureText(failure)} onRetry={retry} />
        ) : (
          <EmptyState
            icon="alert"
            title={access.failureText(failure)}
            action={{ label: translate('Retry'), onPress: retry }}
          />
        ))}
      {!isLoaded && !failure && <Skeleton kind="cards" />}
      {isLoaded && !rows.length && !hasMore && !failure && <EmptyState icon="qci-notifications" title={emptyText} />}
      <ProgressLine isBusy={isLoadingMore} />
      {hasMore && !failure && !isLoading && !isLoadingMore && (
        <ReachedEnd key={list.items.length} onReach={() => void list.loadMore()} />
      )}
    </div>
  );
});
