import { CalendarDate } from '@internationalized/date';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Calendar, CalendarCell, CalendarGrid } from 'react-aria-components/Calendar';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { SheetFrame } from '../frames/SheetFrame';
import type { AppNavigator } from '../navigation/navigator';
import grid from './MonthGrid.module.css';
import { MonthHeader } from './MonthHeader';
import styles from './pickDays.module.css';
import { monthName } from './timeText';

/** From the start of the first day to the last second of the last one, by the phone's clock. */
export interface Days {
  from: Date;
  to: Date;
}

export interface DaysQuestion extends Partial<Days> {
  /** How many days ago the first day may be. Future days can't be chosen. */
  maxDaysAgo: number;
}

const dateOf = (day: Date) => new CalendarDate(day.getFullYear(), day.getMonth() + 1, day.getDate());

const daysBetween = (first: CalendarDate, last: CalendarDate): Days => ({
  from: new Date(first.year, first.month - 1, first.day),
  to: new Date(last.year, last.month - 1, last.day, 23, 59, 59),
});

/** A calendar for choosing the first and the last day. A third tap starts again. */
const DaysSheet = observer(function DaysSheet(props: DaysQuestion & { close: (days?: Days) => void }) {
  const { maxDaysAgo, close } = props;
  const [{ from, to }, setChosen] = useState({
    from: props.from && dateOf(props.from),
    to: props.to && dateOf(props.to),
  });
  const [today] = useState(() => dateOf(new Date()));

  const chooseDay = (day: CalendarDate) => {
    const isLast = from && !to && day.compare(from) >= 0;
    setChosen(isLast ? { from, to: day } : { from: day, to: undefined });
  };
  const clear = () => setChosen({ from: undefined, to: undefined });
  const dayText = (day: CalendarDate | undefined) => (day ? `${day.day} ${monthName(day.month)}` : '—');

  return (
    <SheetFrame
      title={translate('Time interval')}
      onCancel={() => close()}
      footer={
        <Button
          label={translate('Ready')}
          onPress={from && to && (() => close(daysBetween(from, to)))}
          id="picker.save"
        />
      }
    >
      <div className={styles.chosen} role="status">
        <span>{translate('С {}', dayText(from))}</span>
        <span>{translate('По {}', dayText(to))}</span>
        <Button kind="round" icon="close" label={translate('Clear')} onPress={from && clear} id="picker.clear" />
      </div>
      <Calendar
        className={grid.calendar!}
        aria-label={translate('Date')}
        value={null}
        defaultFocusedValue={to ?? from ?? today}
        minValue={today.subtract({ days: maxDaysAgo })}
        maxValue={today}
        onChange={(day) => chooseDay(day as CalendarDate)}
      >
        <MonthHeader />
        <CalendarGrid className={`${grid.grid} ${styles.grid}`} weekdayStyle="short">
          {(day) => (
            <CalendarCell
              className={`${grid.day} ${styles.day}`}
              date={day}
              data-place={from && placeOf(day, from, to ?? from)}
            />
          )}
        </CalendarGrid>
      </Calendar>
    </SheetFrame>
  );
});

/** The place of a day among the chosen ones, by which its cell is shaped. */
function placeOf(day: CalendarDate, first: CalendarDate, last: CalendarDate): string | undefined {
  if (day.compare(first) < 0 || day.compare(last) > 0) return undefined;
  if (first.compare(last) === 0) return 'only';
  if (day.compare(first) === 0) return 'first';
  return day.compare(last) === 0 ? 'last' : 'inside';
}

/** Asks for one or more consecutive days; undefined if the sheet is closed. */
export function pickDays(navigator: AppNavigator, question: DaysQuestion): Promise<Days | undefined> {
  return navigator.sheet(DaysSheet, question);
}
