import { observer } from 'mobx-react-lite';
import { exactDurationText } from '../../core/texts/duration';
import { useApp } from '../../ui/appContext';
import { ColourBar } from '../../ui/plots/ColourBar';
import { statusColour } from '../tones';
import type { ChartView } from './chartView';
import styles from './StateLanes.module.css';

interface LaneProps {
  view: ChartView;
  line: number;
}

/** The states as coloured lanes with titles, which share zoom and cursor with the plot. */
export const StateLanes = observer(function StateLanes({ view, isTall }: { view: ChartView; isTall: boolean }) {
  const { left, right } = view.insets;
  return (
    <div className={styles.lanes} style={{ paddingLeft: left, paddingRight: right }} data-tall={isTall || undefined}>
      <div className={styles.inside}>
        {view.lanes.map((line) => (
          <div key={line} className={styles.lane} data-testid={`periodChart.statusLane.${line}`}>
            <Title view={view} line={line} />
            <Bar view={view} line={line} />
          </div>
        ))}
        <Cursor view={view} />
      </div>
    </div>
  );
});

/** The name of a lane, with the state at the cursor and its duration. */
const Title = observer(function Title({ view, line }: LaneProps) {
  const { theme } = useApp();
  const { chart } = view;
  const entry = view.legend.get(line);
  const { status, span } = entry ?? {};
  const name = entry?.name || chart.axisOf(line)?.caption || chart.graph.series.get(line)?.caption;
  return (
    <p className={styles.title}>
      <span className={styles.name}>{name}</span>
      <span className={styles.state} data-latest={view.moment === undefined || undefined}>
        <b style={{ color: status && statusColour(status, 'chart', theme.isDark) }}>{entry?.text ?? '—'}</b>
        {span && ` · ${entry?.isFirstSpan ? '≥ ' : ''}${exactDurationText(span.to - span.from)}`}
      </span>
    </p>
  );
});

const Bar = observer(function Bar({ view, line }: LaneProps) {
  const { from, to } = view.visibleRange ?? view.chart;
  return (
    <div className={styles.bar}>
      <ColourBar from={from} to={to} spans={view.laneSpans(line)} />
    </div>
  );
});

/** Stays at the edge while its moment is beyond the visible range. */
const Cursor = observer(function Cursor({ view }: { view: ChartView }) {
  const { moment, visibleRange, chart } = view;
  const { from, to } = visibleRange ?? chart;
  if (moment === undefined || to <= from) return null;
  const left = `${100 * Math.min(Math.max((moment - from) / (to - from), 0), 1)}%`;
  return <i className={styles.cursor} style={{ left }} data-testid="periodChart.statusCursor" />;
});
