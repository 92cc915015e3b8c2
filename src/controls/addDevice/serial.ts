import { type InputFilter, serialNumber } from '../../ui/fields/inputFilters';

const inText = /(?<![\dA-Z])(?:\d{15}|[\dA-Z]{4}(-?)[\dA-Z]{4}\1[\dA-Z]{4})(?![\dA-Z])/g;

/** The number in what a label's code says, which may be an address; '' when there is none. */
export function numberIn(code: string): string {
  const text = code.toUpperCase();
  // The password of a network can look like one.
  if (text.trimStart().startsWith('WIFI:')) return '';
  const whole = text.replace(/[\s-]/g, '');
  return text.match(inText)?.at(-1)?.replaceAll('-', '') ?? (/^([\dA-Z]{12}|\d{15})$/.test(whole) ? whole : '');
}

/** The same as it is written in the new cabinet; '' for a number that controllers, or devices, can't have. */
export function serialIn(code: string, isSystem: boolean): string {
  const number = numberIn(code);
  const serial = filtered(number, serialNumber(isSystem));
  return serial.replaceAll('-', '').length === number.length ? serial : '';
}

/** What a field with this filter makes of a text. */
export const filtered = (text: string, filter: InputFilter) =>
  filter({ text: '', start: 0, end: 0 }, { text, start: text.length, end: text.length }).text;

/** Older controllers are known by their IMEI. */
export const isSerial = (text: string, isSystem: boolean) =>
  text.length === 'XXXX-XXXX-XXXX'.length || (isSystem && /^\d{15}$/.test(text));
