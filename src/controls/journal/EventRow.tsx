import { observer } from 'mobx-react-lite';
import type { JournalEvent } from '../../core/model/journalEvent';
import { translate } from '../../core/texts/translate';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { EventObjectLink } from './EventObjectLink';
import { eventTime } from './eventTime';
import styles from './journal.module.css';

const EventPage = lazy(() => import('./EventPage'));

interface EventRowProps {
  event: JournalEvent;
  showsObject?: boolean;
}

/** An event's text, time and initiator; a tap opens the details. */
export const EventRow = observer(function EventRow({ event, showsObject }: EventRowProps) {
  const navigator = useNavigator();
  const { time, code, text, object } = event;
  const initiator = event.initiator.trim();
  return (
    <Row
      title={
        <>
          <span className={styles.info}>{[eventTime(time), initiator].filter(Boolean).join('  ·  ')}</span>
          {showsObject && object && <EventObjectLink object={object} iconSize={16} />}
          <span className={styles.text}>{text}</span>
        </>
      }
      onPress={() => void navigator.push(EventPage, { event, showsObject }, { title: translate('Event') })}
      id={`journal.record.${time.getTime()}.${code}`}
    />
  );
});
