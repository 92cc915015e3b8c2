import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { LiveHistory } from '../../core/charts/liveHistory';
import type { ChartPeriod, PeriodHistory } from '../../core/charts/periodHistory';
import { useApp } from '../../ui/appContext';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { ChartBody } from './ChartBody';
import { ChartLegend } from './ChartLegend';
import { ChartOptions } from './chartOptions';
import { ChartToolbar } from './ChartToolbar';
import { ChartView } from './chartView';
import styles from './PeriodChart.module.css';

export interface PeriodChartProps {
  chart: PeriodHistory | LiveHistory;
  /** Whoever keeps them keeps what the user has switched on. */
  options?: ChartOptions;
  /** Of lines and lanes; without one they take what they need. */
  height?: number;
  /** It stands on a card. */
  hasCardChips?: boolean;
  /** Told what the user chooses. A chart of the past then shows it by itself, a live one leaves it to its owner. */
  onPeriod?: (period: ChartPeriod) => void;
  /** Without it the chart can't go live. */
  onLive?: () => void;
}

interface FramedChartProps extends PeriodChartProps {
  /** What the full screen shows, when that isn't always this chart. */
  read?: () => PeriodChartProps;
}

const FullChart = lazy(() => import('./FullChart'));
const StateSummary = lazy(
  () => import('./StateSummary'),
  () => null,
);

/** A chart with its menus, its legend and its full screen. */
export const PeriodChart = observer(function PeriodChart({ read, ...props }: FramedChartProps) {
  const navigator = useNavigator();
  const [ownOptions] = useState(() => new ChartOptions());
  const shown = { ...props, options: props.options ?? ownOptions };
  const open = () => void navigator.push(FullChart, { read: read ?? (() => shown) });
  return <ChartLayout {...shown} onFull={open} />;
});

interface ChartLayoutProps extends PeriodChartProps {
  options: ChartOptions;
  /** Opens the full screen, or leaves it. */
  onFull: () => void;
  isFull?: boolean;
}

export const ChartLayout = observer(function ChartLayout(props: ChartLayoutProps) {
  const { chart, options, height, hasCardChips, onPeriod, onLive, onFull, isFull = false } = props;
  const { foreground } = useApp();
  const view = useChartView(chart, options);
  useEffect(() => {
    if (!(chart instanceof LiveHistory)) {
      if (chart.state === 'idle') void chart.load();
      return chart.follow(foreground);
    }
    chart.open(foreground);
    return () => chart.close();
  }, [chart, foreground]);
  const choose = (period: ChartPeriod) => {
    onPeriod?.(period);
    if (chart instanceof LiveHistory) return;
    chart.setPeriod(period);
    void chart.load();
  };
  // What was tapped here would still stand here afterwards.
  const turnFull = () => {
    view.look(undefined);
    onFull();
  };
  const summary = options.hasSummary && <StateSummary chart={chart} isOnlyNotable={options.isOnlyNotable} />;
  return (
    <div className={styles.chart} data-full={isFull || undefined} data-on-card={hasCardChips || undefined}>
      <div className={styles.side}>
        <ChartToolbar {...{ chart, options, isFull, onLive }} onFull={turnFull} onPeriod={choose} />
        <div className={styles.legend}>
          <ChartLegend view={view} />
          {isFull && summary}
        </div>
      </div>
      <div className={styles.body}>
        <ChartBody key={versionOf(chart)} view={view} isFull={isFull} height={height} />
      </div>
      {!isFull && summary}
    </div>
  );
});

const versionOf = (chart: PeriodHistory | LiveHistory) => (chart instanceof LiveHistory ? 'live' : chart.version);

/** With other data zoom and cursor begin afresh. */
function useChartView(chart: PeriodHistory | LiveHistory, options: ChartOptions): ChartView {
  const { theme } = useApp();
  const version = versionOf(chart);
  // oxlint-disable-next-line react/exhaustive-deps -- the version alone tells of other data
  return useMemo(() => new ChartView(chart, options, theme), [chart, options, theme, version]);
}
