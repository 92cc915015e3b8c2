import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useState } from 'react';
import { arrows } from '../../ui/motion/arrows';
import { wordWidth } from '../../ui/theme/textWidth';
import styles from './schedule.module.css';
import { useStroke } from './useStroke';
import { cellsBetween, days, slotText } from './week';

/** A value that cells can be painted with. */
export interface WeekBrush {
  value: number;
  label: string;
  /** A valid CSS colour. */
  colour: string;
  /** Shown after the label, such as a temperature. */
  note?: string;
}

interface WeekGridProps {
  /** Day by day, from Monday on. */
  week: readonly number[];
  slots: 24 | 48;
  /** For all values that cells can have. */
  brushes: readonly WeekBrush[];
  /** The selected brush; without one, the week is read-only. */
  brush: WeekBrush | undefined;
  paint: (cells: readonly number[]) => void;
}

/**
 * A week, painted by strokes, or with Shift and the arrow keys. Days are columns; in landscape they are rows, and time
 * runs across.
 */
export const WeekGrid = observer(function WeekGrid(props: WeekGridProps) {
  const { week, slots, brushes, brush, paint } = props;
  const { stroke, handlers } = useStroke(({ from, to }) => brush && paint(cellsBetween(from, to, slots)), brush?.value);
  const paintedCells = new Set(stroke && brush ? cellsBetween(stroke.from, stroke.to, slots) : []);
  const dayNames = days();
  // The cell that the Tab key focuses.
  const [focusedCell, setFocusedCell] = useState(0);
  const moveFocus = (event: KeyboardEvent<HTMLElement>) => {
    const move = arrowMove(event);
    if (!move) return;
    event.preventDefault();
    const [day, slot] = [Math.floor(focusedCell / slots) + move.days, (focusedCell % slots) + move.slots];
    if (!dayNames[day] || slot < 0 || slot >= slots) return;
    const nextCell = day * slots + slot;
    event.currentTarget.querySelector<HTMLElement>(`[data-cell="${nextCell}"]`)!.focus();
    if (event.shiftKey) paint([focusedCell, nextCell]);
  };
  return (
    <div
      className={styles.week}
      data-sideways
      style={{ '--slots': slots, '--day': wordWidth(dayNames.join(' '), 400, 'Dezoru') }}
    >
      <div className={styles.days} aria-hidden>
        {dayNames.map((day) => (
          <span key={day}>{day.slice(0, 2)}</span>
        ))}
      </div>
      <div className={styles.hours} aria-hidden>
        {Array.from({ length: slots / 2 }, (_, pair) => (
          // The time between two cells.
          <span key={pair}>{slotText(2 * pair + 1, slots).padStart(5, '0')}</span>
        ))}
      </div>
      <div className={styles.grid} {...handlers} onKeyDown={moveFocus}>
        {week.map((value, cell) => {
          const cellBrush = brushes.find((one) => one.value === value);
          const day = Math.floor(cell / slots) + 1;
          return (
            <button
              key={cell}
              type="button"
              className={styles.cell}
              style={{ background: (paintedCells.has(cell) ? brush : cellBrush)?.colour }}
              aria-label={`${day} · ${slotText(cell, slots)} · ${cellBrush?.label ?? value}`}
              value={value}
              disabled={!brush}
              tabIndex={cell === focusedCell ? 0 : -1}
              onFocus={() => setFocusedCell(cell)}
              onClick={() => paint([cell])}
              data-cell={cell}
              data-testid={`schedule.cell.${cell}`}
            />
          );
        })}
      </div>
    </div>
  );
});

/** How an arrow key moves the focus, which depends on the orientation. */
function arrowMove({ key }: KeyboardEvent): { days: number; slots: number } | undefined {
  if (!arrows[key]) return undefined;
  const [across, down] = arrows[key];
  return matchMedia('(orientation: landscape)').matches ? { days: down, slots: across } : { days: across, slots: down };
}
