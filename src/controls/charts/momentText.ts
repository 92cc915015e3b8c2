import { clockText, twoDigits } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';

/** Formats a moment as "14:05", or with its day as "30.12 14:05". */
export function momentText(moment: number, hasDay = true): string {
  const time = toDisplayTime(new Date(moment));
  return hasDay ? `${twoDigits(time.day)}.${twoDigits(time.month)} ${clockText(time)}` : clockText(time);
}
