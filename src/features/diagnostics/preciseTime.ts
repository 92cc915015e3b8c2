import { clockText, twoDigits } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';

/** "09:07:05.120" */
export function preciseTime(instant: Date): string {
  const time = toDisplayTime(instant);
  return `${clockText(time)}:${twoDigits(time.second)}.${String(instant.getMilliseconds()).padStart(3, '0')}`;
}

/** "05.03.2024 09:07:05.120" */
export function preciseMoment(instant: Date): string {
  const { day, month, year } = toDisplayTime(instant);
  return `${twoDigits(day)}.${twoDigits(month)}.${year} ${preciseTime(instant)}`;
}
