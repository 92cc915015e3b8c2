import { clockText, twoDigits } from '../core/texts/dateText';
import { toDisplayTime } from '../core/texts/displayTime';
import { timeText } from '../ui/dates/timeText';

export const cleanFileName = (name: string) => name.trim().replace(/[\\/:*?"<>|]/g, '_');

export const fileEnding = (name: string): string | undefined => /\.[a-z0-9]+$/i.exec(name)?.[0];

/** Such as "House 2024-03-05 14-07.bin". */
export function datedFileName(name: string, date: Date, ending: string): string {
  const { year, month, day, hour, minute } = toDisplayTime(date);
  const dayText = [year, month, day].map(twoDigits).join('-');
  return `${cleanFileName(name)} ${dayText} ${twoDigits(hour)}-${twoDigits(minute)}${ending}`;
}

/** Such as "5 March, 14:07"; the year is added unless it is the current one. */
export function shortDate(date: Date): string {
  const time = toDisplayTime(date);
  const isThisYear = time.year === toDisplayTime(new Date()).year;
  return `${timeText('day', time)}${isThisYear ? '' : ` ${time.year}`}, ${clockText(time)}`;
}
