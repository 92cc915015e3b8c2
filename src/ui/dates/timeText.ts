import { clockText, twoDigits } from '../../core/texts/dateText';
import type { WallTime } from '../../core/texts/displayTime';
import { shownLanguage } from '../../core/texts/language';

/**
 * "moment" is a date and time of day, "clock" that of a controller, "date" a day, "time" a time of day and "day" a day of
 * every year.
 */
export type TimeKind = 'moment' | 'clock' | 'date' | 'time' | 'day';

/** "05.03.2024  09:07", "05.03.2024", "09:07" or "5 March". */
export function timeText(kind: TimeKind, time: WallTime): string {
  if (kind === 'time') return clockText(time);
  if (kind === 'day') return `${time.day} ${monthName(time.month)}`;
  const date = `${twoDigits(time.day)}.${twoDigits(time.month)}.${time.year}`;
  return kind === 'date' ? date : `${date}  ${clockText(time)}`;
}

/** As it stands after the day. */
export function monthName(month: number): string {
  const format = new Intl.DateTimeFormat(locale(), { day: 'numeric', month: 'long', timeZone: 'UTC' });
  return format.formatToParts(Date.UTC(2000, month - 1, 1)).find(({ type }) => type === 'month')!.value;
}

/** For dates: in both languages a week begins on Monday, and a day comes before its month. */
export function locale(): string {
  return shownLanguage() === 'ru' ? 'ru-RU' : 'en-GB';
}
