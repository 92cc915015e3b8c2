import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useLandscape } from '../../ui/frames/useLandscape';
import { ChartOptions } from './chartOptions';
import styles from './FullChart.module.css';
import { ChartLayout, type PeriodChartProps } from './PeriodChart';

interface FullChartProps {
  /** Returns the chart's current props; observed. */
  readProps: () => PeriodChartProps;
  close: () => void;
}

/** A chart on the full screen, which a phone turns to landscape. */
export default observer(function FullChart({ readProps, close }: FullChartProps) {
  useLandscape();
  const [ownOptions] = useState(() => new ChartOptions());
  const { chart, options = ownOptions, onPeriod, onLive } = readProps();
  return (
    <main className={styles.page}>
      <ChartLayout {...{ chart, options, onPeriod, onLive }} onFull={close} isFull />
    </main>
  );
});
