import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder, putMember } from '../json/order';
import { applyPatch } from '../json/patches';
import { readJsonPath } from '../json/read';
import { logLine } from '../log/logLine';
import { CloudObject } from '../objects/cloudObject';

/** The objects of a list in the cloud's order. An object stays the same while its content changes. */
export class ListedObjects {
  private readonly byId = new Map<number, CloudObject>();

  get all(): CloudObject[] {
    return [...this.byId.values()];
  }

  /** Applies an event of the cloud. True when objects came or went. */
  apply(type: string, body: JsonMap): boolean {
    if (type === 'update') return this.update(body.updates);
    if (type !== 'create' && type !== 'add') return false;
    const known = new Map(this.byId);
    if (type === 'create') this.byId.clear();
    for (const [, json] of isJsonMap(body.objects) ? entriesInOrder(body.objects) : []) this.put(json, known);
    this.relate();
    return true;
  }

  /** Takes objects out, with all that lies below them. */
  drop(ids: readonly number[]): void {
    const dropped = new Set(ids);
    const isBelow = ({ systemId, parentId }: CloudObject) => dropped.has(systemId ?? -1) || dropped.has(parentId ?? -1);
    let count: number;
    do {
      count = dropped.size;
      for (const object of this.byId.values()) if (isBelow(object)) dropped.add(object.id);
    } while (dropped.size > count);
    for (const id of dropped) this.byId.delete(id);
    this.relate();
  }

  /** An object finds its system among those that came with it. */
  private relate() {
    const { all } = this;
    for (const object of all) object.relatedObjects = all;
  }

  private put(json: Json | undefined, known: ReadonlyMap<number, CloudObject>) {
    const id = readJsonPath(['id'], json, 'integer');
    if (id === undefined || !isJsonMap(json)) return;
    const object = this.byId.get(id) ?? known.get(id);
    if (object) takeCopy(object, json);
    this.byId.set(id, object ?? new CloudObject(json));
  }

  private update(updates: Json | undefined): boolean {
    let isOther = false;
    const changes = new Map<CloudObject, JsonMap[]>();
    for (const entry of Array.isArray(updates) ? updates : []) {
      if (!isJsonMap(entry)) continue;
      const id = readJsonPath(['instance', 'id'], entry, 'integer');
      const object = this.byId.get(id ?? -1);
      if (object && !changes.get(object)?.push(entry)) changes.set(object, [entry]);
      if (id === undefined && entry.jsonpath === '') isOther = this.changeMembers(entry) || isOther;
    }
    for (const [object, entries] of changes) patch(object, entries);
    if (isOther) this.relate();
    return isOther;
  }

  /** An entry without an object of its own names one that enters or leaves the list. */
  private changeMembers({ operation, key, value }: JsonMap): boolean {
    if (operation === 'delete') return this.byId.delete(Number(key));
    if (operation !== 'add' || !isJsonMap(value)) return false;
    this.put(value, this.byId);
    return true;
  }
}

/** What a full copy brings replaces what was there. */
function takeCopy(object: CloudObject, json: JsonMap) {
  for (const [key, value] of Object.entries(json)) putMember(object.ownJson, key, value);
  object.changed();
}

function patch(object: CloudObject, operations: JsonMap[]) {
  for (const operation of operations)
    if (!applyPatch(object.ownJson, operation))
      logLine(`--sse-- операция не применилась: ${operation.operation} ${operation.jsonpath} ${operation.key}`);
  object.changed();
}
