import { expect, test } from 'vitest';
import {
  byteLimit,
  emailText,
  type InputFilter,
  labelCode,
  limitText,
  numberText,
  phoneNumber,
  serialNumber,
} from './inputFilters';

/** Types or pastes into a field. One "|" marks the caret, two enclose the selection. */
function typeInto(filter: InputFilter, field: string, typed: string): string {
  const [head = '', selected = '', tail] = field.split('|');
  const before = { text: field.replaceAll('|', ''), start: head.length, end: head.length };
  if (tail !== undefined) before.end += selected.length;
  const rest = before.text.slice(before.end);
  const caret = head.length + typed.length;
  const { text, start } = filter(before, { text: head + typed + rest, start: caret, end: caret });
  return `${text.slice(0, start)}|${text.slice(start)}`;
}

test.each<[string, InputFilter, string, string, string]>([
  ['phone', phoneNumber, '|', '+7900', '+7900|'],
  ['phone', phoneNumber, '7|', '+', '7|'],
  ['phone', phoneNumber, '|', '+7 (900) 123-45-67', '+79001234567|'],
  ['phone', phoneNumber, '+|', '+7 900 123-45-67', '+79001234567|'],
  ['phone', phoneNumber, '+7|', '(', '+7|'],
  ['e-mail', emailText, '|', 'ann@home.test ', 'ann@home.test|'],
  ['number', numberText(1, true), '-21|', ',', '-21,|'],
  ['number', numberText(1, true), '21,5|', '7', '21,5|'],
  ['number', numberText(0, false), '|', '-', '|'],
  ['number', numberText(0, false), '45|', ',', '45,|'],
  ['number', numberText(1, false), '|20|,0', '1\u{a0}234', '1234|,0'],
  ['32 bytes', byteLimit(32), 'щ'.repeat(16) + '|', 'a', 'щ'.repeat(16) + '|'],
  ['limits', limitText({ allowed: '0-9+' }), '+7|', ' (900) 1', '+79001|'],
  ['limits', limitText({ bytes: 16 }), 'Дом| 12', 'а щит', 'Дома щи| 12'],
  ['limits', limitText({ characters: 4 }), 'ab|', 'c😀d', 'abc|'],
  ['limits', limitText({ characters: 4 }), 'a|bc|d', 'xyz', 'axy|d'],
  ['label', labelCode, '|', 'io-12 ab', '|1012AB'],
  ['label', labelCode, '1|', 'О', '10|'],
  ['serial', serialNumber(false), '|', 'qc4i o23456789', 'QC41-0234-5678|'],
  ['serial', serialNumber(true), '|', '86123456789012345', '861234567890123|'],
])('%s: filters typed and pasted text', (_name, filter, field, typed, result) => {
  expect(typeInto(filter, field, typed)).toBe(result);
});
