import { readJsonPath } from '../../json/read';
import { isKind, isUniversalSensor } from './kinds';
import { outputCode } from './outputCode';
import { customContactInput, DeviceRecord, firstContactInput } from './records/devices';
import type { ObjectRecord } from './records/objectRecord';

/** "cnx": the colour of a connected or normal device. "brk": of a broken or alarmed one. */
export type ColourKey = 'cnx' | 'brk';

const grey = '#9e9e9e';

/** The last eight hexadecimal digits of a stored colour. Undefined if it can't be parsed. */
function digitsOf(stored: string): string | undefined {
  const digits = stored.replace(/[^a-f,\d]/gi, '').toLowerCase();
  return /^[a-f\d]{1,16}$/.test(digits) ? digits.slice(-8).padStart(8, '0') : undefined;
}

/** The user's colour for a device that stores colours as RRGGBBAA. */
export function configColour({ json }: ObjectRecord, key: ColourKey): string {
  const stored = readJsonPath(['config', 'colors', key], json, 'text');
  return stored === undefined ? grey : `#${(digitsOf(stored) ?? '00808080').slice(0, 6)}`;
}

/** The user's colour for a sensor, which stores colours as RRGGBB. */
export function sensorColour({ json }: ObjectRecord, key: ColourKey): string {
  const stored = readJsonPath(['lk_settings', 'state_color', key], json, 'text');
  if (stored === undefined) return grey;
  return `#${digitsOf(stored)?.slice(2) ?? (key === 'cnx' ? '0bc40b' : '195a19')}`;
}

/** Converts "#rrggbb" to the stored form that `configColour` reads. */
export const toConfigColour = (colour: string) => `${colour.toLowerCase()}FF`;

/** One colour, or separate ones for the light and the dark theme. */
type Shade = string | readonly [light: string, dark: string];
type Shades = ReadonlyMap<number, Shade>;

const quiet: Shade = ['#d3d3d3', '#6c6d6f'];
const plain: Shade = ['#000000', '#d3d3d3'];

const shades = (...rows: [Shade, ...codes: number[]][]): Shades =>
  new Map(rows.flatMap(([shade, ...codes]) => codes.map((code) => [code, shade] as const)));

const commonColours = shades(
  ['#0bc40b', 5, 8, 13, 18, 20, 114, 116],
  ['#ff0000', 1, 2, 3, 4, 9, 10, 11, 21, 112, 119, 123, 127, 254],
  [quiet, 14, 16, 17, 30, 111, 113, 115, 117, 120, 121, 124, 125, 128, 130, 139, 255, 321, 1030],
  ['#569ad4', 15, 31, 118, 122, 126, 129],
  ['#fa8400', 19],
  ['#579acf', 1120],
  ['#576772', 1113],
  ['#494953', 1115],
  ['#4983b7', 1121],
);

const heatingColours = shades(
  ['#00bfff', 140, 20],
  ['#388e3c', 138, 18],
  ['#0047ab', 137, 17],
  ['#ff4f00', 134, 3],
  ['#d3d4d3', 139, 19, 26, 1030],
  ['#ff0000', 132, 142, 1, 22],
  ['#474a51', 133, 2],
  ['#ff28a2', 135, 16],
  ['#0bc40b', 141, 21],
  ['#7f56c0', 0],
  [['#000000', '#ffffff'], 4],
  ['#00ff90', 24],
  ['#ffe97f', 25],
  ['#ff7f7f', 27],
  ['#8b008b', 28],
  ['#4b0082', 29],
  ['#f7943c', 30],
  ['#579acf', 15, 1120],
  ['#576772', 1113],
  ['#494953', 1115],
  ['#4983b7', 1121, 1124],
);

/** The colour of a state code. Heating programmes and cascades have some colours of their own. */
export function codeColour(code: number | undefined, isDark: boolean, family?: 'heating'): string {
  const shade = (family && heatingColours.get(code ?? -1)) ?? commonColours.get(code ?? -1) ?? plain;
  return typeof shade === 'string' ? shade : shade[isDark ? 1 : 0];
}

export function stateTextColour(record: ObjectRecord, isDark: boolean): string {
  const read = (...keys: string[]) => readJsonPath(keys, record.json, 'integer');
  if (isKind(record, 'heating')) return codeColour(read('state', 'state'), isDark, 'heating');
  const state = read('lk', 'state');
  const code = record instanceof DeviceRecord ? record.stateCode : state;
  if (isKind(record, 'measuringBlock')) return inputColour(record, state) ?? codeColour(code, isDark);
  if (isUniversalSensor(record)) {
    if (state === 9 || state === 10) return sensorColour(record, 'brk');
    return state === 8 || state === 5 ? sensorColour(record, 'cnx') : codeColour(state, isDark);
  }
  return codeColour(isKind(record, 'actuator') ? (outputCode(record) ?? code) : code, isDark);
}

/** The colour of the contact at a measuring block's input. Undefined if the state has no colour of its own. */
function inputColour(block: ObjectRecord, state: number | undefined): string | undefined {
  if (state === 8) return configColour(block, 'cnx');
  const type = readJsonPath(['info', 'type', 'system_type'], block.json, 'integer') ?? -1;
  if (type < firstContactInput) return undefined;
  const hasColours = type === customContactInput;
  if (state === 9) return hasColours ? configColour(block, 'brk') : '#0bc40b';
  if (state === 10) return hasColours ? configColour(block, 'cnx') : '#ff0000';
  return undefined;
}
