import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import { typeCode } from '../model/typeCode';
import { CloudObject } from '../objects/cloudObject';
import { applyObjectEvent } from '../objects/objectEvents';

/**
 * The objects of a list in the cloud's order. They keep their identity while their content changes. Open ones are told
 * of their running commands.
 */
export class ListedObjects {
  private readonly objectsById = new Map<number, CloudObject>();
  /** The running commands of all objects, by id. */
  private runningCommands: JsonMap = {};

  get all(): CloudObject[] {
    return [...this.objectsById.values()];
  }

  /** Returns whether objects were added or removed. */
  apply(type: string, body: JsonMap): boolean {
    const hasMembershipChanged = this.applyObjects(type, body);
    if (hasMembershipChanged) this.relateObjects();
    this.applyRunning(type, body.commands);
    return hasMembershipChanged;
  }

  /** Removes objects, and everything below them. */
  drop(ids: readonly number[]): void {
    const droppedIds = new Set(ids);
    const isBelow = ({ systemId, parentId }: CloudObject) =>
      droppedIds.has(systemId ?? -1) || droppedIds.has(parentId ?? -1);
    let count: number;
    do {
      count = droppedIds.size;
      for (const object of this.objectsById.values()) if (isBelow(object)) droppedIds.add(object.id);
    } while (droppedIds.size > count);
    for (const id of droppedIds) this.objectsById.delete(id);
    this.relateObjects();
  }

  /** Tells an object that has just been opened of its running commands. */
  addRunningTo(object: CloudObject): void {
    const ownCommands = Object.entries(this.runningCommands).filter(
      ([, command]) => (ownerOf(command) ?? object.id) === object.id,
    );
    if (ownCommands.length) applyObjectEvent(object, 'update', { commands: Object.fromEntries(ownCommands) });
  }

  private applyObjects(type: string, { objects, updates }: JsonMap): boolean {
    if (type === 'update' || type === 'settings') {
      this.mergeObjects(objects);
      return this.applyUpdates(updates);
    }
    if (type === 'remove' || type === 'delete') {
      const removedIds = readJsonPath([], objects, 'integers') ?? [];
      return removedIds.filter((id) => this.objectsById.delete(id)).length > 0;
    }
    if (type !== 'create' && type !== 'add') return false;
    const previousObjects = new Map(this.objectsById);
    if (type === 'create') this.objectsById.clear();
    for (const [, json] of isJsonMap(objects) ? entriesInOrder(objects) : []) this.putObject(json, previousObjects);
    return true;
  }

  /** Each object looks for its system among the others of the list. */
  private relateObjects() {
    const { all } = this;
    for (const object of all) {
      object.relatedObjects = all;
      object.reportChange();
    }
  }

  private putObject(json: Json | undefined, previousObjects: ReadonlyMap<number, CloudObject>) {
    const id = readJsonPath(['id'], json, 'integer');
    if (id === undefined || !isJsonMap(json)) return;
    const object = this.objectsById.get(id) ?? previousObjects.get(id);
    const type = readJsonPath(['type'], json, 'integer');
    // A programme can take the id of a deleted device.
    const isSame = object && (type === undefined || typeCode(type).kind === typeCode(object.type).kind);
    if (isSame) object.applySnapshot(json);
    this.objectsById.set(id, isSame ? object : new CloudObject(json));
  }

  /** Updates known objects; others in the event are ignored. */
  private mergeObjects(objects: Json | undefined) {
    for (const json of isJsonMap(objects) ? Object.values(objects) : [])
      if (isJsonMap(json)) this.objectsById.get(readJsonPath(['id'], json, 'integer') ?? -1)?.applySnapshot(json);
  }

  private applyUpdates(updates: Json | undefined): boolean {
    let hasMembershipChanged = false;
    const changes = new Map<CloudObject, JsonMap[]>();
    for (const update of Array.isArray(updates) ? updates : []) {
      if (!isJsonMap(update)) continue;
      const entry = withOwner(update);
      const id = readJsonPath(['instance', 'id'], entry, 'integer');
      const object = this.objectsById.get(id ?? -1);
      if (object && !changes.get(object)?.push(entry)) changes.set(object, [entry]);
      if (id === undefined && entry.jsonpath === '')
        hasMembershipChanged = this.changeMembers(entry) || hasMembershipChanged;
    }
    for (const [object, entries] of changes) object.patch(entries);
    return hasMembershipChanged;
  }

  /** Adds an object to the list, or removes one. */
  private changeMembers({ operation, key, value }: JsonMap): boolean {
    if (operation === 'delete') return this.objectsById.delete(Number(key));
    if (operation !== 'add' || !isJsonMap(value)) return false;
    this.putObject(value, this.objectsById);
    return true;
  }

  private applyRunning(type: string, commands: Json | undefined) {
    if (!isJsonMap(commands)) return;
    const hasAllCommands = type === 'create' || type === 'running';
    if (hasAllCommands) this.runningCommands = {};
    for (const [id, command] of Object.entries(commands)) {
      if (type === 'delete') delete this.runningCommands[id];
      else this.runningCommands[id] ??= command;
    }
    for (const object of this.objectsById.values()) {
      if (!object.control) continue;
      const ownCommands = Object.entries(commands).filter(([id, command]) => {
        const owner = ownerOf(command);
        return owner === undefined ? type !== 'delete' || awaitsResult(object, id) : owner === object.id;
      });
      if (hasAllCommands) object.control.underway.observeAll(Object.fromEntries(ownCommands));
      if (ownCommands.length)
        applyObjectEvent(object, type === 'delete' ? type : 'update', { commands: Object.fromEntries(ownCommands) });
    }
  }
}

const ownerOf = (command: Json | undefined) => readJsonPath(['object_id'], command, 'integer');

/** Whether a result can be meant for this object. Results name only their command, and no object. */
const awaitsResult = ({ control, processTable }: CloudObject, commandId: string) =>
  !!control?.underway.expects(commandId) || processTable.knows(commandId);

/** The path can begin with the object's id. If only the id is there, the list itself changes. */
function withOwner(update: JsonMap): JsonMap {
  const { instance, jsonpath, operation, value = null } = update;
  const [key, ...path] = parsePatchPath(String(jsonpath ?? ''));
  if (!isJsonMap(instance) || instance.root !== 'objects' || instance.id != null || key === undefined) return update;
  const id = Number(key);
  if (path.length) return { ...update, instance: { root: 'objects', id }, jsonpath: path.join('.') };
  if (operation === 'delete') return { jsonpath: '', operation, key: id };
  return { jsonpath: '', operation: 'add', key: id, value: isJsonMap(value) ? { id, ...value } : null };
}
