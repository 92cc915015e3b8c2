import { isJsonMap, type Json, type JsonMap } from '../json/json';

/** Thrown for a catalog document that the app can't use. */
export class CatalogFormatError extends Error {
  override name = 'CatalogFormatError';
}

/** Thrown for a control that lacks a required member. */
export class CatalogSchemaError extends Error {
  override name = 'CatalogSchemaError';
}

const wrong = (name: string, wanted: string) => new CatalogFormatError(`Catalog member "${name}" is not ${wanted}`);

/** Reads a member of a catalog document. Undefined if it is absent or null. Throws if it has another type. */
export function mapIn(map: JsonMap, name: string): JsonMap | undefined {
  const value = map[name];
  if (value == null) return undefined;
  if (!isJsonMap(value)) throw wrong(name, 'a map');
  return value;
}

function listIn(map: JsonMap, name: string): Json[] {
  const value = map[name];
  if (value == null) return [];
  if (!Array.isArray(value)) throw wrong(name, 'a list');
  return value;
}

export const mapsIn = (map: JsonMap, name: string): JsonMap[] => listIn(map, name).map((item) => mapOf(item, name));

function mapOf(item: Json, name: string): JsonMap {
  if (!isJsonMap(item)) throw wrong(name, 'a list of maps');
  return item;
}

export function textsIn(map: JsonMap, name: string): string[] {
  return listIn(map, name).map((item) => {
    if (typeof item !== 'string') throw wrong(name, 'a list of texts');
    return item;
  });
}

export function integersIn(map: JsonMap, name: string): number[] {
  return listIn(map, name).map((item) => {
    if (typeof item !== 'number') throw wrong(name, 'a list of numbers');
    return Math.trunc(item);
  });
}

export function textIn(map: JsonMap, name: string): string | undefined {
  const value = map[name];
  if (value == null) return undefined;
  if (typeof value !== 'string') throw wrong(name, 'a text');
  return value;
}

export function numberIn(map: JsonMap, name: string): number | undefined {
  const value = map[name];
  if (value == null) return undefined;
  if (typeof value !== 'number') throw wrong(name, 'a number');
  return value;
}

export function integerIn(map: JsonMap, name: string): number | undefined {
  const value = numberIn(map, name);
  return value === undefined ? undefined : Math.trunc(value);
}

/** The raw entries of all settings in a type's config. */
export const settingsIn = (config: JsonMap): JsonMap[] =>
  mapsIn(config, 'settings').flatMap(({ groups }) => (Array.isArray(groups) ? groups.flat().filter(isJsonMap) : []));

/** Reads a required member. Throws if it is missing. */
export function needed<T>(read: (map: JsonMap, name: string) => T | undefined, map: JsonMap, name: string): T {
  const value = read(map, name);
  if (value === undefined) throw wrong(name, 'there');
  return value;
}

/** Checks a required list of maps. */
export function neededMaps(value: Json | undefined, where: string): JsonMap[] {
  if (!Array.isArray(value)) throw new CatalogFormatError(`Expected list: ${where}`);
  return value.map((item) => mapOf(item, where));
}

/** Converts any value to text. A missing one becomes "null". */
export function textForm(value: Json | undefined): string {
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? null);
}

/** Reads a member of any type as text, if there is one. */
export function textFormIn(map: JsonMap, name: string): string | undefined {
  const value = map[name];
  return value == null ? undefined : textForm(value);
}
