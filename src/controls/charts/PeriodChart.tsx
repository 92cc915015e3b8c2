import { observer } from 'mobx-react-lite';
import { useEffect, useMemo } from 'react';
import { LiveHistory } from '../../core/charts/liveHistory';
import type { ChartPeriod, PeriodHistory } from '../../core/charts/periodHistory';
import { useApp } from '../../ui/appContext';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { ChartBody } from './ChartBody';
import { ChartLegend } from './ChartLegend';
import type { ChartOptions } from './chartOptions';
import { ChartToolbar } from './ChartToolbar';
import { ChartView } from './chartView';
import styles from './PeriodChart.module.css';

export interface PeriodChartProps {
  chart: PeriodHistory | LiveHistory;
  options: ChartOptions;
  /** Called when the user chooses a period. The caller must then replace a live chart. */
  onPeriod?: (period: ChartPeriod) => void;
  /** Switches to live data; if missing, that isn't offered. */
  onLive?: () => void;
}

interface FramedChartProps extends PeriodChartProps {
  /** Returns the props for the full screen, if its chart can change. */
  readProps?: () => PeriodChartProps;
}

const FullChart = lazy(() => import('./FullChart'));
const StateSummary = lazy(
  () => import('./StateSummary'),
  () => null,
);

/** A chart with menus, legend and full screen. */
export const PeriodChart = observer(function PeriodChart({ readProps, ...props }: FramedChartProps) {
  const navigator = useNavigator();
  const openFullScreen = () => void navigator.push(FullChart, { readProps: readProps ?? (() => props) });
  return <ChartLayout {...props} onFull={openFullScreen} />;
});

interface ChartLayoutProps extends PeriodChartProps {
  /** Opens or closes the full screen. */
  onFull: () => void;
  isFull?: boolean;
}

export const ChartLayout = observer(function ChartLayout(props: ChartLayoutProps) {
  const { chart, options, onPeriod, onLive, onFull, isFull = false } = props;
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
  const choosePeriod = (period: ChartPeriod) => {
    onPeriod?.(period);
    if (chart instanceof LiveHistory) return;
    chart.setPeriod(period);
    void chart.load();
  };
  // Otherwise the tapped moment would still be marked on return.
  const toggleFullScreen = () => {
    view.setMoment(undefined);
    onFull();
  };
  const summary = options.hasSummary && <StateSummary chart={chart} isOnlyNotable={options.isOnlyNotable} />;
  return (
    <div className={styles.chart} data-full={isFull || undefined}>
      <div className={styles.side}>
        <ChartToolbar {...{ chart, options, isFull, onLive }} onFull={toggleFullScreen} onPeriod={choosePeriod} />
        <div className={styles.legend}>
          <ChartLegend view={view} />
          {isFull && summary}
        </div>
      </div>
      <div className={styles.body}>
        <ChartBody key={versionOf(chart)} view={view} isFull={isFull} />
      </div>
      {!isFull && summary}
    </div>
  );
});

const versionOf = (chart: PeriodHistory | LiveHistory) => (chart instanceof LiveHistory ? 'live' : chart.version);

/** Resets zoom and cursor when the data changes. */
function useChartView(chart: PeriodHistory | LiveHistory, options: ChartOptions): ChartView {
  const { theme } = useApp();
  const version = versionOf(chart);
  // oxlint-disable-next-line react/exhaustive-deps -- the version alone tells of other data
  return useMemo(() => new ChartView(chart, options, theme), [chart, options, theme, version]);
}
