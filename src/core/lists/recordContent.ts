import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { applyPatch, parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import type { CloudObject } from '../objects/cloudObject';
import { ListedObjects } from './listedObjects';

const integerOf = (value: Json | undefined) => readJsonPath([], value, 'integer');
export const integerIn = (record: JsonMap, key: string) => readJsonPath([key], record, 'integer');

/**
 * The contents of a board, a table or a plan: records in sections, and the objects that they show. The records are
 * changed in place.
 */
export class RecordContent {
  private readonly sections: ReadonlyMap<string, Map<number, JsonMap>>;
  private readonly listedObjects = new ListedObjects();

  /** @param replacesSections whether an "update" can replace whole sections, as for a table */
  constructor(
    names: readonly string[],
    private readonly replacesSections = false,
  ) {
    this.sections = new Map(names.map((name) => [name, new Map()]));
  }

  get objects(): readonly CloudObject[] {
    return this.listedObjects.all;
  }

  records(section: string): Map<number, JsonMap> {
    return this.sections.get(section)!;
  }

  /** Tells an object that has just been opened of its running commands. */
  addRunningTo(object: CloudObject): void {
    this.listedObjects.addRunningTo(object);
  }

  /** Returns whether records have changed, or objects were added or removed. */
  apply(type: string, body: JsonMap): boolean {
    const updates = readJsonPath(['updates'], body, 'list') ?? [];
    const isOfRecord = (update: Json) => this.sections.has(sectionOf(update));
    const objectUpdates = updates.filter((update) => !isOfRecord(update));
    const changes = [this.listedObjects.apply(type, { ...body, updates: objectUpdates })];
    if (type === 'update') {
      if (this.replacesSections) changes.push(this.replaceSections(body));
      for (const update of updates.filter(isOfRecord)) changes.push(this.patch(update as JsonMap));
    } else {
      for (const [name, records] of this.sections) changes.push(changeRecords(records, type, body[name]));
    }
    return changes.includes(true);
  }

  /** Replaces the sections that an event contains, and adds its objects. */
  private replaceSections(body: JsonMap): boolean {
    const replacedSections = [...this.sections].filter(([name]) => body[name] !== undefined);
    for (const [name, records] of replacedSections) changeRecords(records, 'create', body[name]);
    const hasObjects = isJsonMap(body.objects) && this.listedObjects.apply('add', { objects: body.objects });
    return hasObjects || replacedSections.length > 0;
  }

  /** Applies a change to a record, which is named by its id, by the beginning of the path, or by the key. */
  private patch(update: JsonMap): boolean {
    const { operation, value, jsonpath, key } = update;
    const records = this.records(sectionOf(update));
    const recordId = readJsonPath(['instance', 'id'], update, 'integer');
    if (recordId !== undefined) return applyPatch(records.get(recordId) ?? null, update);
    const [pathStart, ...path] = parsePatchPath(String(jsonpath ?? ''));
    const id = integerOf(pathStart ?? key);
    if (id === undefined) return false;
    if (path.length) return applyPatch(records.get(id) ?? null, { ...update, jsonpath: path.join('.') });
    if (operation === 'delete') return records.delete(id);
    return changeRecords(records, 'add', { [id]: isJsonMap(value) ? { id, ...value } : null });
  }
}

/** The section that a change belongs to, or "objects". */
export const sectionOf = (update: Json) => readJsonPath(['instance', 'root'], update, 'text') ?? '';

function changeRecords(records: Map<number, JsonMap>, type: string, changes: Json | undefined): boolean {
  if (type === 'remove')
    return (readJsonPath([], changes, 'integers') ?? []).filter((id) => records.delete(id)).length > 0;
  const isWhole = type === 'create';
  if (isWhole) records.clear();
  if (!isWhole && type !== 'add') return false;
  const entries = isJsonMap(changes) ? entriesInOrder(changes) : [];
  for (const [key, record] of entries) {
    const id = integerOf(readJsonPath(['id'], record, 'integer') ?? key);
    if (id !== undefined && isJsonMap(record)) records.set(id, Object.assign(records.get(id) ?? {}, record));
  }
  return isWhole || entries.length > 0;
}
