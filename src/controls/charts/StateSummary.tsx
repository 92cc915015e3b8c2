import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Dialog, DialogTrigger } from 'react-aria-components/Dialog';
import type { Chart } from '../../core/charts/chart';
import { type StateTime, stateTimes } from '../../core/charts/stateTimes';
import { catalogText } from '../../core/texts/catalogTexts';
import { exactDurationText } from '../../core/texts/duration';
import { pluralText, translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Popup } from '../../ui/choices/Popup';
import { statusColour } from '../tones';
import { momentText } from './momentText';
import styles from './StateSummary.module.css';

interface StateSummaryProps {
  chart: Chart;
  isOnlyNotable: boolean;
}

/** For each lane, how long its states lasted and how often they began. */
export default observer(function StateSummary({ chart, isOnlyNotable }: StateSummaryProps) {
  return (
    <div className={styles.summary}>
      {chart.stateLines(isOnlyNotable).map((line) => (
        <Lane key={line} chart={chart} line={line} />
      ))}
    </div>
  );
});

const Lane = observer(function Lane({ chart, line }: { chart: Chart; line: number }) {
  const allTimes = stateTimes(chart.spans(line), chart.from, chart.to);
  const isOfSensors = chart.lines?.kind === 'sensors';
  const isForeign = isOfSensors && chart.sourceOf(line).object.id !== chart.object.id;
  // For other objects, only lost connections count.
  const times = allTimes.filter(({ span }) => {
    if (!isOfSensors) return true;
    return span.isKnown && !span.isFrequent && (!isForeign || chart.statusOf(line, span)?.name === 'noConnection');
  });
  if (!times.length) return null;
  const title = chart.axisOf(line)?.caption || (chart.graph.series.get(line)?.caption ?? '');
  const totalTime = allTimes.reduce((sum, { total }) => sum + total, 0);
  const isCountExact = !allTimes.some(({ span }) => span.isFrequent);
  return (
    <section data-testid={`periodChart.summary.${line}`}>
      <h3 className={styles.title}>{title}</h3>
      {times.map((time, index) => (
        <State
          key={index}
          {...{ chart, line, time, title }}
          share={isForeign ? '' : shareText(time.total, totalTime)}
          countText={time.span.isKnown && !time.span.isFrequent ? entryCountText(time.entries, isCountExact) : ''}
          lastText={isForeign ? catalogText('app.timelineLast', { when: momentText(time.lastFrom) }) : ''}
          hasDetails={isOfSensors}
        />
      ))}
    </section>
  );
});

interface StateProps {
  chart: Chart;
  line: number;
  time: StateTime;
  title: string;
  share: string;
  countText: string;
  lastText: string;
  hasDetails: boolean;
}

/** A state's total time; a tap shows all details. */
const State = observer(function State(props: StateProps) {
  const { chart, line, time, title, share, countText, lastText, hasDetails } = props;
  const { theme } = useApp();
  const status = chart.statusOf(line, time.span);
  const label = status?.label ?? translate('No data');
  const duration = exactDurationText(time.total);
  const [longest, average] = [time.longest, time.average].map(exactDurationText);
  const detailLines = [
    `${title}: ${label}`,
    share ? catalogText('app.stateShare', { duration, percent: share }) : duration,
    time.span.isKnown && catalogText('app.stateLongest', { longest, average }),
    countText,
    lastText,
  ];
  const details = hasDetails && [countText, lastText].filter(Boolean).join(' · ');
  return (
    <DialogTrigger>
      <Button className={styles.state!}>
        <i style={{ background: status && statusColour(status, 'chart', theme.isDark) }} />
        <span className={styles.label}>{label}</span>
        <span>{duration}</span>
        {share && <span className={styles.share}>{share}</span>}
        {details && <small>{details}</small>}
      </Button>
      <Popup placement="bottom" isNonModal>
        <Dialog className={styles.all!} aria-label={label}>
          {detailLines.filter(Boolean).join('\n')}
        </Dialog>
      </Popup>
    </DialogTrigger>
  );
});

export function shareText(part: number, whole: number): string {
  const percent = (100 * part) / whole;
  return percent > 0 && percent < 1 ? '<1%' : `${Math.round(percent)}%`;
}

/** The count is only a minimum if the state at times changed too often to be recorded. */
function entryCountText(count: number, isExact: boolean): string {
  if (!count) return '';
  return isExact
    ? pluralText('stateTimes', count)
    : catalogText('app.stateTimesMin', { times: translate('stateTimes.other', count) });
}
