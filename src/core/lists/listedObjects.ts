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
    if (!isJsonMap(body.commands)) return hasMembershipChanged;
    if (type === 'delete') this.applyResults(body.commands);
    else this.applyRunning(body.commands, type === 'create' || type === 'running');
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
    tellCommands(object, 'update', commandsOf(object, this.runningCommands));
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
      if (id === undefined && entry.jsonpath === '')
        hasMembershipChanged = this.changeMembers(entry) || hasMembershipChanged;
      const object = this.objectsById.get(id ?? -1);
      if (!object) continue;
      const entries = changes.get(object) ?? [];
      entries.push(entry);
      changes.set(object, entries);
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

  /** @param isWhole whether these are all commands that run now */
  private applyRunning(commands: JsonMap, isWhole: boolean) {
    if (isWhole) this.runningCommands = {};
    for (const [id, command] of Object.entries(commands)) this.runningCommands[id] ??= command;
    for (const object of this.objectsById.values()) {
      if (!object.control) continue;
      const ownCommands = commandsOf(object, commands);
      if (isWhole) object.control.underway.observeAll(ownCommands);
      tellCommands(object, 'update', ownCommands);
    }
  }

  private applyResults(results: JsonMap) {
    for (const id of Object.keys(results)) delete this.runningCommands[id];
    for (const object of this.objectsById.values())
      if (object.control) tellCommands(object, 'delete', resultsFor(object, results));
  }
}

function tellCommands(object: CloudObject, type: 'update' | 'delete', commands: JsonMap) {
  if (Object.keys(commands).length) applyObjectEvent(object, type, { commands });
}

const ownerOf = (command: Json | undefined) => readJsonPath(['object_id'], command, 'integer');

/** The running commands of an object, and those that name no object. */
const commandsOf = ({ id }: CloudObject, commands: JsonMap): JsonMap =>
  Object.fromEntries(Object.entries(commands).filter(([, command]) => (ownerOf(command) ?? id) === id));

/** The results that can be meant for an object. Most name only their command, and no object. */
function resultsFor({ id, control, processTable }: CloudObject, results: JsonMap): JsonMap {
  const isAwaited = (commandId: string) => !!control?.underway.expects(commandId) || processTable.knows(commandId);
  const isOwn = ([commandId, result]: [string, Json]) => {
    const owner = ownerOf(result);
    return owner === undefined ? isAwaited(commandId) : owner === id;
  };
  return Object.fromEntries(Object.entries(results).filter(isOwn));
}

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
