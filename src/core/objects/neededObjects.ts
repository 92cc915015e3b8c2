import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { readJsonPath, valueIn } from '../json/read';
import { programmeKind, typeCode } from '../model/typeCode';
import { cardFields } from '../realtime/liveSession';
import type { TypeRules } from './storedObject';

const nameFields = ['name', 'type'];
const shortFields = [...nameFields, 'state', 'customization', 'order'];
/** Objects of the same name are told apart by their connection. */
const referenceFields = [...shortFields, 'connection'];

/** The references in a list of ids or of maps with an id, or in a map by id, each with its details. */
export function referencesIn(references: Json | undefined): [id: number, details: JsonMap][] {
  const entries: [Json | undefined, Json][] = Array.isArray(references)
    ? references.map((reference) => [isJsonMap(reference) ? reference.id : reference, reference])
    : entriesInOrder(isJsonMap(references) ? references : {});
  return entries
    .map(([id, details]): [number, JsonMap] => [Number(id), isJsonMap(details) ? details : {}])
    .filter(([id]) => Number.isInteger(id) && id > 0);
}

/** The other objects that an object's pages show, by id, each with the members that the pages read. */
export function neededObjects(
  object: JsonMap,
  areSettingsLoaded: boolean,
  rules: TypeRules,
): Map<number, ReadonlySet<string>> {
  const needed = new Map<number, Set<string>>();
  const addObject = (value: Json | undefined, fields: readonly string[]) => {
    const id = isJsonMap(value) ? value.id : value;
    if (typeof id !== 'number' || !Number.isInteger(id) || id <= 0 || id === object.id) return;
    const neededFields = needed.get(id) ?? new Set();
    needed.set(id, neededFields);
    for (const field of fields) neededFields.add(field);
  };
  const listAt = (path: string) => readJsonPath(path.split('.'), object, 'list') ?? [];
  const idsAt = (path: string) => Object.keys(readJsonPath(path.split('.'), object, 'map') ?? {}).map(Number);
  const type = readJsonPath(['type'], object, 'integer') ?? -1;

  const systemFields = [...nameFields, 'serial_number', 'state', ...(rules.hasCircuits(type) ? ['dashboard'] : [])];
  addObject(object.system_id, systemFields);
  if (object.parent_id !== object.system_id) addObject(object.parent_id, nameFields);
  for (const id of idsAt('links')) addObject(id, nameFields);

  const programmeFields = [...shortFields, 'dashboard', ...(areSettingsLoaded ? ['settings'] : [])];
  const deviceFields = [...cardFields, ...(rules.readsChildren(type) ? ['dashboard'] : [])];
  const isProgramme = typeCode(type).kind === programmeKind;
  for (const [id] of referencesIn(valueIn(object, 'dashboard.children')))
    addObject(id, isProgramme ? programmeFields : deviceFields);
  for (const [id] of referencesIn(valueIn(object, 'dashboard.connections'))) addObject(id, shortFields);
  for (const keyFob of listAt('dashboard.key_fobs')) addObject(keyFob, shortFields);
  addObject(valueIn(object, 'settings.lora.master_id'), [...shortFields, 'dashboard']);

  for (const { path, special } of rules.references(type)) {
    const value = valueIn(object, path) ?? null;
    for (const id of Array.isArray(value) ? value : [value]) if (!special.includes(id)) addObject(id, referenceFields);
  }
  for (const path of rules.measuredObjects(type)) addObject(valueIn(object, path), [...shortFields, 'dashboard']);
  return needed;
}
