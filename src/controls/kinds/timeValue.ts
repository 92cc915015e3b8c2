import type { Json } from '../../core/json/json';
import type { WallTime } from '../../core/texts/displayTime';

/** A time of day, the clock of a controller, or a day of any year. */
type TimeKind = 'time' | 'clock' | 'datetime';

const day = 86_400;

/** Converts the seconds of a controller; undefined if they are invalid. */
export function readTime(kind: TimeKind, value: number): WallTime | undefined {
  const seconds = Math.trunc(value);
  if (kind === 'clock' && (seconds <= 0 || seconds > 0xffffffff)) return undefined;
  const date = new Date((kind === 'time' ? ((seconds % day) + day) % day : seconds) * 1000);
  return {
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    day: date.getUTCDate(),
    hour: date.getUTCHours(),
    minute: date.getUTCMinutes(),
    second: date.getUTCSeconds(),
  };
}

/** The last second that a `Date` can hold. */
const latestSecond = 8_640_000_000_000;

/** Reads a moment in the time of the controller's clock. */
export const readMoment = (value: Json | undefined) =>
  typeof value === 'number' && value > 0 && value <= latestSecond ? readTime('datetime', value) : undefined;

/** Converts a time to seconds. A day of any year is stored as that of 1970, which had no 29 February. */
export function writeTime(kind: TimeKind, time: WallTime): number {
  const { year, month, hour, minute, second } = time;
  if (kind === 'time') return hour * 3600 + minute * 60;
  if (kind === 'clock') return Date.UTC(year, month - 1, time.day, hour, minute, second) / 1000;
  const lastDay = new Date(Date.UTC(1970, month, 0)).getUTCDate();
  return Date.UTC(1970, month - 1, Math.min(time.day, lastDay)) / 1000;
}
