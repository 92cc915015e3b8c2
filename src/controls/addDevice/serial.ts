import { type InputFilter, serialNumber } from '../../ui/fields/inputFilters';

const serialPattern = /(?<![\dA-Z])(?:\d{15}|[\dA-Z]{4}(-?)[\dA-Z]{4}\1[\dA-Z]{4})(?![\dA-Z])/g;

/** The serial number in a label's code, which may be a URL; '' if there is none. */
export function findSerialNumber(code: string): string {
  const text = code.toUpperCase();
  // The password in a Wi-Fi code can look like a serial number.
  if (text.trimStart().startsWith('WIFI:')) return '';
  const compactText = text.replace(/[\s-]/g, '');
  return (
    text.match(serialPattern)?.at(-1)?.replaceAll('-', '') ??
    (/^([\dA-Z]{12}|\d{15})$/.test(compactText) ? compactText : '')
  );
}

/** The serial number in a label's code, as the new cabinet writes it; '' if a controller (or device) can't have it. */
export function serialIn(code: string, isSystem: boolean): string {
  const number = findSerialNumber(code);
  const serial = applyFilter(number, serialNumber(isSystem));
  return serial.replaceAll('-', '').length === number.length ? serial : '';
}

/** The text that a field with this filter accepts. */
export const applyFilter = (text: string, filter: InputFilter) =>
  filter({ text: '', start: 0, end: 0 }, { text, start: text.length, end: text.length }).text;

/** Whether a serial number is complete. Older controllers use their IMEI. */
export const isSerial = (text: string, isSystem: boolean) =>
  text.length === 'XXXX-XXXX-XXXX'.length || (isSystem && /^\d{15}$/.test(text));
