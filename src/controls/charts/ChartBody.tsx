import { observer } from 'mobx-react-lite';
import type { Chart } from '../../core/charts/chart';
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
  /** Whether the chart fills its parent; otherwise it is as high as it needs. */
  isFull: boolean;
}

/** The plot, the state lanes, and a message over both. */
export const ChartBody = observer(function ChartBody({ view, isFull }: ChartBodyProps) {
  const { chart, lanes } = view;
  const state = stateOf(chart);
  const isWaiting = state === 'loading' && !chart.hasData;
  const layout = layoutOf(view, isFull);
  const hasOnlyLanes = layout === 'lanes' || layout === 'scrolling-lanes';
  return (
    <div
      className={styles.body}
      data-full={isFull || undefined}
      data-layout={layout}
      role="group"
      aria-label={chart.object.name}
      data-testid={`graph.field.${chart.object.id}`}
      data-state={state}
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

function stateOf({ state, hasData }: Chart): 'loading' | 'failed' | 'data' | 'empty' {
  if (state === 'failed') return 'failed';
  if (state === 'loading' || (state === 'idle' && !hasData)) return 'loading';
  return hasData ? 'data' : 'empty';
}

type Layout =
  /** Lines of values above the lanes. */
  | 'lines'
  /** Two panes of lines, for temperatures and other values, above the lanes. */
  | 'panes'
  /** Without lines, the lanes lie over the plot to use its times, zoom and cursor. */
  | 'lanes'
  /** On a full screen several may not fit; they scroll below the plot. */
  | 'scrolling-lanes';

function layoutOf({ chart, lanes }: ChartView, isFull: boolean): Layout {
  // Until there is data, the chart reserves room for all lines that may come.
  const lines = chart.hasData || stateOf(chart) === 'empty' ? chart.valueLines : chart.possibleLines;
  if (!lines.length && lanes.length) return isFull && lanes.length > 1 ? 'scrolling-lanes' : 'lanes';
  const isTemperature = (line: number) => chart.isTemperature(line);
  const isMixed = lines.some(isTemperature) && !lines.every(isTemperature);
  return isMixed && chart.lines?.kind !== 'board' ? 'panes' : 'lines';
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
  const state = stateOf(chart);
  const isQuiet = options.isOnlyNotable && !lanes.length && !chart.valueLines.length;
  if (state === 'data' && !isQuiet) return null;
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
