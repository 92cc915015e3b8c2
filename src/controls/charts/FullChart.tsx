import { observer } from 'mobx-react-lite';
import { useLandscape } from '../../ui/frames/useLandscape';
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
  return (
    <main className={styles.page}>
      <ChartLayout {...readProps()} onFull={close} isFull />
    </main>
  );
});
