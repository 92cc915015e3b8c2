import { pluralText, translate } from './translate';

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

/** A duration in milliseconds in short form: hours have minutes, and less than a minute has seconds. */
export function exactDurationText(duration: number): string {
  const minutes = Math.trunc(duration / 60_000);
  const hours = Math.trunc(minutes / 60);
  const days = Math.trunc(hours / 24);
  const join = (key: string, count: number, smaller: string, rest: number) =>
    translate(key, count) + (rest ? ` ${translate(smaller, rest)}` : '');
  if (days) return join('Chart duration days', days, 'Chart duration hours', hours % 24);
  if (hours) return join('Chart duration hours', hours, 'Chart duration minutes', minutes % 60);
  if (minutes) return translate('Chart duration minutes', minutes);
  return translate('Chart duration seconds', Math.max(Math.round(duration / 1000), 1));
}
