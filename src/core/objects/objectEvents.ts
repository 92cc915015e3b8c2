import { runInAction } from 'mobx';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import type { PatchOperation } from '../json/patches';
import { readJsonPath } from '../json/read';
import { CloudObject } from './cloudObject';
import type { ProcessFinished } from './processTable';

/** Applies one of the cloud's events to an object and its related objects. */
export function applyObjectEvent(object: CloudObject, type: string, body: JsonMap): void {
  const finished = runInAction(() => apply(object, type, body));
  for (const one of finished) object.finished.emit(one);
}

function apply(object: CloudObject, type: string, body: JsonMap): ProcessFinished[] {
  if (type === 'delete') return applyEnds(object, body);
  if (type === 'create') applyCreation(object, body);
  else if (type === 'add') relate(object, body.objects);
  else if (type === 'settings') applySettings(object, body);
  else if (type === 'update') applyUpdates(object, body);
  return [];
}

function applyCreation(object: CloudObject, { objects, commands, processes }: JsonMap): void {
  const ownRecord = recordsIn(objects).find(([id]) => id === object.id);
  if (!ownRecord) return;
  object.applySnapshot(ownRecord[1]);
  object.control?.underway.observeAll(commands);
  object.processTable.replace(processes);
  object.processTable.updateProgress(commands, object.id);
  relate(object, objects, true);
}

function applySettings(object: CloudObject, { settings, objects, commands, processes }: JsonMap): void {
  object.areSettingsLoaded = true;
  object.applySnapshot({ settings: isJsonMap(settings) ? settings : {} });
  if (isJsonMap(processes)) object.processTable.replace(processes, true);
  object.processTable.updateProgress(commands, object.id);
  relate(object, objects);
}

function applyUpdates(object: CloudObject, { updates, commands, processes }: JsonMap): void {
  const changes = new Map<CloudObject, PatchOperation[]>();
  for (const operation of Array.isArray(updates) ? updates : []) {
    const target = isJsonMap(operation) && operation.jsonpath != null && targetOf(object, operation);
    if (!target) continue;
    const operations = changes.get(target);
    if (operations) operations.push(operation);
    else changes.set(target, [operation]);
  }
  for (const [target, operations] of changes) target.patch(operations);
  object.control?.underway.observeCommands(commands);
  object.processTable.merge(processes);
  object.processTable.updateProgress(commands, object.id);
  object.reportChange();
}

function applyEnds(object: CloudObject, { commands, processes }: JsonMap): ProcessFinished[] {
  const { processTable, control } = object;
  const finished = [...processTable.finishCommands(commands), ...processTable.finish(processes)];
  if (isJsonMap(commands))
    for (const [id, result] of Object.entries(commands)) control?.underway.takeResult(id, result);
  object.reportChange();
  return finished;
}

function targetOf(object: CloudObject, { instance }: JsonMap): CloudObject | undefined {
  const id = readJsonPath(['id'], instance, 'integer');
  return id === undefined || id === object.id ? object : object.relatedObjects.find((other) => other.id === id);
}

/** Takes in related objects. With `isWhole`, earlier ones that are missing are no longer related. */
function relate(object: CloudObject, objects: Json | undefined, isWhole = false): void {
  const records = recordsIn(objects);
  const relatedBefore = new Map(object.relatedObjects.map((other) => [other.id, other]));
  const related = isWhole ? new Map<number, CloudObject>() : new Map(relatedBefore);
  for (const [id, json] of records) {
    const other = id === object.id ? object : relatedBefore.get(id);
    if (other !== object) other?.applySnapshot(json);
    related.set(id, other ?? new CloudObject(json));
  }
  related.set(object.id, object);
  object.relatedObjects = [...related.values()];
  object.reportChange();
}

function recordsIn(objects: Json | undefined): [number, JsonMap][] {
  const records = isJsonMap(objects) ? entriesInOrder(objects) : [];
  return records.flatMap(([, json]) => {
    const id = readJsonPath(['id'], json, 'integer');
    return id === undefined || !isJsonMap(json) ? [] : [[id, json]];
  });
}
