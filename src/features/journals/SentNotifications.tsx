import { observer } from 'mobx-react-lite';
import type { SentNotification } from '../../core/lists/sentNotifications';
import type { Loading } from '../../core/loading';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { timeText } from '../../ui/dates/timeText';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './journals.module.css';

export const SentNotifications = observer(function SentNotifications({
  loading,
}: {
  loading: Loading<SentNotification[]>;
}) {
  const { state, value } = loading;
  const errorText = translate('Could not load notifications');
  const retry = () => void loading.load();
  if (state === 'failed' && !value?.length) return <EmptyState icon="alert" title={errorText} onRetry={retry} />;
  if (!value) return <Skeleton kind="cards" />;
  if (!value.length) return <EmptyState icon="qci-notifications" title={translate('No notifications')} />;
  return (
    <div className={styles.sent}>
      {state === 'failed' && (
        <div className={styles.failure}>
          <ErrorBox text={errorText} onRetry={retry} />
        </div>
      )}
      <Section look="card">
        {value.map(({ time, text }, at) => (
          <Row
            key={at}
            title={
              <>
                {time && <span className={styles.time}>{timeText('moment', toDisplayTime(time))}</span>}
                <span className={styles.text}>{text}</span>
              </>
            }
          />
        ))}
      </Section>
    </div>
  );
});
