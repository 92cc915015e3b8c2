import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Dialog, DialogTrigger } from 'react-aria-components/Dialog';
import type { Chart } from '../../core/charts/chart';
import type { StateSpan } from '../../core/charts/series';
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

/** Whether the state is known, and didn't change too often to be recorded. */
const isRecorded = ({ isKnown, isFrequent }: StateSpan) => isKnown && !isFrequent;

const Lane = observer(function Lane({ chart, line }: { chart: Chart; line: number }) {
  const times = stateTimes(chart.spans(line), chart.from, chart.to);
  const isOfSensors = chart.lines?.kind === 'sensors';
  const isForeign = isOfSensors && chart.sourceOf(line).object.id !== chart.object.id;
  const shownTimes = times.filter(({ span }) => {
    // For other objects, only lost connections count.
    if (isForeign) return isRecorded(span) && chart.statusOf(line, span)?.name === 'noConnection';
    return !isOfSensors || isRecorded(span);
  });
  if (!shownTimes.length) return null;
  const title = chart.axisOf(line)?.caption || (chart.graph.series.get(line)?.caption ?? '');
  const totalTime = times.reduce((sum, { total }) => sum + total, 0);
  const isCountExact = !times.some(({ span }) => span.isFrequent);
  return (
    <section data-testid={`periodChart.summary.${line}`}>
      <h3 className={styles.title}>{title}</h3>
      {shownTimes.map((time, index) => (
        <State
          key={index}
          {...{ chart, line, time, title }}
          share={isForeign ? undefined : shareText(time.total, totalTime)}
          facts={[
            isRecorded(time.span) && entryCountText(time.entries, isCountExact),
            isForeign && catalogText('app.timelineLast', { when: momentText(time.lastFrom) }),
          ]}
          showsFacts={isOfSensors}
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
  /** The part of the whole time. */
  share: string | undefined;
  /** When and how often the state began. */
  facts: readonly (string | false)[];
  /** Whether the facts are visible without a tap. */
  showsFacts: boolean;
}

/** A state's total time; a tap shows all details. */
const State = observer(function State({ chart, line, time, title, share, facts, showsFacts }: StateProps) {
  const { theme } = useApp();
  const status = chart.statusOf(line, time.span);
  const label = status?.label ?? translate('No data');
  const duration = exactDurationText(time.total);
  const [longest, average] = [time.longest, time.average].map(exactDurationText);
  const details = [
    `${title}: ${label}`,
    share ? catalogText('app.stateShare', { duration, percent: share }) : duration,
    time.span.isKnown && catalogText('app.stateLongest', { longest, average }),
    ...facts,
  ];
  const visibleFacts = showsFacts && facts.filter(Boolean).join(' · ');
  return (
    <DialogTrigger>
      <Button className={styles.state!}>
        <i style={{ background: status && statusColour(status, 'chart', theme.isDark) }} />
        <span className={styles.label}>{label}</span>
        <span>{duration}</span>
        {share && <span className={styles.share}>{share}</span>}
        {visibleFacts && <small>{visibleFacts}</small>}
      </Button>
      <Popup placement="bottom" isNonModal>
        <Dialog className={styles.all!} aria-label={label}>
          {details.filter(Boolean).join('\n')}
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
