import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { catalogText } from '../../core/texts/catalogTexts';
import { fromDisplayTime, toDisplayTime, type WallTime } from '../../core/texts/displayTime';
import { Button } from '../../ui/basics/Button';
import { pickDateTime } from '../../ui/dates/pickDateTime';
import { timeText } from '../../ui/dates/timeText';
import { TitleBar } from '../../ui/frames/TitleBar';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './analytics.module.css';
import { Pills } from './Pills';

/** Timestamps in milliseconds, both inclusive. */
interface ReportPeriod {
  from: number;
  to: number;
}

const presets = [
  { days: 1, label: 'app.last24h' },
  { days: 7, label: 'app.last7d' },
  { days: 14, label: 'app.last14d' },
];
const maxDays = 14;
const dayLength = 86_400_000;

/** The timestamp at which a day begins in the user's time zone. `laterDays` are added to the day. */
const beginOf = ({ year, month, day }: WallTime, laterDays = 0) =>
  fromDisplayTime({ year, month, day: day + laterDays, hour: 0, minute: 0, second: 0 }).getTime();

const PeriodPage = observer(function PeriodPage({ close }: { close: (period?: ReportPeriod) => void }) {
  const navigator = useNavigator();
  const [now] = useState(() => Date.now());
  const daysAgo = (days: number) => toDisplayTime(new Date(now - days * dayLength));
  const [chosenDays, setChosenDays] = useState<{ from: WallTime; to: WallTime; preset?: number }>(() => ({
    from: daysAgo(maxDays),
    to: daysAgo(0),
    preset: maxDays,
  }));
  const period = { from: beginOf(chosenDays.from), to: beginOf(chosenDays.to, 1) - 1 };

  const pickDay = async (end: 'from' | 'to', title: string) => {
    const range = { earliest: daysAgo(maxDays), latest: daysAgo(0) };
    const day = await pickDateTime(navigator, { kind: 'date', title, value: chosenDays[end], ...range });
    if (day) setChosenDays((last) => ({ ...last, [end]: day, preset: undefined }));
  };
  const dayButton = (end: 'from' | 'to', title: string) => (
    <Button
      kind="plain"
      icon="qci-date-time"
      label={`${title}: ${timeText('date', chosenDays[end])}`}
      onPress={() => void pickDay(end, title)}
      id={`analytics.period.${end}`}
    />
  );
  return (
    <PageFrame bar={<TitleBar title={catalogText('app.analyticsCreateReport')} />}>
      <p className={styles.question}>{catalogText('controllers.analyticsTemplate.createReportDescription')}</p>
      <div className={styles.form}>
        <div className={styles.inset}>
          <Pills
            label={catalogText('controllers.analyticsTemplate.createReportDescription')}
            options={presets.map(({ days, label }) => ({ value: days, label: catalogText(label) }))}
            selected={[chosenDays.preset]}
            onPress={(days) => setChosenDays({ from: daysAgo(days), to: daysAgo(0), preset: days })}
            id="analytics.period"
          />
          {dayButton('from', catalogText('app.periodFrom'))}
          {dayButton('to', catalogText('app.periodTo'))}
          <Button
            label={catalogText('controllers.analyticsTemplate.createReport')}
            isDisabled={period.from >= period.to}
            onPress={() => close(period)}
            id="analytics.period.create"
          />
        </div>
      </div>
    </PageFrame>
  );
});

/** Asks the user which days a new report should cover. */
export function pickReportPeriod(navigator: AppNavigator): Promise<ReportPeriod | undefined> {
  return navigator.push(PeriodPage, {});
}
