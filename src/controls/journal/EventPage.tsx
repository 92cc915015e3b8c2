import { observer } from 'mobx-react-lite';
import type { JournalEvent } from '../../core/model/journalEvent';
import { translate } from '../../core/texts/translate';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { EventObjectLink } from './EventObjectLink';
import { eventTime } from './eventTime';
import styles from './journal.module.css';

export default observer(function EventPage({ event, showsObject }: { event: JournalEvent; showsObject?: boolean }) {
  const { time, code, headline, details, initiator, object } = event;
  return (
    <PageFrame bar={<TitleBar title={translate('Event')} />}>
      <div className={styles.event} data-testid="journal.record.details">
        <Section look="card">
          <div className={styles.story}>
            <p className={styles.text} data-testid="journal.record.text">
              {headline}
            </p>
            {details.length > 0 && (
              <ul className={styles.details}>
                {details.map((detail, at) => (
                  <li key={at}>{detail}</li>
                ))}
              </ul>
            )}
          </div>
        </Section>
        <Section look="card">
          <Row title={translate('Time')} value={<span className={styles.time}>{eventTime(time)}</span>} />
          <Row title={translate('Initiator')} value={initiator} />
          {showsObject && object && <Row title={translate('Object')} value={<EventObjectLink object={object} />} />}
          {object?.serialNumber && <Row title={translate('Serial number')} value={object.serialNumber} />}
          <Row title={translate('Event code')} value={String(code)} />
        </Section>
      </div>
    </PageFrame>
  );
});
