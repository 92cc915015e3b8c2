import { observer } from 'mobx-react-lite';
import { pickHistoryTime } from '../../../controls/old/historyTime';
import type { OldHistory } from '../../../core/charts/old/oldHistory';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { useLandscape } from '../../../ui/frames/useLandscape';
import { useNavigator } from '../../../ui/navigation/page';
import styles from './FullHistory.module.css';
import { EarlierButton, HistoryBody } from './HistoryChart';

/** A history on the full screen, in landscape orientation. */
export default observer(function FullHistory({ history, close }: { history: OldHistory; close: () => void }) {
  useLandscape();
  const navigator = useNavigator();
  const pickTime = async () => {
    const time = await pickHistoryTime(navigator, history);
    if (time) void history.loadTime(time);
  };
  return (
    <main className={styles.page}>
      <HistoryBody key={history.version} history={history} isFull />
      <div className={styles.actions}>
        <Button kind="round" icon="close" label={translate('Close')} onPress={close} id="history.close" />
        <Button
          kind="round"
          icon="assets/icons/calendar.svg"
          label={translate('Time interval')}
          onPress={() => void pickTime()}
          id="history.time"
        />
        <EarlierButton history={history} />
      </div>
    </main>
  );
});
