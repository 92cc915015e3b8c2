import type { Json, JsonMap } from './json';

// The cloud sends sorted lists as maps from id to record, but JavaScript sorts number-like keys by size and puts them
// before all others. So the original order of such a map is kept here, unless it is the same.
const orders = new WeakMap<JsonMap, Set<string>>();

const numberLike = /^\d+$/;
const quoteOfNumberLikeKey = /(?<!\\)"(?=\d+"\s*:)/g;
/** Prefixed to number-like keys while a text is decoded, so that they keep their places. */
const mark = '\u0080';

/** `JSON.parse` that remembers the order of members with number-like keys. */
export function parseCloudJson(text: string): Json {
  const marked = text.replace(quoteOfNumberLikeKey, `"${mark}`);
  const json: Json = JSON.parse(marked);
  return marked !== text && typeof json === 'object' && json !== null ? withoutMarks(json) : json;
}

function withoutMarks<T extends Json[] | JsonMap>(json: T): T;
function withoutMarks(json: Json[] | JsonMap): Json {
  const members = json as JsonMap;
  const markedKeys = Object.keys(members);
  let isMarked = false;
  for (const key of markedKeys) {
    const child = members[key]!;
    if (typeof child === 'object' && child !== null) members[key] = withoutMarks(child);
    isMarked ||= key.startsWith(mark);
  }
  if (!isMarked) return json;

  const map: JsonMap = {};
  const keys = markedKeys.map((key) => (key.startsWith(mark) ? key.slice(1) : key));
  keys.forEach((key, i) => {
    if (key !== '__proto__') map[key] = members[markedKeys[i]!]!;
  });
  if (Object.keys(map).some((key, i) => key !== keys[i])) orders.set(map, new Set(keys));
  return map;
}

/** The members in the cloud's order; those added later come last. */
export function entriesInOrder(map: JsonMap): [string, Json][] {
  const order = orders.get(map);
  if (!order) return Object.entries(map);
  const keys = new Set([...order, ...Object.keys(map)]);
  return [...keys].filter((key) => Object.hasOwn(map, key)).map((key) => [key, map[key]!]);
}

/** Sets a member; a new one becomes the last. Returns false for a forbidden key. */
export function putMember(map: JsonMap, key: string, value: Json): boolean {
  if (key === '__proto__') return false;
  if (!Object.hasOwn(map, key)) {
    if (numberLike.test(key) && !orders.has(map)) orders.set(map, new Set(Object.keys(map)));
    orders.get(map)?.add(key);
  }
  map[key] = value;
  return true;
}

export function removeMember(map: JsonMap, key: string): void {
  delete map[key];
  orders.get(map)?.delete(key);
}

export function copyOrder(from: JsonMap, to: JsonMap): void {
  const order = orders.get(from);
  if (order) orders.set(to, new Set(order));
}
