import { isJsonMap, type JsonMap } from '../json/json';
import { typeCode } from '../model/typeCode';
import type { CloudObject } from './cloudObject';

/** The commands for which the cloud takes a time limit. */
const limited: ReadonlySet<number> = new Set([0, 15, 20, 23, 34, 35, 39, 40, 41, 44, 45, 47, 48]);

/** How long a controller may take for a command, in milliseconds. */
export function resultLimit(code: number | undefined): number {
  const isQuick = code !== undefined && (limited.has(code) || code === 12 || code === 31);
  const isSlow = code === 14 || code === 33 || code === 46 || code === 49;
  return (135 + (isQuick ? 60 : isSlow ? 120 : 300)) * 1000;
}

export function commandBody(code: number, payload: JsonMap): JsonMap {
  return {
    command: code,
    ...(Object.keys(payload).length > 0 && { payload }),
    ...(limited.has(code) && { timeout: 60 }),
  };
}

const boiler = 36;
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
  26: ['settings.global.enabled', 'settings.coolant.setpoint'],
  28: ['settings.control.enable', 'settings.control.setpoint'],
};

/** Why the user can't change a setting: because of a programme, or of the device's own bypass. */
export function settingLock(object: CloudObject, path: string): 'programme' | 'bypass' | undefined {
  const { kind, subtype } = typeCode(object.type);
  if (kind !== 1) return undefined;
  if (subtype === boiler && coolant.includes(path) && object.valueAt(bypass) === true) return 'bypass';
  return object.isBlocked && heldByProgramme[subtype]?.includes(path) ? 'programme' : undefined;
}

const longNames: ReadonlySet<number> = new Set([19, 21, 25, 27, 29, 38, 41]);

/** How many UTF-8 bytes a controller keeps of a text; undefined if there is no limit. */
export function textByteLimit(path: string, type: number): number | undefined {
  if (path === 'name') return type >> 24 === 1 && longNames.has(typeCode(type).subtype) ? 64 : 32;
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
