import { observer } from 'mobx-react-lite';
import { LiveHistory } from '../../core/charts/liveHistory';
import { PeriodHistory } from '../../core/charts/periodHistory';
import { catalogText } from '../../core/texts/catalogTexts';
import { displayOffset } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { ChartSkeleton } from '../../ui/plots/ChartSkeleton';
import { TimePlot } from '../../ui/plots/TimePlot';
import styles from './ChartBody.module.css';
import { ChartMessage } from './ChartMessage';
import type { ChartView } from './chartView';
import { StateLanes } from './StateLanes';

interface ChartBodyProps {
  view: ChartView;
  /** Whether the chart fills its parent. */
  isFull?: boolean;
  /** The height of plot and lanes; by default as much as they need. */
  height?: number;
}

/** The plot, the state lanes below it, and a message over both. */
export const ChartBody = observer(function ChartBody({ view, isFull, height }: ChartBodyProps) {
  const { chart, lanes } = view;
  const isWaiting = !chart.hasData && stateOf(view) === 'loading';
  // While loading, the chart reserves room for all lines that may come.
  const values = chart.hasData || stateOf(view) === 'empty' ? chart.valueLines : chart.possibleLines;
  const hasPanes = chart.lines?.kind !== 'board' && new Set(values.map((line) => chart.isTemperature(line))).size > 1;
  // Without lines, the lanes lie over the plot to use its times, zoom and cursor. On a full screen several may not fit;
  // they scroll below it.
  const hasOnlyLanes = !values.length && lanes.length > 0;
  const areLanesBelow = hasOnlyLanes && isFull && lanes.length > 1;
  return (
    <div
      className={styles.body}
      style={{ height }}
      data-fixed={isFull || height !== undefined || undefined}
      data-panes={hasPanes || undefined}
      data-inside={(hasOnlyLanes && !areLanesBelow) || undefined}
      data-below={areLanesBelow || undefined}
      role="group"
      aria-label={chart.object.name}
      data-testid={`graph.field.${chart.object.id}`}
      data-state={stateOf(view)}
    >
      <div className={styles.plot}>
        {isWaiting ? (
          <ChartSkeleton kind={hasOnlyLanes ? 'lanes' : 'lines'} lanes={lanes.length} />
        ) : (
          <Plot view={view} />
        )}
        <Message view={view} />
      </div>
      {lanes.length > 0 && (
        <div className={styles.lanes} data-waiting={isWaiting || undefined}>
          <StateLanes view={view} isTall={hasOnlyLanes} />
        </div>
      )}
    </div>
  );
});

function stateOf({ chart: { state, hasData } }: ChartView) {
  if (state === 'failed') return 'failed';
  if (state === 'loading' || (state === 'idle' && !hasData)) return 'loading';
  return hasData ? 'data' : 'empty';
}

const Plot = observer(function Plot({ view }: { view: ChartView }) {
  const { chart, plot, moment } = view;
  return (
    <TimePlot
      {...plot}
      from={chart.from}
      to={chart.to}
      clockOffset={displayOffset()}
      cursor={moment}
      onCursor={view.setMoment}
      onRange={view.zoom}
      onInsets={view.setInsets}
    />
  );
});

const Message = observer(function Message({ view }: { view: ChartView }) {
  const { chart, options, lanes } = view;
  const state = stateOf(view);
  if (state === 'data' && !(options.isOnlyNotable && !lanes.length && !chart.valueLines.length)) return null;
  const text = {
    loading: translate('Loading data'),
    failed: translate('Chart load failed'),
    empty: translate('No data'),
    data: catalogText('app.timelineQuiet'),
  }[state];
  const retry = () => {
    if (chart instanceof LiveHistory) chart.retry();
    if (chart instanceof PeriodHistory) void chart.load();
  };
  return (
    <ChartMessage
      text={text}
      isLoading={state === 'loading'}
      onRetry={state === 'failed' ? retry : undefined}
      id="graph"
    />
  );
});
