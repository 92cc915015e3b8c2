import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { PagedList } from '../../core/lists/pagedList';
import { PageEnd } from '../../ui/lists/PageEnd';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './notifications.module.css';

interface ListBodyProps {
  list: PagedList<unknown>;
  rows: readonly ReactNode[];
  emptyText: string;
}

/** The rows of a tab, with the state of their list. */
export const ListBody = observer(function ListBody({ list, rows, emptyText }: ListBodyProps) {
  const { isLoaded, hasMore, failure } = list;
  return (
    <div className={styles.list}>
      {rows.length > 0 && <Section look="card">{rows}</Section>}
      {!isLoaded && !failure && <Skeleton kind="cards" />}
      {isLoaded && !rows.length && !hasMore && !failure && <EmptyState icon="qci-notifications" title={emptyText} />}
      <PageEnd list={list} retryId="journal.retry" />
    </div>
  );
});
