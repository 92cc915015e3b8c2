import type { Json } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { typeCode } from '../../model/typeCode';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { readableNumber } from '../../texts/readableNumber';
import { catalogIfLoaded, type Tone } from '../catalog';
import type { StatusBand } from '../graphs';
import { textForm } from '../members';
import { errorPaths, statusInfo, statusTable } from '../statuses';

/** An object's state as the user sees it. */
export interface ObjectStatus {
  code?: number;
  /** The state's code name, such as "noConnection". */
  name?: string;
  tone: Tone;
  label: string;
  /** The colour that the user has given this state, "#RRGGBB". */
  colour?: string;
}

export interface ObjectError {
  isActive: boolean;
  code: string;
  description: string;
}

const mainsSubtype = 9;
/** Mains sensors report "present" and "absent", but the user names the states "norm" and "alarm" instead. */
const mainsCodes: Readonly<Record<number, number>> = { 59: 7, 60: 8 };

export function objectStatus(object: CloudObject): ObjectStatus {
  return describe(object, codeAt(object.valueAt('state.status')));
}

/** Whether a controller needs a software update before it can work on. */
export const needsUpdate = (system: CloudObject): boolean =>
  system.isSystem && objectStatus(system).name === 'updateRequired';

/** Describes a past state of the object. An unknown state is labelled with its code. */
export function statusFor(object: CloudObject, code: number | undefined): ObjectStatus {
  const isKnown = code === undefined || catalogIfLoaded()?.states.has(code);
  return describe(object, code, isKnown ? undefined : String(code));
}

/** Describes a value in a chart's lane by the lane's own labels, or as a state if it has none. */
export function laneStatus(object: CloudObject, lane: StatusBand, code: number | undefined): ObjectStatus {
  if (!lane.values.size || code === undefined) return statusFor(object, code);
  const { label = `${lane.caption} ${code}`, color = lane.otherColor } = lane.values.get(code) ?? {};
  return { code, tone: 'muted', label, colour: color };
}

function describe(object: CloudObject, code: number | undefined, unnamed = '—'): ObjectStatus {
  const state = code === undefined ? undefined : catalogIfLoaded()?.states.get(code);
  const colour = customized(object, 'color', code);
  return {
    code,
    name: state?.name,
    tone: state?.tone ?? 'muted',
    label: customized(object, 'name', code) ?? ((state?.key && catalogText(state.key)) || unnamed),
    colour: colour && /^[0-9a-f]{6}$/i.test(colour) ? `#${colour}` : undefined,
  };
}

function customized(object: CloudObject, section: 'color' | 'name', code: number | undefined): string | undefined {
  if (code === undefined) return undefined;
  const entries = readJsonPath(['customization', section], object.ownJson, 'map');
  const ownText = readJsonPath([String(code)], entries, 'text');
  const mainsCode = typeCode(object.type).subtype === mainsSubtype ? mainsCodes[code] : undefined;
  return ownText || (mainsCode && readJsonPath([String(mainsCode)], entries, 'text')) || undefined;
}

/** The number that a sensor shows. Undefined in states that have no reading. */
export function objectReading(object: CloudObject): number | undefined {
  const catalog = catalogIfLoaded();
  const value = object.valueAt('state.value');
  const code = codeAt(object.valueAt('state.status'));
  if (!catalog?.view(object.type, statusInfo).hasValue || !isFinite(value) || code === undefined) return undefined;
  return catalog.view(object.type, statusTable).get(code)?.hasReading ? value : undefined;
}

/** The reading as text, without its unit. */
export function readingText(object: CloudObject): string | undefined {
  const precision = catalogIfLoaded()?.view(object.type, statusInfo).precision ?? 0;
  const reading = objectReading(object);
  return reading === undefined ? undefined : readableNumber(reading.toFixed(precision));
}

export function objectUnit(object: CloudObject): string {
  const info = catalogIfLoaded()?.view(object.type, statusInfo);
  if (!info?.hasCustomUnit) return info?.unit ?? '';
  const unit = object.valueAt('customization.unit');
  return typeof unit === 'string' ? unit : '';
}

/** The reading and its unit, or the label of the state. */
export function objectStatusParts(object: CloudObject): { text: string; unit?: string } {
  const reading = readingText(object);
  const isSettled = codeAt(object.valueAt('state.status')) === codeAt(object.storedValueAt('state.status'));
  if (reading === undefined || !isSettled) return { text: objectStatus(object).label };
  return { text: reading, unit: objectUnit(object) };
}

export function objectStatusText(object: CloudObject): string {
  const { text, unit = '' } = objectStatusParts(object);
  return text + unit;
}

export function objectError(object: CloudObject): ObjectError {
  const paths = catalogIfLoaded()?.view(object.type, errorPaths);
  if (!paths) return { isActive: false, code: '—', description: '' };
  const read = (path: string | undefined) => (path ? object.valueAt(path) : undefined);
  const error = read(paths.code);
  const display = read(paths.display);
  const description = [read(paths.text), read(paths.diagnostic)].find((text) => text != null && text !== '');
  return {
    isActive: error != null && error !== 0 && error !== '',
    code: codeText(display == null || display === '' || display === '-' ? error : display),
    description: paths.codes.get(codeText(error)) || (description == null ? '' : textForm(description)),
  };
}

const isFinite = (value: Json | undefined): value is number => Number.isFinite(value);
const codeAt = (value: Json | undefined) => (isFinite(value) ? Math.trunc(value) : undefined);
const codeText = (value: Json | undefined) => (value == null ? '—' : textForm(value));
