import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { eventTime, periodText } from '../../../controls/journal/eventTime';
import { historyTimeText } from '../../../controls/old/historyTime';
import type { HolderProps } from '../../../controls/old/showRecord';
import { PickList } from '../../../controls/picker/PickList';
import type { HistoryTime } from '../../../core/charts/old/oldHistory';
import { EventHistory } from '../../../core/lists/old/oldLists';
import { objectIcon } from '../../../core/model/old/kinds';
import { DeviceRecord } from '../../../core/model/old/records/devices';
import { deviceFlag } from '../../../core/objects/old/deviceFlags';
import { attempt } from '../../../core/settings/storing';
import { displayOffset } from '../../../core/texts/displayTime';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { Icon } from '../../../ui/icons/Icon';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { useRefresh } from '../../../ui/lists/useRefresh';
import { useRefreshOnReturn } from '../../../ui/lists/useRefreshOnReturn';
import { lazy } from '../../../ui/navigation/lazy';
import { useHolder } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import styles from '../journals.module.css';
import { allEvents, subjectOf, windowOf } from './recordHistory';

const PeriodPage = lazy(() => import('../../../controls/old/PeriodPage'));
const HistoryFiltersPage = lazy(() => import('./HistoryFiltersPage'));

interface RecordJournalPageProps extends HolderProps {
  /** For controllers: whether events can be filtered. */
  hasFilters?: boolean;
}

const lastHour: HistoryTime = { scale: 1 };

/** The events of an old-cabinet object, by its controller's clock. */
export default observer(function RecordJournalPage({ holder, hasFilters }: RecordJournalPageProps) {
  const { app, navigator } = useServices();
  const [time, setTime] = useState<HistoryTime>(lastHour);
  const [filters, setFilters] = useState(allEvents);
  const { record } = holder;
  const events = useHolder(() => {
    const subject = subjectOf(holder, hasFilters ? allEvents : undefined);
    return new EventHistory(app.oldCabinet, { ...subject, ...windowOf(holder.record, lastHour) });
  });
  const renew = async () => {
    const { query, isLoaded } = events;
    if (!isLoaded) return;
    // Updates the controller's clock, by which a period that ends now is computed.
    await attempt('Clock not known: ', () => holder.reload());
    if (events.query === query) events.renew(windowOf(holder.record, time));
  };
  useRefreshOnReturn(() => void renew());
  const refresh = useRefresh(events, () => events.refreshWith(windowOf(holder.record, time)));

  const pickTime = async () => {
    const picked = await navigator.push(PeriodPage, { ...lastHour, ...time, hasTimes: true });
    if (!picked) return;
    setTime(picked);
    void events.setQuery(windowOf(holder.record, picked));
  };
  const pickEvents = async () => {
    const picked = await navigator.push(HistoryFiltersPage, { holder, filters });
    if (!picked) return;
    setFilters(picked);
    void events.setQuery(subjectOf(holder, picked));
  };
  const action = (
    <>
      {hasFilters && (
        <Button
          kind="round"
          icon="qci-sliders"
          label={translate('Filters')}
          onPress={() => void pickEvents()}
          id="journal.filters"
        />
      )}
      <Button
        kind="round"
        icon="assets/icons/calendar.svg"
        label={translate('Period')}
        onPress={() => void pickTime()}
        id="journal.period"
      />
    </>
  );
  const isOff = record instanceof DeviceRecord && !deviceFlag(record, 'journal');
  return (
    <PageFrame bar={<TitleBar title={translate(hasFilters ? 'History' : 'Journal')} action={action} />}>
      <PullToRefresh onRefresh={refresh}>
        <PickList
          list={events}
          onRetry={() => (events.isLoaded && !events.isMoreMissing ? renew() : events.retry())}
          textOf={({ text }) => text}
          emptyText={translate('Нет данных за указанный период')}
          header={
            <>
              {isOff && <p className={styles.note}>{translate('journals.off')}</p>}
              <Section look="card">
                <Row
                  title={translate('Time interval')}
                  value={'from' in time ? periodText(time) : historyTimeText(time)}
                  onPress={() => void pickTime()}
                  id="journal.time"
                />
              </Section>
            </>
          }
        >
          {(foundEvents) => (
            <Section look="card">
              {foundEvents.map(({ text, timestamp }, at) => (
                <Row
                  key={at}
                  leading={!hasFilters && <Icon name={objectIcon(record) ?? ''} size={31} />}
                  title={<span className={styles.eventText}>{text}</span>}
                  description={
                    <span className={styles.eventTime}>{eventTime(new Date(timestamp - displayOffset()))}</span>
                  }
                />
              ))}
            </Section>
          )}
        </PickList>
      </PullToRefresh>
    </PageFrame>
  );
});
