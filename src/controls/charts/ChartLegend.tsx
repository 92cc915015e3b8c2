import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { Chart, LegendEntry } from '../../core/charts/chart';
import { translate } from '../../core/texts/translate';
import { textWidth } from '../../ui/theme/textWidth';
import { eventTime } from '../journal/eventTime';
import styles from './ChartLegend.module.css';
import type { ChartView } from './chartView';

/** The latest values of all lines, or those at the tapped moment. A tap on one hides or shows its line. */
export const ChartLegend = observer(function ChartLegend({ view }: { view: ChartView }) {
  const { chart, moment } = view;
  const isWaiting = !chart.hasData && chart.state !== 'loaded' && chart.possibleLines.length > 0;
  const entries = (isWaiting ? expectedEntries(chart) : [...view.legend.values()]).filter(
    ({ line }) => chart.graph.series.get(line)?.kind === 'line',
  );
  return (
    <div
      className={styles.legend}
      data-latest={moment === undefined || undefined}
      data-waiting={isWaiting || undefined}
    >
      <p className={styles.time}>{moment === undefined ? translate('Latest values') : eventTime(new Date(moment))}</p>
      {entries.length > 0 && (
        <div className={styles.chips}>
          {entries.map((entry) => (
            <Chip key={entry.line} view={view} entry={entry} />
          ))}
        </div>
      )}
    </div>
  );
});

/** The legend with values of a usual length. It reserves the room, so that the chart doesn't move when the data arrives. */
function expectedEntries(chart: Chart): LegendEntry[] {
  return chart.graph.order.map((line) => ({
    line,
    name: chart.graph.series.get(line)?.caption ?? '',
    text: chart.valueText(line, 20),
    unit: chart.axisOf(line)?.unit ?? '',
    isHidden: false,
    isFirstSpan: false,
  }));
}

/** As wide as the longest value of the line, so that nothing moves with the cursor. */
const Chip = observer(function Chip({ view, entry }: { view: ChartView; entry: LegendEntry }) {
  const { line, name, text, unit, isHidden } = entry;
  const withUnit = (value: string) => (unit ? `${value} ${unit}` : value);
  const texts = ['—', text, ...(view.extremes.get(line) ?? [])];
  const width = Math.max(...texts.map((value) => textWidth(withUnit(value), 700)));
  return (
    <Button
      className={styles.chip!}
      aria-pressed={!isHidden}
      onPress={() => view.chart.toggle(line)}
      data-testid={`periodChart.legend.${line}`}
    >
      <i className={styles.dot} style={{ background: view.colourOf(line) }} />
      <span className={styles.name}>{name}</span>
      <span className={styles.value} style={{ '--width': width }}>
        {withUnit(text)}
      </span>
    </Button>
  );
});
