import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo } from 'react';
import { statusColour } from '../../../controls/tones';
import { liveNumber, numberAt } from '../../../core/catalog/binding/metrics';
import { currentCatalog } from '../../../core/catalog/catalog';
import { presentation } from '../../../core/catalog/statuses';
import type { Sparkline as SparklinePreset, TilePreset } from '../../../core/catalog/widgets';
import { liveChart, type LiveHistory } from '../../../core/charts/liveHistory';
import { type ChartPoint, type StateSpan, thinPoints } from '../../../core/charts/series';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp, useHub } from '../../../ui/appContext';
import { ColourBar } from '../../../ui/plots/ColourBar';
import { BackwardTimes, Sparkline } from '../../../ui/plots/Sparkline';
import type { PlotStrip } from '../../../ui/plots/TimePlot';
import { useTileTextScale } from './look';
import { computedValue, useTile } from './tile';
import styles from './TileChart.module.css';
import { trendPath } from './trend';

interface TileChartProps {
  preset: TilePreset;
  /** In pixels of the face. */
  width: number;
}

interface SparklineProps extends TileChartProps {
  sparkline: SparklinePreset;
}

/** A small chart of the object's recent history: a line or a status strip. */
export default function TileChart(props: TileChartProps) {
  const { mode } = useTile();
  const { sparkline } = props.preset;
  if (!sparkline) return null;
  const isSample = mode === 'preview' || mode === 'demo';
  return isSample ? <SampleChart {...props} sparkline={sparkline} /> : <LiveChart {...props} sparkline={sparkline} />;
}

const minute = 60_000;

const LiveChart = observer(function LiveChart({ preset, sparkline, width }: SparklineProps) {
  const { object } = useTile();
  const { charts } = useHub();
  const { theme, foreground } = useApp();
  const { kind, line, windowMinutes } = sparkline;
  const chart = useMemo(
    () => liveChart(charts, object, { lines: [line], window: windowMinutes * minute }),
    [charts, object, line, windowMinutes],
  );
  useEffect(() => {
    chart.open(foreground);
    return () => chart.close();
  }, [chart, foreground]);
  const { from, to, state, isReady } = chart;
  const time = { from, to, width };
  if (kind === 'status') {
    const colourOf = (span: StateSpan) => stateColour(chart, line, span, theme.isDark);
    return <Strip {...time} spans={chart.spans(line).map((span) => ({ ...span, colour: colourOf(span) }))} />;
  }
  // A point for every few pixels is enough for so small a curve. Untracked, since a single reading can't be seen: it is
  // redrawn with the value that the tile shows, with the chart's clock, and when its history has loaded.
  const points = untracked(() => thinPoints(chart.points(line), width / 6, from, to));
  const isLoading = !isReady && state !== 'failed';
  const shownValue = computedValue(() => {
    const value = liveNumber(object, trendPath(object, preset));
    return value === undefined ? undefined : Number(value.toFixed(decimalsOf(object)));
  });
  return (
    <Line
      {...time}
      points={endingWith(points, to, shownValue)}
      empty={catalogText(isLoading ? 'app.loadingData' : 'overview.noData')}
    />
  );
});

/** Ends the line with the value that the tile shows. */
function endingWith(points: readonly ChartPoint[], to: number, shownValue: number | undefined): readonly ChartPoint[] {
  if (shownValue === undefined || !points.some(({ value }) => value !== undefined)) return points;
  return [...points.filter(({ time }) => time < to), { time: to, value: shownValue }];
}

/** The colour of a state. Relays are just on or off. */
function stateColour(chart: LiveHistory, line: number, span: StateSpan, isDark: boolean): string {
  const status = chart.statusOf(line, span);
  if (!status) return 'transparent';
  const { kind, onStatuses } = currentCatalog().view(chart.object.type, presentation);
  if (kind !== 'relay' || span.isFrequent || span.state === undefined) return statusColour(status, 'chart', isDark);
  return onStatuses.includes(span.state) ? 'var(--accent)' : 'var(--idle)';
}

/** A chart of made-up data, for previews and samples of tiles. */
const SampleChart = observer(function SampleChart({ preset, sparkline, width }: SparklineProps) {
  const { object } = useTile();
  const duration = sparkline.windowMinutes * minute;
  const to = useMemo(() => Date.now(), []);
  const time = { from: to - duration, to, width };
  if (sparkline.kind === 'line') {
    const meanValue = numberAt(object, trendPath(object, preset)) ?? 20;
    const points = Array.from({ length: 31 }, (_, index) => ({
      time: time.from + (index * duration) / 30,
      value: meanValue + 0.5 * Math.sin(index / 4),
    }));
    return <Line {...time} points={points} empty="" />;
  }
  const { kind } = currentCatalog().view(object.type, presentation);
  const isSwitched = kind === 'relay' || kind === 'mixer';
  const spans = Array.from({ length: 24 }, (_, index) => ({
    from: time.from + (index * duration) / 24,
    to: time.from + ((index + 1) * duration) / 24,
    colour: index % 7 === 0 ? 'var(--idle)' : isSwitched ? 'var(--accent)' : 'var(--good)',
  }));
  return <Strip {...time} spans={spans} />;
});

const decimalsOf = ({ type }: CloudObject) => (currentCatalog().widgetOf(type)?.kind === 'energy' ? 2 : 1);

interface TimeAxis {
  from: number;
  to: number;
  width: number;
}

const Line = observer(function Line(props: TimeAxis & { points: readonly ChartPoint[]; empty: string }) {
  const { points, empty, ...time } = props;
  const { object } = useTile();
  return (
    <div className={styles.chart} data-testid="tile.preset-chart">
      <div className={styles.line}>
        <Sparkline from={time.from} to={time.to} points={points} decimals={decimalsOf(object)} empty={empty} />
      </div>
      <BackwardTimes {...time} textScale={useTileTextScale()} />
    </div>
  );
});

const Strip = observer(function Strip({ spans, ...time }: TimeAxis & Pick<PlotStrip, 'spans'>) {
  return (
    <div className={styles.chart} data-testid="tile.preset-chart">
      <div className={styles.strip}>
        <ColourBar from={time.from} to={time.to} spans={spans} />
      </div>
      <BackwardTimes {...time} textScale={useTileTextScale()} />
    </div>
  );
});
