import type { WallTime } from './displayTime';

export const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "09:05" */
export const clockText = ({ hour, minute }: Pick<WallTime, 'hour' | 'minute'>) =>
  `${twoDigits(hour)}:${twoDigits(minute)}`;

/** Writes a local date and time in the stored form: "2026-03-01 09:05:00.000". */
export function writeDateText(date: Date): string {
  const day = [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-');
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
  return `${day} ${time}.${String(date.getMilliseconds()).padStart(3, '0')}`;
}

const dateForm = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d)?)(\.\d{1,3})?\d*(Z|[+-]\d\d:\d\d)?)?$/;

/** Reads texts of `writeDateText`, and ISO texts. A text without a zone means local time. */
export function readDateText(text: string): Date | undefined {
  const [, day, time = '00:00', fraction = '', zone = ''] = dateForm.exec(text.trim()) ?? [];
  const date = new Date(`${day}T${time}${fraction}${zone}`);
  return Number.isNaN(date.getTime()) ? undefined : date;
}
