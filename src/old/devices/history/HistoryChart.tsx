import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { ChartMessage } from '../../../controls/charts/ChartMessage';
import { showFailure } from '../../../controls/showFailure';
import type { OldHistory } from '../../../core/charts/old/oldHistory';
import { DeviceRecord } from '../../../core/model/old/records/devices';
import { deviceFlag } from '../../../core/objects/old/deviceFlags';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { ChartSkeleton } from '../../../ui/plots/ChartSkeleton';
import { TimePlot } from '../../../ui/plots/TimePlot';
import styles from './HistoryChart.module.css';
import { toThemeColours } from './historyColours';
import { HistoryLegend } from './HistoryLegend';

const FullHistory = lazy(() => import('./FullHistory'));

/** The legend and the plot of a history, with buttons for earlier data and the full screen. */
export default observer(function HistoryChart({ history }: { history: OldHistory }) {
  const navigator = useNavigator();
  const { record } = history.holder;
  const isRecorded = !(record instanceof DeviceRecord) || deviceFlag(record, 'journal') !== false;
  return (
    <div className={styles.chart}>
      {!isRecorded && <p className={styles.note}>{translate('history.journalOff')}</p>}
      <HistoryBody key={history.version} history={history} />
      <div className={styles.actions}>
        <EarlierButton history={history} />
        {!history.isSmall && (
          <Button
            kind="text"
            icon="assets/icons/fullScreen.svg"
            label={translate('Full screen')}
            onPress={() => void navigator.push(FullHistory, { history })}
            id="history.full"
          />
        )}
      </div>
    </div>
  );
});

export const EarlierButton = observer(function EarlierButton({ history }: { history: OldHistory }) {
  const { notices } = useApp();
  const load = () => history.loadEarlier().catch((failure: unknown) => showFailure(notices, failure));
  const isLoading = history.state === 'loading';
  return (
    <Button
      kind="round"
      icon="qelvo-icon-clock-rotate-left"
      label={translate('Earlier data')}
      isBusy={history.isLoadingEarlier || (history.isSmall && isLoading)}
      isDisabled={isLoading}
      onPress={() => void load()}
      id="history.earlier"
    />
  );
});

/** The legend and the plot, which share the tapped moment. With `version` as the key, newly loaded data resets them. */
export const HistoryBody = observer(function HistoryBody({
  history,
  isFull,
}: {
  history: OldHistory;
  isFull?: boolean;
}) {
  const { theme, foreground } = useApp();
  const [moment, setMoment] = useState<number>();
  const { picture } = history;
  const themedPicture = useMemo(() => picture && toThemeColours(picture, theme.isDark), [picture, theme.isDark]);
  useEffect(() => history.follow(foreground), [history, foreground]);
  return (
    <div className={styles.body} data-full={isFull || undefined} data-small={history.isSmall || undefined}>
      <HistoryLegend history={history} moment={moment} />
      <div className={styles.plot}>
        {themedPicture ? (
          <TimePlot {...themedPicture} from={history.from} to={history.to} cursor={moment} onCursor={setMoment} />
        ) : (
          <ChartSkeleton kind="lines" />
        )}
        <Message history={history} />
      </div>
    </div>
  );
});

const Message = observer(function Message({ history }: { history: OldHistory }) {
  const { state } = history;
  if (state === 'idle' || (state === 'loaded' && history.legendAt().length)) return null;
  const text = {
    loading: translate('Loading data'),
    failed: translate('Chart load failed'),
    loaded: translate('No data'),
  }[state];
  return (
    <ChartMessage
      text={text}
      isLoading={state === 'loading'}
      onRetry={state === 'failed' ? () => void history.load() : undefined}
      id="history"
    />
  );
});
