import { twoDigits } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { timeText } from '../../ui/dates/timeText';

/** "05.03.2024  09:07:30" */
export function eventTime(time: Date): string {
  const shown = toDisplayTime(time);
  return `${timeText('moment', shown)}:${twoDigits(shown.second)}`;
}
