import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { typeCode } from '../model/typeCode';
import type { ListRequest } from '../realtime/documents';

const listOf = (value: Json) => (Array.isArray(value) ? value : String(value).split(',').filter(Boolean));
const integersOf = (value: Json) => readJsonPath([], listOf(value), 'integers') ?? [];
const someIntegersOf = (value: Json) => (integersOf(value).length ? integersOf(value) : undefined);
const isOn = (value: Json | undefined) => ['1', 'true'].includes(String(value));

/** The v4 filters, with their names in the queries of lists. The first name that a query contains counts. */
const filters: Record<string, { names: string[]; read(value: Json): Json | undefined }> = {
  ids: { names: ['ids'], read: someIntegersOf },
  types: { names: ['types'], read: someIntegersOf },
  categories: { names: ['categories'], read: someIntegersOf },
  system_ids: { names: ['system_ids'], read: someIntegersOf },
  parent_ids: { names: ['parent_ids'], read: someIntegersOf },
  ports: { names: ['ports', 'connection_ports', 'connections'], read: integersOf },
  statuses: { names: ['statuses', 'state_statuses'], read: (value) => listOf(value).map(String) },
  search: { names: ['text', 'search'], read: (value) => String(value) || undefined },
  hidden: { names: ['hidden'], read: isOn },
  favorite: { names: ['favorite'], read: isOn },
  attention: { names: ['attention'], read: isOn },
  own: { names: ['own', 'is_owner'], read: isOn },
  used_in_program: { names: ['used_in_program'], read: isOn },
  candidates_for_id: { names: ['candidates_for_id', 'preset_object_id'], read: Number },
  candidates_for_field: { names: ['candidates_for_field', 'preset_object_field'], read: String },
};
const supportedNames = new Set([
  'order_by',
  'order',
  'only_unblocked',
  ...Object.values(filters).flatMap(({ names }) => names),
]);

/** Converts the query of a list to a v4 request. */
export function toListRequest(domain: string, query: JsonMap): ListRequest {
  const unsupportedNames = Object.keys(query).filter((name) => !supportedNames.has(name));
  if (unsupportedNames.length) throw new RangeError(`Unsupported v4 list filters: ${unsupportedNames.join(', ')}`);
  const filter: JsonMap = {};
  for (const [name, { names, read }] of Object.entries(filters)) {
    const usedName = names.find((other) => query[other] != null);
    const value = usedName && read(query[usedName]!);
    if (value !== undefined) filter[name] = value;
  }
  if (isOn(query.only_unblocked)) filter.used_in_program ??= false;
  const { order_by, order = 'asc' } = query;
  return order_by == null ? { domain, filter } : { domain, filter, sorting: { order_by, order } };
}

/** Whether a type is among these codes; a code without a model stands for its whole family. */
export function isOfTypes(type: number, codes: readonly number[]): boolean {
  return codes.some((code) => code === type || code === typeCode(type).family);
}

/** The families of the types that a query names; empty if it names none. */
export const familiesIn = ({ types }: JsonMap): ReadonlySet<number> =>
  new Set(types == null ? [] : integersOf(types).map((code) => typeCode(code).family));

/** Whether a list wants this object. The cloud offers objects even for their own fields. */
export function isWanted(object: Json, filter: JsonMap): boolean {
  const types = readJsonPath(['types'], filter, 'integers') ?? [];
  const type = readJsonPath(['type'], object, 'integer') ?? -1;
  const id = readJsonPath(['id'], object, 'integer');
  if (id === undefined || (filter.candidates_for_field !== undefined && id === filter.candidates_for_id)) return false;
  return !types.length || isOfTypes(type, types);
}

/** The pagination in a "create" event. */
export const pagination = (hasMore: boolean): JsonMap => ({ pages: { current: 1, quantity: hasMore ? 2 : 1 } });

/** Whether more rows follow; undefined if the event doesn't tell. */
export function hasMorePages(body: JsonMap): boolean | undefined {
  const pages = readJsonPath(['pagination', 'pages'], body, 'map');
  const current = readJsonPath(['current'], pages, 'integer');
  const count = readJsonPath(['quantity'], pages, 'integer') ?? readJsonPath(['count'], pages, 'integer');
  return current === undefined || count === undefined ? undefined : current < count;
}
