import { canDecide, conditionsHold } from '../../core/catalog/binding/values';
import type { ScheduleControl, ScheduleOption } from '../../core/catalog/controls';
import type { Json } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { locale } from '../../ui/dates/timeText';
import { parseColour } from '../../ui/theme/colours';

export const slotsPerDay = ({ slot }: ScheduleControl) => (slot === 'hour' ? 24 : 48);
export const cellCount = (control: ScheduleControl) => 7 * slotsPerDay(control);

/** Reads a week as numbers from Monday on; invalid ones become 0. */
export function readWeek(stored: Json | undefined, count: number): number[] {
  const items: readonly Json[] = typeof stored === 'string' ? stored.split(',') : Array.isArray(stored) ? stored : [];
  return Array.from({ length: count }, (_, at) => {
    const item = items[at] ?? 0;
    const value = typeof item === 'number' ? item : String(item).trim() ? Number(item) : 0;
    return Number.isFinite(value) ? Math.trunc(value) : 0;
  });
}

/** Paints cells of a stored week and keeps its format, a text or a list. */
export function paintWeek(stored: Json, count: number, cells: readonly number[], value: number): Json {
  const week = readWeek(stored, count);
  for (const cell of cells) if (cell >= 0 && cell < count) week[cell] = value;
  return typeof stored === 'string' ? week.join(',') : week;
}

/** The options that can be painted now. */
export function offeredBrushes(object: CloudObject, { options }: ScheduleControl): readonly ScheduleOption[] {
  return options.filter((brush) => canDecide(object, [brush]) && conditionsHold(object, brush.conditions));
}

export const brushNumber = ({ value }: ScheduleOption) => Number.parseInt(value, 10) || 0;

/** The cells of the rectangle between two corners. */
export function cellsBetween(from: number, to: number, slots: number): number[] {
  const numbersBetween = (one: number, other: number) =>
    Array.from({ length: Math.abs(one - other) + 1 }, (_, at) => Math.min(one, other) + at);
  const days = numbersBetween(Math.floor(from / slots), Math.floor(to / slots));
  return days.flatMap((day) => numbersBetween(from % slots, to % slots).map((slot) => day * slots + slot));
}

export const colourOf = (text: string) => parseColour(text) ?? '#E0E0E0';

/** The time at which a cell begins, such as "7:30". */
export function slotText(cell: number, slots: number): string {
  const minutes = (cell % slots) * (1440 / slots);
  return `${Math.floor(minutes / 60)}:${minutes % 60 ? '30' : '00'}`;
}

/** The names of the days, from Monday on. */
export function days(): string[] {
  const format = new Intl.DateTimeFormat(locale(), { weekday: 'short', timeZone: 'UTC' });
  return Array.from({ length: 7 }, (_, day) => format.format(Date.UTC(2024, 0, day + 1)));
}
