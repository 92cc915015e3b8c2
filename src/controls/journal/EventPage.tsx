import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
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
          <Fact name={translate('Time')}>{eventTime(time)}</Fact>
          <Fact name={translate('Initiator')}>{initiator}</Fact>
          {showsObject && object && (
            <Fact name={translate('Object')}>
              <EventObjectLink object={object} iconSize={20} />
            </Fact>
          )}
          {object?.serialNumber && <Fact name={translate('Serial number')}>{object.serialNumber}</Fact>}
          <Fact name={translate('Event code')}>{code}</Fact>
        </Section>
      </div>
    </PageFrame>
  );
});

/** A fact of the event below its name. */
function Fact({ name, children }: { name: string; children: ReactNode }) {
  return (
    <Row
      title={
        <>
          <span className={styles.info}>{name}</span>
          <span className={styles.text}>{children}</span>
        </>
      }
    />
  );
}
