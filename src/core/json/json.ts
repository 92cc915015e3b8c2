/** A value as the cloud sends it. Maps stay plain objects and are patched in place. */
export type Json = null | boolean | number | string | Json[] | JsonMap;
export interface JsonMap {
  [key: string]: Json;
}

export function isJsonMap(value: unknown): value is JsonMap {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The cloud's JSON as views see it. Writing into it doesn't compile. */
export type ReadonlyJson = null | boolean | number | string | readonly ReadonlyJson[] | ReadonlyJsonMap;
export interface ReadonlyJsonMap {
  readonly [key: string]: ReadonlyJson;
}
