import { readJsonPath } from '../../json/read';
import type { ObjectRecord } from './records/objectRecord';

export type ControllerGeneration = 'Amber' | 'Basalt' | 'Cedar' | 'Dune' | 'Flint' | 'Nova';

const generations: Readonly<Record<number, ControllerGeneration>> = {
  0x30: 'Amber',
  0x31: 'Basalt',
  0x32: 'Cedar',
  0x33: 'Dune',
  0x40: 'Flint',
  0x50: 'Nova',
  0x70: 'Nova',
};

export function controllerModelCode({ json }: ObjectRecord): number | undefined {
  return readJsonPath(['system_info_dev'], json, 'integer');
}

export function controllerGenerationOf(record: ObjectRecord): ControllerGeneration | undefined {
  return generations[controllerModelCode(record) ?? 0];
}

/** Whether an object belongs to a controller of the first two generations, which have fewer functions. */
export function hasEarlyController(record: ObjectRecord): boolean {
  return ['Amber', 'Basalt'].includes(controllerGenerationOf(record) ?? '');
}

/** The date of the controller's firmware, or the current time if the cloud doesn't send it. */
export function firmwareDateOf({ json }: ObjectRecord): Date {
  const seconds = readJsonPath(['system_vermain_ts'], json, 'integer');
  return seconds === undefined ? new Date() : new Date(seconds * 1000);
}

/**
 * Compares with a version such as "2.6.12". The last generation has all features of older ones, so it always passes.
 */
export function isFirmwareAtLeast(record: ObjectRecord, version: string): boolean {
  if (controllerGenerationOf(record) === 'Nova') return true;
  const installed = readJsonPath(['system_vermain'], record.json, 'text')?.split('.') ?? [];
  if (installed.length < 3 || installed.some((part) => !/^\d+$/.test(part))) return false;
  for (const [index, part] of version.split('.').entries()) {
    const difference = Number(installed[index] ?? 0) - Number(part);
    if (difference) return difference > 0;
  }
  return true;
}

const day = (year: number, month: number, date: number) => new Date(year, month - 1, date).getTime();

/** Features that a generation has if its firmware is later than this time. The last generation has all of them. */
const features = {
  extendedCircuits: { Flint: day(2023, 9, 7), Dune: day(2023, 8, 29) },
  heatRequests: { Flint: Date.UTC(2023, 8, 7, 10, 45, 3) - 1 },
  emergencyNotices: { Flint: -Infinity },
  warmPeriod: { Flint: day(2024, 3, 18), Dune: day(2024, 4, 9) },
  extendedAntilegionella: { Flint: day(2023, 2, 26) },
  inversePump: { Flint: day(2023, 9, 7) },
} satisfies Record<string, Partial<Record<ControllerGeneration, number>>>;

/** Whether an object's controller supports a feature of heating programmes. */
export function hasFeature(record: ObjectRecord, feature: keyof typeof features): boolean {
  const generation = controllerGenerationOf(record);
  if (!generation || generation === 'Nova') return generation === 'Nova';
  const since: Partial<Record<ControllerGeneration, number>> = features[feature];
  return firmwareDateOf(record).getTime() > (since[generation] ?? Infinity);
}

/** Whether programmes can change modes by the weather. */
export function hasAutomaticModes(record: ObjectRecord): boolean {
  const isNewest = controllerModelCode(record) === 0x70 || controllerGenerationOf(record) === 'Flint';
  return isNewest && hasFeature(record, 'extendedCircuits');
}

/** Whether the device's controller is of a later generation and has firmware newer than the date. */
export function hasFirmwareSince(device: ObjectRecord, date: Date): boolean {
  return ['Dune', 'Flint', 'Nova'].includes(controllerGenerationOf(device) ?? '') && firmwareDateOf(device) > date;
}

/**
 * Whether a programme controls the device, which locks its switch and setpoint. If a date is given, only controllers of
 * the later generations with firmware newer than that lock them.
 */
export function isLockedByProgramme(device: ObjectRecord, since?: Date): boolean {
  const { json } = device;
  if (!readJsonPath(['lk', 'control_locked'], json, 'flag')) return false;
  if (readJsonPath(['state', 'block_local_id'], json, 'integer') === undefined) return false;
  return !since || hasFirmwareSince(device, since);
}
