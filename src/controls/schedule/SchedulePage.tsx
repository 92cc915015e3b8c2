import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import type { ScheduleControl } from '../../core/catalog/controls';
import type { CloudObject } from '../../core/objects/cloudObject';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './schedule.module.css';
import { useStroke } from './useStroke';
import {
  brushNumber,
  cellCount,
  cellsBetween,
  colourOf,
  days,
  offeredBrushes,
  paintWeek,
  readWeek,
  slotsPerDay,
} from './week';

interface SchedulePageProps {
  object: CloudObject;
  control: ScheduleControl;
  title: string;
}

/** A week of hours or half-hours, painted with the modes of the object. Every stroke is sent at once. */
export default observer(function SchedulePage({ object, control, title }: SchedulePageProps) {
  const [chosen, setChosen] = useState<number>();
  const slots = slotsPerDay(control);
  const count = cellCount(control);
  const brushes = offeredBrushes(object, control);
  const active = brushes.find((brush) => brushNumber(brush) === chosen) ?? brushes[0];
  const { isEnabled, value } = bindControl(object, control);
  const week = readWeek(value, count);
  const paint = (cells: readonly number[]) => {
    if (!active || !isEnabled) return;
    const { command, path } = control;
    object.queueEdit(command, path, path, (stored) => paintWeek(stored, count, cells, brushNumber(active)));
  };

  const { stroke, strokes } = useStroke(({ from, to }) => paint(cellsBetween(from, to, slots)));
  const painted = new Set(stroke && active ? cellsBetween(stroke.from, stroke.to, slots) : []);

  return (
    <PageFrame
      bar={
        <>
          <TitleBar title={title} />
          <div className={styles.brushes}>
            {brushes.map((brush) => (
              <button
                key={brush.value}
                type="button"
                className={styles.brush}
                style={{ '--colour': colourOf(brush.color) }}
                aria-pressed={brush === active}
                disabled={!isEnabled}
                onClick={() => setChosen(brushNumber(brush))}
                data-testid={`schedule.brush.${brushNumber(brush)}`}
              >
                {brush.label}
              </button>
            ))}
          </div>
          <div className={styles.days} aria-hidden>
            {days().map((day) => (
              <span key={day}>{day}</span>
            ))}
          </div>
        </>
      }
    >
      <div className={styles.week} data-dense={slots === 48 || undefined}>
        <div className={styles.hours} aria-hidden>
          {Array.from({ length: 24 }, (_, hour) => (
            <span key={hour}>{`${hour}:00`}</span>
          ))}
        </div>
        <div className={styles.grid} style={{ gridTemplateRows: `repeat(${slots}, 1fr)` }} {...strokes}>
          {week.map((number, cell) => {
            const brush = control.options.find((option) => brushNumber(option) === number);
            const shown = painted.has(cell) ? active : brush;
            const slot = cell % slots;
            const time = slots === 24 ? `${slot}:00` : `${Math.floor(slot / 2)}:${slot % 2 ? '30' : '00'}`;
            return (
              <button
                key={cell}
                type="button"
                className={styles.cell}
                style={{ background: shown && colourOf(shown.color) }}
                aria-label={`${Math.floor(cell / slots) + 1} · ${time} · ${brush?.label ?? number}`}
                disabled={!isEnabled}
                onClick={() => paint([cell])}
                data-cell={cell}
                data-testid={`schedule.cell.${cell}`}
              />
            );
          })}
        </div>
      </div>
    </PageFrame>
  );
});
