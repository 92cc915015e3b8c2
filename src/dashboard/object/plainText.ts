import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';

const named: Readonly<Record<string, string>> = { quot: '"', apos: "'", lt: '<', gt: '>', amp: '&' };

/** Controllers write some characters of a text as HTML does: "&quot;" or "&#171;". */
export function decodeCharacters(text: string): string {
  return text.replace(/&(?:#(\d+)|#x([\da-f]+)|(quot|apos|lt|gt|amp));/gi, (whole, decimal, hex, name) => {
    if (name) return named[name.toLowerCase()]!;
    const code = decimal ? Number(decimal) : Number.parseInt(hex, 16);
    return code <= 0x10ffff ? String.fromCodePoint(code) : whole;
  });
}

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
