import type { Json, JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { allowOnly } from './answers';
import { catalog } from './catalog';
import { families, familyOf, states } from './codes';
import type { Home } from './home';

export type Kind = 'devices' | 'programs';
export const kinds: readonly Kind[] = ['devices', 'programs'];
export type Domain = Kind | 'all';

export const kindOf = (object: JsonMap): Kind => (((Number(object.type) >> 24) & 3) === 2 ? 'programs' : 'devices');
export const isSystem = (object: JsonMap) => familyOf(object) === families.system;
export const statusOf = (object: JsonMap | undefined) => readJsonPath(['state', 'status'], object, 'integer');

const problemStates = new Set<number>([
  states.noConnection,
  ...(catalog.stateGroups.find(({ id }) => id === 'problem')?.codes ?? []),
]);
const isBatteryLow = (object: JsonMap) =>
  Object.values(readJsonPath(['power', 'batteries'], object, 'map') ?? {}).some(
    (battery) => (readJsonPath(['level'], battery, 'number') ?? 4) <= 1,
  );
const needsAttention = (object: JsonMap) => problemStates.has(statusOf(object) ?? -1) || isBatteryLow(object);

/** The categories by which devices are filtered, each with its families. */
const categories: Record<number, number[]> = {
  1: [families.system],
  2: [
    families.temperature,
    families.humidity,
    families.voltage,
    families.current,
    families.analog,
    families.carbonMonoxide,
  ],
  3: [
    families.leak,
    families.level,
    families.door,
    families.smoke,
    families.gas,
    families.motion,
    families.mains,
    families.contact,
    families.pressure,
  ],
  4: [families.relayBlock, families.relay, families.socketBlock, families.socket, families.valve, families.output],
  5: [families.boiler],
  6: [families.touchKey],
  7: [families.keyFob],
  8: [families.meter],
  9: [families.mixerBlock, families.mixer],
  10: [families.loraAdapter],
  11: [families.radioThermostat, families.wallThermostat],
  12: [families.measuringBlock],
  13: [families.buderusModule, families.buderus],
  14: [families.battery],
};
const categoryOf = (object: JsonMap) =>
  Object.keys(categories)
    .map(Number)
    .find((category) => categories[category]!.includes(familyOf(object)));

const portOf = (object: JsonMap) => readJsonPath(['connection', 'port'], object, 'integer');
/** The texts of a list, or of a text with commas. */
function listOf(value: Json | undefined): string[] {
  if (Array.isArray(value)) return value.map(String);
  return value == null || value === '' ? [] : String(value).split(',');
}
const isTrue = (value: Json | undefined) => [true, 1, '1', 'true'].includes(value as never);

const commonFilters = ['ids', 'types', 'categories', 'system_ids', 'hidden', 'favorite', 'attention'];
const v4Filters = ['parent_ids', 'ports', 'statuses', 'search', 'own', 'used_in_program'];
const v3Filters = ['state_statuses', 'connection_ports', 'text', 'is_owner', 'only_unblocked', 'friend_id', 'owner_id'];
const pageParams = ['order_by', 'order', 'page', 'per_page'];

/** Refuses filters that v4 doesn't know. */
export const checkV4Filter = (filter: JsonMap = {}, ...moreNames: string[]) =>
  allowOnly(filter, ...commonFilters, ...v4Filters, 'candidates_for_id', 'candidates_for_field', ...moreNames);
/** Refuses parameters that v3 streams of objects don't know. */
export const checkV3Query = (query: JsonMap) =>
  allowOnly(query, ...commonFilters, ...v3Filters, 'preset_object_id', 'preset_object_field', ...pageParams);

/** Converts the query of a v3 stream to the filter of a v4 request. */
export function v4FilterOf(query: JsonMap): JsonMap {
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

const listMembers = ['hidden', 'order', 'parent_id', 'system_id', 'type'];
const membersByFilter: Record<string, string | string[]> = {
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
  new Set([
    ...listMembers,
    ...Object.keys(filter).flatMap((name) => membersByFilter[name] ?? []),
    String(order_by ?? 'order'),
  ]);

/** The members that decide the counts of `filtersOf` and of objects that need attention. */
export const countedMembers: ReadonlySet<string> = new Set([...listMembers, 'state', 'power', 'connection']);

type Test = (object: JsonMap, home: Home) => boolean;

/** Accepts objects with one of the values in the filter. An empty filter accepts all objects. */
const anyOf =
  (valueOf: (object: JsonMap) => unknown) =>
  (values: Json): Test => {
    const accepted = new Set(listOf(values));
    return (object) => !accepted.size || accepted.has(String(valueOf(object)));
  };
const flag =
  (isSet: Test) =>
  (expected: Json): Test =>
  (object, home) =>
    isSet(object, home) === expected;

/** Each member of a filter, with the test that it makes of its value. */
const testsByFilter: Readonly<Record<string, (value: Json) => Test>> = {
  ids: anyOf((object) => object.id),
  categories: anyOf(categoryOf),
  system_ids: anyOf((object) => object.system_id),
  parent_ids: anyOf((object) => object.parent_id),
  ports: anyOf(portOf),
  statuses: anyOf(statusOf),
  favorite: flag((object) => object.favorite === true),
  hidden: flag((object) => object.hidden === true),
  attention: flag(needsAttention),
  used_in_program: flag((object) => object.used_in_program === true),
  own: flag((object, home) => home.ownerOf(object) === undefined),
  owner_id: (owner) => (object, home) => home.ownerOf(object) === owner,
  friend_id: (friend) => (object, home) => home.isSharedWith(object, Number(friend)),
  types: (value) => {
    const types = new Set(listOf(value).map(Number));
    // A code without a model stands for its whole family
    return ({ type }) => !types.size || types.has(Number(type)) || types.has(Number(type) & ~0xfff);
  },
  search: (value) => {
    const text = String(value ?? '').toLowerCase();
    return ({ name }) => String(name).toLowerCase().includes(text);
  },
};

/** The objects that match the filter of a list, in its order. */
export function select(home: Home, domain: Domain, filter: JsonMap, sorting: JsonMap = {}): JsonMap[] {
  const tests = Object.entries(filter).flatMap(([name, value]) => testsByFilter[name]?.(value) ?? []);
  // Ordinary lists have no hidden objects, except systems and those requested by id
  if (filter.hidden === undefined && !filter.ids) tests.push((object) => object.hidden !== true || isSystem(object));
  // On v4 an object can be a candidate for its own field
  const { candidates_for_id: candidatesFor, candidates_for_field: field } = filter;
  if (candidatesFor !== undefined && field === undefined) tests.push((object) => object.id !== candidatesFor);

  const matches = [...home.objects.values()].filter(
    (object) => (domain === 'all' || kindOf(object) === domain) && tests.every((test) => test(object, home)),
  );
  return sort(matches, sorting);
}

/** Sorts by name or by connection, by default in the user's order. */
function sort(objects: JsonMap[], { order_by, order }: JsonMap): JsonMap[] {
  const keyOf = (object: JsonMap) => {
    if (order_by === 'name') return [String(object.name).toLowerCase()];
    const connectionKeys = order_by === 'connection' ? ['port', 'address', 'channel'] : [];
    return [
      ...connectionKeys.map((place) => readJsonPath(['connection', place], object, 'integer') ?? 0),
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

const systemsIn = (home: Home) => select(home, 'devices', { types: [families.system << 12] });

/** The number of objects for each value that a list can be filtered by. */
export function filtersOf(home: Home, kind: Kind) {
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
    systems: systemsIn(home).map((system) => Number(system.id)),
    ...(kind === 'devices' ? { categories: count(categoryOf) } : {}),
    types: count((object) => Number(object.type)),
    statuses: count(statusOf),
    connections: count(portOf),
  };
}

/**
 * The matching objects as a tree: the top ones, and the children of each object by its id. All parents of a match are
 * included, too. What is below a hidden parent doesn't appear, unless the filter asks for hidden objects. At the top are
 * the systems, and what is shared with the user without its parent.
 */
export function treeOf(
  home: Home,
  domain: Domain,
  filter: JsonMap,
): { top: JsonMap[]; childrenOf: Map<Json, JsonMap[]> } {
  const childrenOf = new Map<Json, JsonMap[]>();
  const shown = new Set(select(home, domain, filter));
  for (const { parent_id } of shown) {
    const parent = home.objects.get(Number(parent_id));
    if (parent && !isSystem(parent) && (filter.hidden || !parent.hidden)) shown.add(parent);
  }
  for (const object of sort([...shown], {})) {
    const parent = object.parent_id ?? null;
    if (!isSystem(object)) childrenOf.set(parent, [...(childrenOf.get(parent) ?? []), object]);
  }
  const systemIds = new Set([...shown].map((object) => object.system_id));
  const systems = systemsIn(home).filter((system) => systemIds.has(system.id));
  const isWithoutParent = (object: JsonMap) => !isSystem(object) && !home.objects.has(Number(object.parent_id));
  return { top: [...systems, ...sort([...shown].filter(isWithoutParent), {})], childrenOf };
}
