import { isJsonMap, type JsonMap, type ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { hasFullAccess } from './fullAccess';
import { deviceKind, notificationProgramme, programmeKind, securityProgramme, typeCode } from './typeCode';

/** The ports of wired, radio and LoRa devices. */
const removablePorts = [9, 10, 11];
const oldSystems = [0x1001007, 0x1001008];
const oldGenerations: readonly unknown[] = ['Vudez', 'Rurid', 'Velton', 'Brakko'];

/**
 * Whether a type is an old controller whose programmes and circuits can't be changed in the app, or one of these
 * programmes. `entry` is the type's entry in the catalog.
 */
export function isOldGeneration(type: number, entry: JsonMap | undefined): boolean {
  const { kind, isSystem } = typeCode(type);
  const generation = readJsonPath(['legacy', 'generation'], entry, 'text');
  return oldSystems.includes(type) || ((isSystem || kind === programmeKind) && oldGenerations.includes(generation));
}

/** Whether the user may remove an object of the new cabinet. `entry` is its type's entry in the catalog. */
export function isRemovable({ json }: { json: ReadonlyJsonMap }, entry: JsonMap | undefined): boolean {
  const type = readJsonPath(['type'], json, 'integer') ?? -1;
  const { kind, subtype, isSystem } = typeCode(type);
  if (isSystem) return true;
  if (kind === deviceKind) return removablePorts.includes(readJsonPath(['connection', 'port'], json, 'integer') ?? -1);
  const services = readJsonPath(['config', 'service'], entry, 'list') ?? [];
  const canBeDeleted = services.some((service) => isJsonMap(service) && service.id === 'delete-device');
  const isPermanent = subtype === notificationProgramme || subtype === securityProgramme;
  return kind === programmeKind && hasFullAccess(json) && !isOldGeneration(type, entry) && !isPermanent && canBeDeleted;
}
