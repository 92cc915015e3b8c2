import { CalendarDate } from '@internationalized/date';
import { observer } from 'mobx-react-lite';
import { Calendar, CalendarCell, CalendarGrid } from 'react-aria-components/Calendar';
import type { WallTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import styles from './MonthGrid.module.css';
import { MonthHeader } from './MonthHeader';
import { clampTime, type Span } from './timeParts';

interface MonthGridProps {
  time: WallTime;
  span: Span;
  onChange: (time: WallTime) => void;
}

const dateOf = ({ year, month, day }: WallTime) => new CalendarDate(year, month, day);

/** A calendar month for choosing a day. */
const MonthGrid = observer(function MonthGrid({ time, span, onChange }: MonthGridProps) {
  return (
    <Calendar
      className={styles.calendar!}
      aria-label={translate('Date')}
      value={dateOf(time)}
      minValue={dateOf(span.earliest)}
      maxValue={dateOf(span.latest)}
      onChange={({ year, month, day }) => onChange(clampTime({ ...time, year, month, day }, span))}
    >
      <MonthHeader />
      <CalendarGrid className={styles.grid!} weekdayStyle="short">
        {(date) => <CalendarCell className={styles.day!} date={date} />}
      </CalendarGrid>
    </Calendar>
  );
});

export default MonthGrid;
