import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import { typeCode } from '../model/typeCode';
import { CloudObject } from '../objects/cloudObject';
import { applyObjectEvent } from '../objects/objectEvents';

/**
 * The objects of a list in the cloud's order. An object stays the same while its content changes; an open one also
 * learns what runs on it.
 */
export class ListedObjects {
  private readonly byId = new Map<number, CloudObject>();
  /** What runs on any of them, by the cloud's names. */
  private running: JsonMap = {};

  get all(): CloudObject[] {
    return [...this.byId.values()];
  }

  /** Applies an event of the cloud. True when objects came or went. */
  apply(type: string, body: JsonMap): boolean {
    const hasMoved = this.takeObjects(type, body);
    if (hasMoved) this.relate();
    this.tellRunning(type, body.commands);
    return hasMoved;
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

  /** An object that was opened just now learns what runs on it. */
  tellOpened({ id, control }: CloudObject): void {
    const own = Object.entries(this.running).filter(([, command]) => ownerOf(command) === id);
    control?.observeCommands(Object.fromEntries(own));
  }

  private takeObjects(type: string, { objects, updates }: JsonMap): boolean {
    if (type === 'update' || type === 'settings') {
      this.merge(objects);
      return this.update(updates);
    }
    if (type === 'remove' || type === 'delete') {
      const gone = readJsonPath([], objects, 'integers') ?? [];
      return gone.filter((id) => this.byId.delete(id)).length > 0;
    }
    if (type !== 'create' && type !== 'add') return false;
    const known = new Map(this.byId);
    if (type === 'create') this.byId.clear();
    for (const [, json] of isJsonMap(objects) ? entriesInOrder(objects) : []) this.put(json, known);
    return true;
  }

  /** An object finds its system among those that came with it. */
  private relate() {
    const { all } = this;
    for (const object of all) {
      object.relatedObjects = all;
      object.changed();
    }
  }

  private put(json: Json | undefined, known: ReadonlyMap<number, CloudObject>) {
    const id = readJsonPath(['id'], json, 'integer');
    if (id === undefined || !isJsonMap(json)) return;
    const object = this.byId.get(id) ?? known.get(id);
    const type = readJsonPath(['type'], json, 'integer');
    // A programme can take the id of a device that is gone.
    const isSame = object && (type === undefined || typeCode(type).kind === typeCode(object.type).kind);
    if (isSame) object.takeCopy(json);
    this.byId.set(id, isSame ? object : new CloudObject(json));
  }

  /** Of objects that come with a change only those count that are there. */
  private merge(objects: Json | undefined) {
    for (const json of isJsonMap(objects) ? Object.values(objects) : [])
      if (isJsonMap(json)) this.byId.get(readJsonPath(['id'], json, 'integer') ?? -1)?.takeCopy(json);
  }

  private update(updates: Json | undefined): boolean {
    let hasMoved = false;
    const changes = new Map<CloudObject, JsonMap[]>();
    for (const update of Array.isArray(updates) ? updates : []) {
      if (!isJsonMap(update)) continue;
      const entry = withOwner(update);
      const id = readJsonPath(['instance', 'id'], entry, 'integer');
      const object = this.byId.get(id ?? -1);
      if (object && !changes.get(object)?.push(entry)) changes.set(object, [entry]);
      if (id === undefined && entry.jsonpath === '') hasMoved = this.changeMembers(entry) || hasMoved;
    }
    for (const [object, entries] of changes) object.patch(entries);
    return hasMoved;
  }

  /** An entry without an object of its own names one that enters or leaves the list. */
  private changeMembers({ operation, key, value }: JsonMap): boolean {
    if (operation === 'delete') return this.byId.delete(Number(key));
    if (operation !== 'add' || !isJsonMap(value)) return false;
    this.put(value, this.byId);
    return true;
  }

  private tellRunning(type: string, commands: Json | undefined) {
    if (!isJsonMap(commands)) return;
    const areAll = type === 'create' || type === 'running';
    if (areAll) this.running = {};
    for (const [id, command] of Object.entries(commands)) {
      if (type === 'delete') delete this.running[id];
      else this.running[id] ??= command;
    }
    for (const object of this.byId.values()) {
      if (!object.control) continue;
      const own = Object.entries(commands).filter(([id, command]) => {
        const owner = ownerOf(command);
        return owner === undefined ? type !== 'delete' || awaitsResult(object, id) : owner === object.id;
      });
      if (areAll) object.control.observeAll(Object.fromEntries(own));
      if (own.length)
        applyObjectEvent(object, type === 'delete' ? type : 'update', { commands: Object.fromEntries(own) });
    }
  }
}

const ownerOf = (command: Json | undefined) => readJsonPath(['object_id'], command, 'integer');

/** A result names no object. One that can be of no command of this object is none of its business. */
const awaitsResult = ({ control, processTable }: CloudObject, commandId: string) =>
  !!control?.underway.expects(commandId) || processTable.knows(commandId);

/** The beginning of a path can name the object; one that comes or goes is a change of the list. */
function withOwner(update: JsonMap): JsonMap {
  const { instance, jsonpath, operation, value = null } = update;
  const [key, ...path] = parsePatchPath(String(jsonpath ?? ''));
  if (!isJsonMap(instance) || instance.root !== 'objects' || instance.id != null || key === undefined) return update;
  const id = Number(key);
  if (path.length) return { ...update, instance: { root: 'objects', id }, jsonpath: path.join('.') };
  if (operation === 'delete') return { jsonpath: '', operation, key: id };
  return { jsonpath: '', operation: 'add', key: id, value: isJsonMap(value) ? { id, ...value } : null };
}
