import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { readJsonPath, valueIn } from '../json/read';
import { typeCode } from '../model/typeCode';
import { cardFields } from '../realtime/liveSession';
import type { TypeRules } from './storedObject';

const nameFields = ['name', 'type'];
const shortFields = [...nameFields, 'state', 'customization', 'order'];

/** The other objects that an object's pages show, by id, each with the members that the pages read. */
export function neededObjects(
  object: JsonMap,
  areSettingsLoaded: boolean,
  rules: TypeRules,
): Map<number, ReadonlySet<string>> {
  const needed = new Map<number, Set<string>>();
  const add = (value: Json | undefined, fields: readonly string[]) => {
    const id = isJsonMap(value) ? value.id : value;
    if (typeof id !== 'number' || !Number.isInteger(id) || id <= 0 || id === object.id) return;
    const known = needed.get(id) ?? new Set();
    needed.set(id, known);
    for (const field of fields) known.add(field);
  };
  const listAt = (path: string) => readJsonPath(path.split('.'), object, 'list') ?? [];
  const idsAt = (path: string) => Object.keys(readJsonPath(path.split('.'), object, 'map') ?? {}).map(Number);
  const type = readJsonPath(['type'], object, 'integer') ?? -1;

  const ofSystem = [...nameFields, 'serial_number', 'state', ...(rules.hasCircuits(type) ? ['dashboard'] : [])];
  add(object.system_id, ofSystem);
  if (object.parent_id !== object.system_id) add(object.parent_id, nameFields);
  for (const id of idsAt('links')) add(id, nameFields);

  const ofProgramme = [...shortFields, 'dashboard', ...(areSettingsLoaded ? ['settings'] : [])];
  const ofDevice = [...cardFields, ...(rules.readsChildren(type) ? ['dashboard'] : [])];
  for (const child of listAt('dashboard.children')) add(child, typeCode(type).kind === 2 ? ofProgramme : ofDevice);
  for (const id of idsAt('dashboard.connections')) add(id, shortFields);
  for (const keyFob of listAt('dashboard.key_fobs')) add(keyFob, shortFields);
  add(valueIn(object, 'settings.lora.master_id'), [...shortFields, 'dashboard']);

  for (const { path, special } of rules.references(type)) {
    const value = valueIn(object, path) ?? null;
    for (const id of Array.isArray(value) ? value : [value]) if (!special.includes(id)) add(id, shortFields);
  }
  for (const path of rules.measuredObjects(type)) add(valueIn(object, path), [...shortFields, 'dashboard']);
  return needed;
}
