import type { Json, JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { checkNames } from './answers';
import { catalog } from './catalog';
import type { Home } from './home';

export type Domain = 'devices' | 'programs' | 'all';

export const kindOf = (object: JsonMap): 'devices' | 'programs' =>
  ((Number(object.type) >> 24) & 3) === 2 ? 'programs' : 'devices';
export const isSystem = (object: JsonMap) => Number(object.type) >> 12 === 0x1001;
export const statusOf = (object: JsonMap | undefined) => readJsonPath(['state', 'status'], object, 'integer');

const noConnection = 0;
const troubled = new Set([noConnection, ...(catalog.stateGroups.find(({ id }) => id === 'problem')?.codes ?? [])]);
const isBatteryLow = (object: JsonMap) =>
  Object.values(readJsonPath(['power', 'batteries'], object, 'map') ?? {}).some(
    (battery) => (readJsonPath(['level'], battery, 'number') ?? 4) <= 1,
  );
const needsAttention = (object: JsonMap) => troubled.has(statusOf(object) ?? -1) || isBatteryLow(object);

/** The categories by which devices are filtered, each with its families. */
const categories: Record<number, number[]> = {
  1: [0x1001],
  2: [0x100c, 0x100d, 0x100e, 0x100f, 0x1010, 0x1023],
  3: [0x1003, 0x1004, 0x1005, 0x1006, 0x1007, 0x1008, 0x1009, 0x100a, 0x100b],
  4: [0x1013, 0x1014, 0x1015, 0x1016, 0x1017, 0x101c],
  5: [0x1024],
  6: [0x101e],
  7: [0x101f],
  8: [0x1018],
  9: [0x1019, 0x101a],
  10: [0x1011],
  11: [0x1012, 0x1026],
  12: [0x101b],
  13: [0x1028, 0x1029],
  14: [0x1002],
};
const categoryOf = (object: JsonMap) =>
  Object.keys(categories)
    .map(Number)
    .find((category) => categories[category]!.includes(Number(object.type) >> 12));

const portOf = (object: JsonMap) => readJsonPath(['connection', 'port'], object, 'integer');
const listOf = (value: Json | undefined) =>
  (Array.isArray(value) ? value : value == null || value === '' ? [] : String(value).split(',')).map(String);
const isTrue = (value: Json | undefined) => [true, 1, '1', 'true'].includes(value as never);

const inBoth = ['ids', 'types', 'categories', 'system_ids', 'hidden', 'favorite', 'attention'];
const inV4 = ['parent_ids', 'ports', 'statuses', 'search', 'own', 'used_in_program'];
const inV3 = ['state_statuses', 'connection_ports', 'text', 'is_owner', 'only_unblocked', 'friend_id', 'owner_id'];
const pages = ['order_by', 'order', 'page', 'per_page'];

/** Refuses filters that v4 doesn't know. */
export const checkFilter = (filter: JsonMap = {}, ...more: string[]) =>
  checkNames(filter, ...inBoth, ...inV4, 'candidates_for_id', 'candidates_for_field', ...more);
/** Refuses parameters that v3 streams of objects don't know. */
export const checkQuery = (query: JsonMap) =>
  checkNames(query, ...inBoth, ...inV3, 'preset_object_id', 'preset_object_field', ...pages);

/** Converts the query of a v3 stream to the filter of a v4 request. */
export function filterOf(query: JsonMap): JsonMap {
  const { state_statuses, connection_ports, text, is_owner, only_unblocked, friend_id, owner_id } = query;
  const filter: JsonMap = {};
  for (const name of ['ids', 'types', 'categories', 'system_ids'])
    if (query[name] !== undefined) filter[name] = listOf(query[name]);
  for (const name of ['hidden', 'favorite', 'attention'])
    if (query[name] !== undefined) filter[name] = isTrue(query[name]);
  if (state_statuses !== undefined) filter.statuses = listOf(state_statuses);
  if (connection_ports !== undefined) filter.ports = listOf(connection_ports);
  if (text !== undefined) filter.search = text;
  if (is_owner !== undefined) filter.own = isTrue(is_owner);
  if (isTrue(only_unblocked)) filter.used_in_program = false;
  if (query.preset_object_id !== undefined) filter.candidates_for_id = Number(query.preset_object_id);
  if (friend_id !== undefined) filter.friend_id = Number(friend_id);
  if (owner_id !== undefined) filter.owner_id = Number(owner_id);
  return filter;
}

const always = ['hidden', 'order', 'parent_id', 'system_id', 'type'];
const readBy: Record<string, string | string[]> = {
  attention: ['state', 'power'],
  favorite: 'favorite',
  friend_id: 'access',
  ports: 'connection',
  search: 'name',
  statuses: 'state',
  used_in_program: 'used_in_program',
};
/** The members of objects that decide what a list contains, and in which order. */
export const membersRead = (filter: JsonMap, { order_by }: JsonMap = {}): ReadonlySet<string> =>
  new Set([...always, ...Object.keys(filter).flatMap((name) => readBy[name] ?? []), String(order_by ?? 'order')]);

/** The members that decide the counts of `filtersOf` and of objects that need attention. */
export const countedMembers: ReadonlySet<string> = new Set([...always, 'state', 'power', 'connection']);

/** The objects that match the filter of a list, in its order. */
export function select(home: Home, domain: Domain, filter: JsonMap, sorting: JsonMap = {}): JsonMap[] {
  const tests: ((object: JsonMap) => boolean)[] = [];
  const among = (name: string, valueOf: (object: JsonMap) => unknown) => {
    if (filter[name] === undefined) return;
    const wanted = new Set(listOf(filter[name]));
    if (wanted.size) tests.push((object) => wanted.has(String(valueOf(object))));
  };
  const flag = (name: string, valueOf: (object: JsonMap) => boolean) => {
    const wanted = filter[name];
    if (wanted !== undefined) tests.push((object) => valueOf(object) === wanted);
  };
  among('ids', (object) => object.id);
  among('categories', categoryOf);
  among('system_ids', (object) => object.system_id);
  among('parent_ids', (object) => object.parent_id);
  among('ports', portOf);
  among('statuses', statusOf);
  flag('favorite', (object) => object.favorite === true);
  flag('attention', needsAttention);
  flag('used_in_program', (object) => object.used_in_program === true);
  flag('own', (object) => home.ownerOf(object) === undefined);

  const types = listOf(filter.types).map(Number);
  // A code without a model stands for its whole family
  const isOf = (type: number) =>
    types.some((code) => code === type || (code & 0xfff ? false : code === (type & ~0xfff)));
  if (types.length) tests.push((object) => isOf(Number(object.type)));
  const search = String(filter.search ?? '').toLowerCase();
  if (search) tests.push((object) => String(object.name).toLowerCase().includes(search));
  // On v4 an object can be a candidate for its own field
  const { candidates_for_id: asking, candidates_for_field: field } = filter;
  if (asking !== undefined && field === undefined) tests.push((object) => object.id !== asking);
  if (filter.owner_id !== undefined) tests.push((object) => home.ownerOf(object) === filter.owner_id);
  if (filter.friend_id !== undefined) tests.push((object) => home.isSharedWith(object, Number(filter.friend_id)));
  if (filter.hidden !== undefined) flag('hidden', (object) => object.hidden === true);
  // Ordinary lists have no hidden objects, except systems and those requested by id
  else if (!filter.ids) tests.push((object) => object.hidden !== true || isSystem(object));

  const found = [...home.objects.values()].filter(
    (object) => (domain === 'all' || kindOf(object) === domain) && tests.every((test) => test(object)),
  );
  return sort(found, sorting);
}

/** Sorts by name or by connection, by default in the user's order. */
function sort(objects: JsonMap[], { order_by, order }: JsonMap): JsonMap[] {
  const keyOf = (object: JsonMap) => {
    if (order_by === 'name') return [String(object.name).toLowerCase()];
    const places = order_by === 'connection' ? ['port', 'address', 'channel'] : [];
    return [
      ...places.map((place) => readJsonPath(['connection', place], object, 'integer') ?? 0),
      Number(object.order),
    ];
  };
  const sign = order === 'desc' ? -1 : 1;
  const compare = (a: (string | number)[], b: (string | number)[]) => {
    const place = a.findIndex((value, index) => value !== b[index]);
    return place < 0 ? 0 : sign * (a[place]! < b[place]! ? -1 : 1);
  };
  return objects
    .map((object) => ({ object, key: keyOf(object) }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ object }) => object);
}

