import { CalendarDate } from '@internationalized/date';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Calendar, CalendarCell, CalendarGrid } from 'react-aria-components/Calendar';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { TitleBar } from '../frames/TitleBar';
import type { AppNavigator } from '../navigation/navigator';
import { PageFrame } from '../navigation/PageFrame';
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

interface ChosenDays {
  from?: CalendarDate;
  to?: CalendarDate;
  /** Whether the next tap chooses the last day. Until then, an earlier choice of it counts. */
  isLastNext?: boolean;
}

const dateOf = (day: Date) => new CalendarDate(day.getFullYear(), day.getMonth() + 1, day.getDate());

const daysBetween = (first: CalendarDate, last: CalendarDate): Days => ({
  from: new Date(first.year, first.month - 1, first.day),
  to: new Date(last.year, last.month - 1, last.day, 23, 59, 59),
});

/** A calendar in which taps choose the first and the last day in turn. */
const DaysPage = observer(function DaysPage(props: DaysQuestion & { close: (days?: Days) => void }) {
  const { maxDaysAgo, close } = props;
  const [{ from, to, isLastNext }, setChosen] = useState<ChosenDays>({
    from: props.from && dateOf(props.from),
    to: props.to && dateOf(props.to),
  });
  const [today] = useState(() => dateOf(new Date()));

  const chooseDay = (day: CalendarDate) => {
    if (isLastNext && from && day.compare(from) >= 0) setChosen({ from, to: day });
    else setChosen({ from: day, to: to && day.compare(to) <= 0 ? to : undefined, isLastNext: true });
  };
  const dayText = (day: CalendarDate) => `${day.day} ${monthName(day.month)}`;

  const cancelButton = <Button kind="text" label={translate('Cancel')} onPress={() => close()} id="picker.cancel" />;
  const saveButton = (
    <Button
      kind="text"
      label={translate('Ready')}
      onPress={from && to && (() => close(daysBetween(from, to)))}
      id="picker.save"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Time interval')} leading={cancelButton} action={saveButton} />}>
      <div className={styles.chosen} role="status">
        <span>{from && translate('С {}', dayText(from))}</span>
        <span>{to && translate('По {}', dayText(to))}</span>
        <Button
          kind="round"
          icon="close"
          label={translate('Clear')}
          onPress={from && (() => setChosen({}))}
          id="picker.clear"
        />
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
              data-place={from && placeOf(day, from, (!isLastNext && to) || from)}
            />
          )}
        </CalendarGrid>
      </Calendar>
    </PageFrame>
  );
});

/** The place of a day among the chosen ones, by which its cell is shaped. */
function placeOf(day: CalendarDate, first: CalendarDate, last: CalendarDate): string | undefined {
  if (day.compare(first) < 0 || day.compare(last) > 0) return undefined;
  if (first.compare(last) === 0) return 'only';
  if (day.compare(first) === 0) return 'first';
  return day.compare(last) === 0 ? 'last' : 'inside';
}

/** Asks for one or more consecutive days; undefined if the page is left. */
export function pickDays(navigator: AppNavigator, question: DaysQuestion): Promise<Days | undefined> {
  return navigator.push(DaysPage, question);
}
