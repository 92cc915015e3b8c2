import { clockText, twoDigits } from '../../core/texts/dateText';
import type { WallTime } from '../../core/texts/displayTime';
import { shownLanguage } from '../../core/texts/language';

/**
 * "moment" is a date with a time of day, "clock" a controller's clock, "date" a date, "time" a time of day and "day" a
 * day of every year.
 */
export type TimeKind = 'moment' | 'clock' | 'date' | 'time' | 'day';

/** For example "05.03.2024  09:07", "05.03.2024", "09:07" or "5 March". */
export function timeText(kind: TimeKind, time: WallTime): string {
  if (kind === 'time') return clockText(time);
  if (kind === 'day') return `${time.day} ${monthName(time.month)}`;
  const date = `${twoDigits(time.day)}.${twoDigits(time.month)}.${time.year}`;
  return kind === 'date' ? date : `${date}  ${clockText(time)}`;
}

/** The month in the form that follows a day. */
export function monthName(month: number): string {
  const format = new Intl.DateTimeFormat(locale(), { day: 'numeric', month: 'long', timeZone: 'UTC' });
  return format.formatToParts(Date.UTC(2000, month - 1, 1)).find(({ type }) => type === 'month')!.value;
}

/** The locale for dates. In both languages a week starts on Monday, and a day comes before its month. */
export function locale(): string {
  return shownLanguage() === 'ru' ? 'ru-RU' : 'en-GB';
}
