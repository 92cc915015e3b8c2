import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { decodeCharacters } from '../../core/texts/characters';
import { readableNumber } from '../../core/texts/readableNumber';

/** Formats any JSON value in one line. */
export function plainText(value: Json | undefined): string {
  if (value == null || value === '') return '—';
  if (Array.isArray(value)) return `[${value.length}]`;
  if (isJsonMap(value)) return `{${Object.keys(value).length}}`;
  if (typeof value === 'string') return decodeCharacters(value);
  // Whole numbers may be codes, so they aren't formatted.
  return Number.isInteger(value) ? String(value) : readableNumber(String(value));
}

export const plainMembers = (map: JsonMap, skipped: readonly string[] = []) =>
  Object.entries(map)
    .filter(([key]) => !skipped.includes(key))
    .map(([key, value]) => `${key}: ${plainText(value)}`)
    .join(separator);

export const separator = '  ·  ';
