import { observer } from 'mobx-react-lite';
import { accountJournal, Journal } from '../../core/lists/journal';
import type { PageRequest } from '../../core/lists/queriedList';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { LongRows } from '../../ui/lists/LongRows';
import { PageEnd } from '../../ui/lists/PageEnd';
import { useRefreshOnReturn } from '../../ui/lists/useRefreshOnReturn';
import { useHolder } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import { EventRow } from './EventRow';
import styles from './journal.module.css';
import { JournalFilters } from './JournalFilters';

export interface JournalViewProps {
  /** Shows only events of these objects. */
  objectIds?: readonly number[];
  /** Shows only what this friend has done. */
  friendId?: number;
  /** Shown above the filters. */
  title?: string;
  /** Loads the pages, if not from the account's own journal. */
  request?: PageRequest;
}

/** The journal of a page, loaded when the page opens. */
export function useJournal({ objectIds = [], friendId, request }: Omit<JournalViewProps, 'title'>): Journal {
  const { newCabinet } = useApp();
  const journal = useHolder(() => {
    const person = friendId === undefined ? undefined : { id: friendId, isTechnician: false };
    return new Journal(request ?? accountJournal(newCabinet), { objectIds, person });
  });
  useRefreshOnReturn(() => journal.renew());
  return journal;
}

/** The events of the account's objects, with filters. */
export const JournalView = observer(function JournalView(props: JournalViewProps) {
  return <JournalEvents journal={useJournal(props)} {...props} />;
});

interface JournalEventsProps extends Omit<JournalViewProps, 'request'> {
  journal: Journal;
}

/** The events of a journal; more are loaded before the user reaches the end. */
export const JournalEvents = observer(function JournalEvents(props: JournalEventsProps) {
  const { journal, objectIds, friendId, title } = props;
  const { items, isLoaded, isLoading, hasMore, failure, isMoreMissing } = journal;
  const hasFixedObjects = !!objectIds?.length;
  // The failure to load the events again stands above them.
  const isOutdated = !!failure && items.length > 0 && !isMoreMissing;
  const end = (
    <PageEnd list={journal} failureTitle={translate('Error')} retryLabel={translate('Retry')} retryId="journal.retry" />
  );
  return (
    <div className={styles.journal}>
      {title && <h2 className={styles.title}>{title}</h2>}
      <JournalFilters journal={journal} hasFixedObjects={hasFixedObjects} hasFixedPerson={friendId !== undefined} />
      {!isLoaded && !failure && <Skeleton kind="cards" />}
      <ProgressLine isBusy={isLoaded && isLoading} />
      {isOutdated && end}
      {isLoaded && !items.length && !hasMore && !failure && (
        <EmptyState icon="qci-journals" title={translate('No events found')} />
      )}
      {items.length > 0 && (
        <Section look="card">
          <LongRows items={items.map((event, id) => ({ id, event }))} dropsFar>
            {({ id, event }) => <EventRow key={id} event={event} showsObject={!hasFixedObjects} />}
          </LongRows>
        </Section>
      )}
      {!isOutdated && end}
    </div>
  );
});
