import { pluralText } from './translate';

/** A duration in milliseconds as days and hours, hours, or minutes; at least one minute. */
export function durationText(duration: number): string {
  const minutes = Math.trunc(duration / 60_000);
  const hours = Math.trunc(minutes / 60);
  const days = Math.trunc(hours / 24);
  if (days >= 1) {
    const rest = hours % 24;
    return pluralText('durationDays', days) + (rest ? ` ${pluralText('durationHours', rest)}` : '');
  }
  return hours >= 1 ? pluralText('durationHours', hours) : pluralText('durationMinutes', Math.max(minutes, 1));
}
