import { readJsonPath } from '../json/read';
import type { ObjectRecord } from './records/objectRecord';

/** The colour for a device that is connected or in order, and for one that is broken or in alarm. */
export type ColourKey = 'cnx' | 'brk';

const grey = '#9e9e9e';

/** The last eight hexadecimal digits of a stored colour; undefined when it can't be read. */
function digitsOf(stored: string): string | undefined {
  const digits = stored.replace(/[^a-f,\d]/gi, '').toLowerCase();
  return /^[a-f\d]{1,16}$/.test(digits) ? digits.slice(-8).padStart(8, '0') : undefined;
}

/** What the user chose for a device that keeps its colours as RRGGBBAA. */
export function configColour({ json }: ObjectRecord, key: ColourKey): string {
  const stored = readJsonPath(['config', 'colors', key], json, 'text');
  return stored === undefined ? grey : `#${(digitsOf(stored) ?? '00808080').slice(0, 6)}`;
}

/** What the user chose for a sensor, which keeps its colours as RRGGBB. */
export function sensorColour({ json }: ObjectRecord, key: ColourKey): string {
  const stored = readJsonPath(['lk_settings', 'state_color', key], json, 'text');
  if (stored === undefined) return grey;
  return `#${digitsOf(stored)?.slice(2) ?? (key === 'cnx' ? '0bc40b' : '195a19')}`;
}

/** A colour, "#rrggbb", as the devices of `configColour` store it. */
export const toConfigColour = (colour: string) => `${colour.toLowerCase()}FF`;
