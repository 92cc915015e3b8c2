import { isJsonMap, type Json, type JsonMap, type ReadonlyJson } from './json';
import { entriesInOrder } from './order';

interface JsonTypes {
  integer: number;
  number: number;
  boolean: boolean;
  /** A switch that comes as 1 or 0, whatever the cloud has made of the number. */
  flag: boolean;
  text: string;
  texts: string[];
  integers: number[];
  map: JsonMap;
  list: Json[];
}

/**
 * The value at the end of a key path, converted to the wanted type where the cloud is loose about types; undefined
 * when there is none. A null on the way reads as the empty text.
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

/** The maps of a list; what else it holds is skipped. */
export const mapsAt = (keys: readonly string[], root: ReadonlyJson | undefined): JsonMap[] =>
  (readJsonPath(keys, root, 'list') ?? []).filter(isJsonMap);

/** The maps within a map, by their keys and as the cloud ordered them; its other members are skipped. */
export const mapEntriesAt = (keys: readonly string[], root: ReadonlyJson | undefined): [string, JsonMap][] =>
  entriesInOrder(readJsonPath(keys, root, 'map') ?? {}).filter((entry): entry is [string, JsonMap] =>
    isJsonMap(entry[1]),
  );

/** What lies at a dotted path, through own members and list places alone. */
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
