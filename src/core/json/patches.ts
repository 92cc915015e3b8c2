import { isJsonMap, type Json, type JsonMap } from './json';
import { putMember, removeMember } from './order';

/** One change of a JSON document, as the cloud reports it. It is external data, so every member can have any type. */
export interface PatchOperation {
  jsonpath?: Json;
  /** "update" if missing. */
  operation?: Json;
  /** The member for "add" and "delete", the index for "insert", "extract" and "replace". */
  key?: Json;
  value?: Json;
  /** The object that the change belongs to: `{ root, id }`. */
  instance?: Json;
}

const canonicalIndex = /^(0|[1-9]\d*)$/;

/** A cache: the cloud reports the same few hundred paths again and again, and each is parsed several times. */
const parsedPaths = new Map<string, readonly string[]>();
const maxParsedPaths = 2000;

/** `$.settings.list[2].name` → settings, list, 2, name */
export function parsePatchPath(path: string): readonly string[] {
  const cachedSegments = parsedPaths.get(path);
  if (cachedSegments) return cachedSegments;
  const segments = path
    .replace(/^\$\.?/, '')
    .replace(/\[(\d+)\]/g, '.$1')
    .split('.')
    .filter((segment) => segment !== '');
  if (parsedPaths.size >= maxParsedPaths) parsedPaths.clear();
  parsedPaths.set(path, segments);
  return segments;
}

/** The dotted path of the value that an operation changes. */
export function patchTargetKeyPath({ jsonpath, operation, key }: PatchOperation): string | undefined {
  if (typeof jsonpath !== 'string') return undefined;
  const isOfMember = (operation === 'add' || operation === 'delete') && key != null;
  return [...parsePatchPath(jsonpath), ...(isOfMember ? [String(key)] : [])].join('.');
}

/** Applies an operation to the document in place. Returns false if it doesn't fit; never throws. */
export function applyPatch(document: Json, operation: PatchOperation): boolean {
  const { jsonpath, key, value = null } = operation;
  if (typeof jsonpath !== 'string') return false;
  const segments = parsePatchPath(jsonpath);
  const lastSegment = segments.at(-1);
  let parent: Json | undefined = document;
  for (let i = 0; i < segments.length - 1; i++) parent = childOf(parent, segments[i]!);
  if (parent == null) return false;

  const operationName = String(operation.operation ?? 'update');
  if (operationName === 'update') return lastSegment !== undefined && replaceChild(parent, lastSegment, value);
  const target = lastSegment === undefined ? parent : childOf(parent, lastSegment);
  return Array.isArray(target)
    ? changeList(target, operationName, key, value)
    : isJsonMap(target) && key != null && changeMap(target, operationName, String(key), value);
}

function childOf(parent: Json | undefined, segment: string): Json | undefined {
  if (Array.isArray(parent)) return canonicalIndex.test(segment) ? parent[Number(segment)] : undefined;
  return isJsonMap(parent) && Object.hasOwn(parent, segment) ? parent[segment] : undefined;
}

function replaceChild(parent: Json, segment: string, value: Json): boolean {
  if (isJsonMap(parent)) return putMember(parent, segment, value);
  if (!Array.isArray(parent) || !canonicalIndex.test(segment) || Number(segment) >= parent.length) return false;
  parent[Number(segment)] = value;
  return true;
}

function changeMap(map: JsonMap, operationName: string, key: string, value: Json): boolean {
  if (operationName === 'add') return putMember(map, key, value);
  if (operationName !== 'delete') return false;
  removeMember(map, key);
  return true;
}

function changeList(list: Json[], operationName: string, key: Json | undefined, value: Json): boolean {
  if (operationName === 'remove') {
    const valueIndex = list.indexOf(value);
    if (valueIndex >= 0) list.splice(valueIndex, 1);
    return true;
  }
  if (!Number.isInteger(key)) return false;
  // A negative index counts from the end.
  const index = key as number;
  const boundedIndex = Math.min(Math.max(index < 0 ? index + list.length : index, 0), list.length);
  if (operationName === 'insert') {
    list.splice(index === -1 ? list.length : boundedIndex, 0, ...(Array.isArray(value) ? value : [value]));
    return true;
  }
  if (operationName === 'extract') {
    list.splice(boundedIndex, 1);
    return true;
  }
  if (operationName !== 'replace' || index < 0 || index >= list.length) return false;
  list[index] = value;
  return true;
}

/** The dotted paths that a running command changes on an object; its data are operations or a map of new values. */
export function touchedPaths(objectId: number, command: Json | undefined): Set<string> {
  const paths = new Set<string>();
  let data = command;
  if (isJsonMap(command)) {
    if (String(command.object_id) !== String(objectId)) return paths;
    data = command.data;
  }
  if (Array.isArray(data)) {
    for (const operation of data) {
      if (!isJsonMap(operation)) continue;
      const { instance } = operation;
      if (isJsonMap(instance) && instance.id != null && String(instance.id) !== String(objectId)) continue;
      const path = patchTargetKeyPath(operation);
      if (path !== undefined) paths.add(path);
    }
  } else if (isJsonMap(data)) addLeaves(data, '', paths);
  return paths;
}

function addLeaves(map: JsonMap, prefix: string, paths: Set<string>): void {
  for (const [key, value] of Object.entries(map)) {
    const path = prefix + key;
    if (isJsonMap(value)) addLeaves(value, `${path}.`, paths);
    else if (path !== '') paths.add(path);
  }
}
