import { isJsonMap, type Json, type JsonMap, type ReadonlyJson } from './json';
import { entriesInOrder } from './order';

interface JsonTypes {
  integer: number;
  number: number;
  boolean: boolean;
  /** A switch that is sent as 1 or 0, whether as number, text or boolean. */
  flag: boolean;
  text: string;
  texts: string[];
  integers: number[];
  map: JsonMap;
  list: Json[];
}

/**
 * The value at a key path, converted to the wanted type where the cloud mixes types; undefined if there is none. For a
 * text, a null on the way counts as an empty text.
 */
export function readJsonPath<T extends keyof JsonTypes>(
  keys: readonly string[],
  root: ReadonlyJson | undefined,
  type: T,
): JsonTypes[T] | undefined;
export function readJsonPath(keys: readonly string[], root: ReadonlyJson | undefined, type: keyof JsonTypes) {
  let value = root as Json | undefined;
  for (const key of keys) {
    if (value == null) return type === 'text' ? '' : undefined;
    if (!isJsonMap(value) || !Object.hasOwn(value, key)) return undefined;
    value = value[key];
  }
  if (value == null) return undefined;
  switch (type) {
    case 'integer':
      return toInteger(value, Math.trunc);
    case 'number':
      return typeof value === 'number' ? value : undefined;
    case 'boolean':
      return toBoolean(value);
    case 'flag':
      return toBoolean(toInteger(value, Math.trunc) ?? value);
    case 'text':
      return typeof value === 'string' ? value : undefined;
    case 'texts':
      return Array.isArray(value)
        ? value.map((item) => (typeof item === 'string' ? item : JSON.stringify(item)))
        : undefined;
    case 'integers':
      return Array.isArray(value)
        ? value.map((item) => toInteger(item, roundFromZero)).filter((item) => item !== undefined)
        : undefined;
    case 'map':
      return isJsonMap(value) ? value : undefined;
    case 'list':
      return Array.isArray(value) ? value : undefined;
  }
}

/** The maps of a list; other items are skipped. */
export const mapsAt = (keys: readonly string[], root: ReadonlyJson | undefined): JsonMap[] =>
  (readJsonPath(keys, root, 'list') ?? []).filter(isJsonMap);

/** The maps within a map, with their keys and in the cloud's order; other members are skipped. */
export const mapEntriesAt = (keys: readonly string[], root: ReadonlyJson | undefined): [string, JsonMap][] =>
  entriesInOrder(readJsonPath(keys, root, 'map') ?? {}).filter((entry): entry is [string, JsonMap] =>
    isJsonMap(entry[1]),
  );

/** The value at a dotted path, which can name only own members and list indexes. */
export function valueIn(json: Json | undefined, path: string): Json | undefined {
  let value = json;
  for (const key of path.split('.')) {
    if (typeof value !== 'object' || value === null || !Object.hasOwn(value, key)) return undefined;
    value = (value as JsonMap)[key];
  }
  return value;
}

function toInteger(value: Json, round: (value: number) => number): number | undefined {
  if (typeof value === 'number') return round(value);
  if (typeof value === 'boolean') return value ? 1 : 0;
  return typeof value === 'string' && /^\s*[+-]?\d+\s*$/.test(value) ? Number(value) : undefined;
}

const roundFromZero = (value: number) => Math.sign(value) * Math.round(Math.abs(value));

function toBoolean(value: Json): boolean | undefined {
  if (typeof value === 'boolean') return value;
  if (Number.isInteger(value)) return value === 1;
  return value === 'true' ? true : value === 'false' ? false : undefined;
}
