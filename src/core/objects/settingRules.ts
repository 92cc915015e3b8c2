import { isJsonMap, type JsonMap } from '../json/json';
import { deviceKind, typeCode } from '../model/typeCode';
import type { CloudObject } from './cloudObject';

const boiler = 36;
const mixer = 26;
const output = 28;
const bypass = 'settings.global.bypass';
const coolant = [
  'settings.global.coolant',
  'settings.coolant.mode',
  'settings.coolant.setpoint',
  'settings.air.setpoint',
];

/** The settings that a programme locks while it controls a device, by the device's subtype. */
const heldByProgramme: Readonly<Record<number, readonly string[]>> = {
  [boiler]: [...coolant, bypass],
  [mixer]: ['settings.global.enabled', 'settings.coolant.setpoint'],
  [output]: ['settings.control.enable', 'settings.control.setpoint'],
};

/** Why the user can't change a setting: because of a programme, or of the device's own bypass. */
export function settingLock(object: CloudObject, path: string): 'programme' | 'bypass' | undefined {
  const { kind, subtype } = typeCode(object.type);
  if (kind !== deviceKind) return undefined;
  if (subtype === boiler && coolant.includes(path) && object.valueAt(bypass) === true) return 'bypass';
  return object.isBlocked && heldByProgramme[subtype]?.includes(path) ? 'programme' : undefined;
}

/** The subtypes of devices that consist of several: blocks, splitters, wall thermostats and Buderus installations. */
const subtypesWithLongNames: ReadonlySet<number> = new Set([19, 21, 25, 27, 29, 38, 41]);

/** How many UTF-8 bytes a controller keeps of a text; undefined if there is no limit. */
export function textByteLimit(path: string, type: number): number | undefined {
  if (path === 'name') return type >> 24 === deviceKind && subtypesWithLongNames.has(typeCode(type).subtype) ? 64 : 32;
  if (path.startsWith('customization.name.') || /^settings\.users\.[^.]+\.name$/.test(path)) return 32;
  return path === 'customization.unit' ? 16 : undefined;
}

/** Throws if new settings contain a text that is longer than the controller keeps. */
export function checkTexts(data: JsonMap, type: number, prefix = ''): void {
  for (const [key, value] of Object.entries(data)) {
    const path = prefix + key;
    const limit = textByteLimit(path, type);
    if (typeof value === 'string' && limit !== undefined && new TextEncoder().encode(value).length > limit)
      throw new RangeError(`${path} exceeds ${limit} UTF-8 bytes`);
    if (isJsonMap(value)) checkTexts(value, type, `${path}.`);
  }
}
