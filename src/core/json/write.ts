import { isJsonMap, type Json, type JsonMap } from './json';
import { copyOrder, putMember } from './order';

/** Writes a value at a key path, and creates the missing maps. The value itself is stored, not a copy. */
export function setJsonAtPath(map: JsonMap, keys: readonly string[], value: Json): void {
  const lastKey = keys.at(-1);
  if (lastKey === undefined || keys.includes('__proto__')) return;
  let parent = map;
  for (const key of keys.slice(0, -1)) {
    let child = Object.hasOwn(parent, key) ? parent[key] : undefined;
    if (!isJsonMap(child)) putMember(parent, key, (child = {}));
    parent = child;
  }
  putMember(parent, lastKey, value);
}

/** A deep copy; members keep the cloud's order. */
export function deepCopyJson<T extends Json>(value: T): T;
export function deepCopyJson(value: Json): Json {
  if (Array.isArray(value)) return value.map((item) => deepCopyJson(item));
  if (!isJsonMap(value)) return value;
  const copy: JsonMap = {};
  for (const key of Object.keys(value)) if (key !== '__proto__') copy[key] = deepCopyJson(value[key]!);
  copyOrder(value, copy);
  return copy;
}
