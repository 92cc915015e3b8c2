import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { applyPatch, parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import type { CloudObject } from '../objects/cloudObject';
import { ListedObjects } from './listedObjects';

const integerOf = (value: Json | undefined) => readJsonPath([], value, 'integer');
export const integerIn = (record: JsonMap, key: string) => readJsonPath([key], record, 'integer');

/**
 * What the cloud tells of a board, a table or a plan: records in sections, and the objects that they show. The records'
 * maps are changed in place.
 */
export class PictureContent {
  private readonly sections: ReadonlyMap<string, Map<number, JsonMap>>;
  private readonly listed = new ListedObjects();

  constructor(names: readonly string[]) {
    this.sections = new Map(names.map((name) => [name, new Map()]));
  }

  get objects(): readonly CloudObject[] {
    return this.listed.all;
  }

  records(section: string): Map<number, JsonMap> {
    return this.sections.get(section)!;
  }

  /** True when records have changed, or objects have come or gone. */
  apply(type: string, body: JsonMap): boolean {
    const updates = readJsonPath(['updates'], body, 'list') ?? [];
    const own = updates.filter((update) => this.sections.has(rootOf(update)));
    const ofObjects = updates.filter((update) => !own.includes(update));
    let hasChanged = this.listed.apply(type, { ...body, updates: ofObjects });
    // Some changes of a table bring new objects along.
    if (type === 'update' && isJsonMap(body.objects))
      hasChanged = this.listed.apply('add', { objects: body.objects }) || hasChanged;
    for (const [name, records] of this.sections) hasChanged = change(records, type, body[name]) || hasChanged;
    for (const update of type === 'update' ? own : []) hasChanged = this.patch(update as JsonMap) || hasChanged;
    return hasChanged;
  }

  /** The record is named by its id, by the beginning of the path, or by the key when it comes or goes as a whole. */
  private patch(update: JsonMap): boolean {
    const { operation, value, jsonpath, key } = update;
    const records = this.records(rootOf(update));
    const path = parsePatchPath(String(jsonpath ?? ''));
    const id = integerOf(readJsonPath(['instance'], update, 'map')?.id) ?? integerOf(path.shift() ?? key);
    if (id === undefined) return false;
    const record = records.get(id);
    if (path.length) return record !== undefined && applyPatch(record, { ...update, jsonpath: path.join('.') });
    if (operation === 'delete') return records.delete(id);
    return change(records, 'add', { [id]: isJsonMap(value) ? { id, ...value } : null });
  }
}

/** The section that a change belongs to, or "objects". */
export const rootOf = (update: Json) => readJsonPath(['instance', 'root'], update, 'text') ?? '';

function change(records: Map<number, JsonMap>, type: string, news: Json | undefined): boolean {
  if (type === 'remove')
    return (readJsonPath([], news, 'integers') ?? []).filter((id) => records.delete(id)).length > 0;
  const isWhole = type === 'create' || (type === 'update' && isJsonMap(news));
  if (isWhole) records.clear();
  if (!isWhole && type !== 'add') return false;
  const found = isJsonMap(news) ? entriesInOrder(news) : [];
  for (const [key, record] of found) {
    const id = integerOf(readJsonPath(['id'], record, 'integer') ?? key);
    if (id !== undefined && isJsonMap(record)) records.set(id, Object.assign(records.get(id) ?? {}, record));
  }
  return isWhole || found.length > 0;
}