/** The number of objects for each value that a list can be filtered by. */
export function filtersOf(home: Home, kind: 'devices' | 'programs') {
  const objects = select(home, kind, {});
  const count = (valueOf: (object: JsonMap) => number | undefined) => {
    const counts: Record<string, number> = {};
    for (const object of objects) {
      const value = valueOf(object);
      if (value !== undefined) counts[value] = (counts[value] ?? 0) + 1;
    }
    return counts;
  };
  return {
    systems: select(home, 'devices', { types: [0x1001000] }).map((system) => Number(system.id)),
    ...(kind === 'devices' ? { categories: count(categoryOf) } : {}),
    types: count((object) => Number(object.type)),
    statuses: count(statusOf),
    connections: count(portOf),
  };
}

/**
 * The matching objects as a tree: the systems, and the children of each object by its id. All parents of a match are
 * included, too. What is below a hidden parent doesn't appear, unless the filter asks for hidden objects.
 */
export function treeOf(home: Home, domain: Domain, filter: JsonMap): { top: JsonMap[]; below: Map<Json, JsonMap[]> } {
  const below = new Map<Json, JsonMap[]>();
  const found = new Set(select(home, domain, filter));
  for (const { parent_id } of found) {
    const parent = home.objects.get(Number(parent_id));
    if (parent && !isSystem(parent) && (filter.hidden || !parent.hidden)) found.add(parent);
  }
  for (const object of sort([...found], {})) {
    const parent = object.parent_id ?? null;
    if (!isSystem(object)) below.set(parent, [...(below.get(parent) ?? []), object]);
  }
  const holders = new Set([...found].map((object) => object.system_id));
  const systems = select(home, 'devices', { types: [0x1001000] });
  return { top: systems.filter((system) => holders.has(system.id)), below };
}
