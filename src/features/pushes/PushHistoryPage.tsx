import { observer } from 'mobx-react-lite';
import { Loading } from '../../core/loading';
import { type PushEntry, receiptTime } from '../../core/settings/pushHistory';
import { shownLanguage } from '../../core/texts/language';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './pushes.module.css';

/** The pushes that this phone has received, newest first. `isOld` shows the list kept by older versions of the app. */
export default observer(function PushHistoryPage({ isOld }: { isOld?: boolean }) {
  const { pushHistory, pushes } = useApp();
  const { loading } = useHolder(() => {
    const loading = new Loading(() => (isOld ? pushHistory.readOld() : pushHistory.read()));
    return { loading, open: () => void loading.load(), close: () => loading.close() };
  });
  const { value: entries } = loading;
  const clear = async () => {
    // Notifications left on the phone's screen would return to the list.
    await pushes.clear();
    await loading.load();
  };
  const action = !isOld && !!entries?.length && (
    <Button kind="text" label={translate('Clear')} onPress={() => void clear()} id="pushes.clear" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate(isOld ? 'История Push' : 'Push history')} action={action} />}>
      {!entries && <Skeleton kind="cards" />}
      {entries?.length === 0 && <EmptyState icon="qci-notifications" title={translate('No push notifications yet')} />}
      {!!entries?.length && (
        <ol className={styles.cards}>
          {entries.map((entry, at) => (
            <PushCard key={at} entry={entry} />
          ))}
        </ol>
      )}
    </PageFrame>
  );
});

function PushCard({ entry: { timeStamp, receivedAt, title, body, data } }: { entry: PushEntry }) {
  const details = Object.entries(data).map(([name, value]) => `${name}: ${valueText(value)}`);
  return (
    <li className={styles.card}>
      <time>{receivedAt ? receiptTime(receivedAt, shownLanguage()) : timeStamp}</time>
      {title && <strong>{title}</strong>}
      {body && <p>{body}</p>}
      {details.length > 0 && <em>{`{${details.join(', ')}}`}</em>}
    </li>
  );
}

const valueText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
