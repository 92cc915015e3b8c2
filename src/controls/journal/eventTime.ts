import type { Period } from '../../core/lists/telemetry';
import { clockText, twoDigits } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { timeText } from '../../ui/dates/timeText';

/** Such as "05.03.2024  09:07:30". */
export function eventTime(time: Date): string {
  const shown = toDisplayTime(time);
  return `${timeText('moment', shown)}:${twoDigits(shown.second)}`;
}

/** Such as "05.03.24 09:07 – 06.03.24 09:07". */
export const periodText = ({ from, to }: Period) => `${minuteText(from)} – ${minuteText(to)}`;

function minuteText(time: Date): string {
  const { year, month, day, hour, minute } = toDisplayTime(time);
  return `${[day, month, year % 100].map(twoDigits).join('.')} ${clockText({ hour, minute })}`;
}
