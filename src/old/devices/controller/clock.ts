import { clockText, twoDigits } from '../../../core/texts/dateText';
import type { WallTime } from '../../../core/texts/displayTime';

/** Converts a controller's time: the seconds of its local time since 1970, as if it were UTC. */
export function wallTimeOf(seconds: number): WallTime {
  const time = new Date(seconds * 1000);
  return {
    year: time.getUTCFullYear(),
    month: time.getUTCMonth() + 1,
    day: time.getUTCDate(),
    hour: time.getUTCHours(),
    minute: time.getUTCMinutes(),
    second: time.getUTCSeconds(),
  };
}

export const secondsOf = ({ year, month, day, hour, minute, second }: WallTime) =>
  Date.UTC(year, month - 1, day, hour, minute, second) / 1000;

export const dayText = ({ year, month, day }: WallTime) => `${twoDigits(day)}.${twoDigits(month)}.${year}`;

/** Writes a moment in the phone's time zone, as "05.03.2024 09:07:30". */
export function momentText(seconds: number): string {
  const time = wallTimeOf(seconds - 60 * new Date(seconds * 1000).getTimezoneOffset());
  return `${dayText(time)} ${clockText(time)}:${twoDigits(time.second)}`;
}
