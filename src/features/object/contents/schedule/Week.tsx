/*
 * Draws a stored week as seven bars with an hour scale and a legend. The bound value becomes one
 * flat array of option numbers, which is cut into days; each day's part is turned into a gradient
 * for the eye and into words for screen readers. The legend names the options that occur in the
 * week.
 */
import { observer } from 'mobx-react-lite';
import {
  brushNumber,
  cellCount,
  colourOf,
  days,
  readWeek,
  slotsPerDay,
  slotText,
} from '../../../../controls/schedule/week';
import { bindControl } from '../../../../core/catalog/binding/controlBinding';
import type { ScheduleControl } from '../../../../core/catalog/controls';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import styles from './Week.module.css';

interface WeekProps {
  object: CloudObject;
  control: ScheduleControl;
}

/** A weekly schedule at a glance: a bar for each day, coloured by option. */
export const Week = observer(function Week({ object, control }: WeekProps) {
  const week = readWeek(bindControl(object, control).value, cellCount(control));
  const slots = slotsPerDay(control);
  const optionOf = (number: number) => control.options.find((option) => brushNumber(option) === number);
  return (
    <div className={styles.week}>
      {days().map((day, at) => {
        // Days follow each other in the array: with 24 slots a day, the second day is cells 24 to
        // 47.
        const numbers = week.slice(at * slots, (at + 1) * slots);
        return (
          <div key={day} className={styles.day}>
            {day}
            <div
              className={styles.bar}
              style={{ background: stripes(numbers) }}
              role="img"
              aria-label={words(numbers)}
            />
          </div>
        );
      })}
      <div className={styles.hours} aria-hidden>
        {[0, 6, 12, 18, 24].map((hour) => (
          <span key={hour}>{hour}</span>
        ))}
      </div>
      <ul className={styles.legend}>
        {[...new Set(week)].map((number) => {
          // A number without an option gets no legend entry, while words reads out the number
          // itself.
          const option = optionOf(number);
          return (
            option && (
              <li key={number} style={{ '--colour': colourOf(option.color) }}>
                {option.label}
              </li>
            )
          );
        })}
      </ul>
    </div>
  );

  /** The bar for screen readers, such as "0:00 Economy, 7:00 Comfort". */
  function words(numbers: readonly number[]): string {
    // A slot is named only if it differs from the one before. The first has none before it, so
    // each day starts with an entry.
    const changes = numbers.flatMap((number, slot) =>
      number === numbers[slot - 1] ? [] : `${slotText(slot, slots)} ${optionOf(number)?.label ?? number}`,
    );
    return changes.join(', ');
  }

  // Gives each slot its own start and end, which makes hard edges instead of blends. Slot 6 of 24
  // runs from 25% to about 29.17%. Like words, this stands after the return and works because
  // function declarations are hoisted.
  function stripes(numbers: readonly number[]): string {
    const parts = numbers.map((number, at) => {
      const [from, to] = [at, at + 1].map((slot) => `${(100 * slot) / slots}%`);
      return `${colourOf(optionOf(number)?.color ?? '')} ${from} ${to}`;
    });
    return `linear-gradient(to right, ${parts.join(', ')})`;
  }
});
