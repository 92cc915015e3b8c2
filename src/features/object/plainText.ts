import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { decodeCharacters } from '../../core/texts/characters';

/** Any value of the cloud in one line. */
export function plainText(value: Json | undefined): string {
  if (value == null || value === '') return '—';
  if (Array.isArray(value)) return `[${value.length}]`;
  if (isJsonMap(value)) return `{${Object.keys(value).length}}`;
  return typeof value === 'string' ? decodeCharacters(value) : String(value);
}

export const plainMembers = (map: JsonMap, skipped: readonly string[] = []) =>
  Object.entries(map)
    .filter(([key]) => !skipped.includes(key))
    .map(([key, value]) => `${key}: ${plainText(value)}`)
    .join(separator);

export const separator = '  ·  ';
