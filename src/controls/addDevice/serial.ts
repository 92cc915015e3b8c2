import { serialNumber } from '../../ui/fields/inputFilters';

const inText = /(?<![\dA-Z])(?:\d{15}|[\dA-Z]{4}(-?)[\dA-Z]{4}\1[\dA-Z]{4})(?![\dA-Z])/g;

/** The serial number in what a label's code says, which may be an address. */
export function serialIn(code: string, isSystem: boolean): string {
  const text = code.toUpperCase();
  const found = text.match(inText)?.at(-1) ?? text;
  const nothing = { text: '', start: 0, end: 0 };
  return serialNumber(isSystem)(nothing, { text: found, start: found.length, end: found.length }).text;
}

/** Older controllers are known by their IMEI. */
export const isSerial = (text: string, isSystem: boolean) =>
  text.length === 'XXXX-XXXX-XXXX'.length || (isSystem && /^\d{15}$/.test(text));
