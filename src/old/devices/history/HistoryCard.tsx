import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { pickHistoryTime, historyTimeText } from '../../../controls/old/historyTime';
import { OldHistory } from '../../../core/charts/old/oldHistory';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { ChartSkeleton } from '../../../ui/plots/ChartSkeleton';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import styles from './HistoryCard.module.css';

interface HistoryCardProps {
  holder: ObjectHolder;
  /** Which of a meter's two histories to show. */
  meter?: 'energy' | 'power';
  /** Tells several cards of a page apart. */
  heading?: string;
  /** The controller, for its parts that don't report the controller's time themselves. */
  system?: ObjectHolder;
}

const Placeholder = () => (
  <div className={styles.picture}>
    <ChartSkeleton kind="lines" />
  </div>
);
const HistoryChart = lazy(() => import('./HistoryChart'), Placeholder);

/** The history of an old-cabinet object, which loads only once the user asks for it. */
export const HistoryCard = observer(function HistoryCard({ holder, meter, heading, system }: HistoryCardProps) {
  const { oldCabinet } = useApp();
  const navigator = useNavigator();
  const [history] = useState(() => new OldHistory(oldCabinet, holder, meter, system));
  const [isChartShown, setChartShown] = useState(false);
  const showChart = () => {
    setChartShown(true);
    void history.load();
  };
  const pickTime = async () => {
    const time = await pickHistoryTime(navigator, history);
    if (time) void history.loadTime(time);
  };
  const title = history.isSmall ? translate('Период') : translate('Time interval');
  return (
    <Section title={heading} look="card">
      {(isChartShown || !history.isSmall) && (
        <Row
          title={title}
          value={historyTimeText(history.time, history.isSmall)}
          onPress={() => void pickTime()}
          id="history.time"
        />
      )}
      {isChartShown ? (
        <HistoryChart history={history} />
      ) : (
        <div className={styles.cover} data-small={history.isSmall || undefined}>
          {!history.isSmall && <Placeholder />}
          <div className={styles.show}>
            <Button label={translate('Показать график')} onPress={showChart} id="history.show" />
          </div>
        </div>
      )}
    </Section>
  );
});
