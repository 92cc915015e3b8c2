import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { families, familyOf } from './codes';
import {
  air,
  burner,
  coolant,
  type Curve,
  load,
  nightSetback,
  outdoors,
  pressure,
  room,
  steady,
  tank,
  voltage,
  wholeLoad,
} from './curves';

/** The number of the line that shows an object's state, and of the one for its main value. */
export const stateLine = 1;
export const valueLine = 2;

/** A line of a type's chart: its current value, and the curve of its history. */
export interface Line {
  path: string;
  /** The value if the object has none. */
  usualValue: number;
  curve: Curve;
  /** A setting, not a reading: it holds until somebody changes it. */
  isSetting?: boolean;
  max?: number;
  min?: number;
}

const reading = (curve: Curve, usualValue: number, overrides?: Partial<Line>): Line => ({
  path: 'state.value',
  usualValue,
  curve,
  ...overrides,
});
const setpoint: Line = { path: 'dashboard.setpoint.value', usualValue: 21, curve: nightSetback, isSetting: true };
const percent = { min: 0, max: 100 };

const outdoorTemperature = reading(outdoors, -3);
const thermostat = { 2: reading(room, 22), 3: setpoint };
const circuit = {
  2: reading(coolant, 45, { path: 'dashboard.actual' }),
  3: setpoint,
  4: reading(coolant, 48, { path: 'dashboard.sensors.coolant_mixer' }),
};
const phasePower = (name: string, phaseIndex: number) =>
  reading((time, id) => load(time, id + phaseIndex), 0.8, { path: `dashboard.phases.${name}.power`, min: 0 });
const phaseVoltage = (name: string, phaseIndex: number) =>
  reading((time, id) => voltage(time, id + phaseIndex), 229, { path: `dashboard.phases.${name}.voltage` });

/** Chart lines by family of types, then by number. Line 1 is always the state. */
const linesByFamily: Readonly<Record<number, Readonly<Record<number, Line>>>> = {
  [families.battery]: { 2: reading(steady, 90, percent) },
  [families.pressure]: { 2: reading(pressure, 2, { min: 0 }) },
  [families.temperature]: { 2: reading(room, 21) },
  [families.humidity]: { 2: reading(air, 50, percent) },
  [families.radioThermostat]: thermostat,
  [families.meter]: {
    2: phasePower('a', 0),
    3: phasePower('b', 1),
    4: phasePower('c', 2),
    5: phaseVoltage('a', 0),
    6: phaseVoltage('b', 1),
    7: phaseVoltage('c', 2),
    8: reading(wholeLoad, 2.4, { path: 'dashboard.total_power', min: 0 }),
  },
  [families.mixer]: {
    2: reading(coolant, 41, { path: 'dashboard.coolant.value' }),
    3: { ...setpoint, path: 'settings.coolant.setpoint', usualValue: 45 },
  },
  [families.boiler]: {
    2: reading(coolant, 60, { path: 'dashboard.heating.temperature' }),
    3: { ...setpoint, path: 'settings.coolant.setpoint', usualValue: 60 },
    4: reading(pressure, 1.8, { path: 'dashboard.heating.pressure', min: 0 }),
    5: reading(burner, 50, { path: 'dashboard.burner.modulation', ...percent }),
    6: reading(tank, 50, { path: 'dashboard.dhw.temperature' }),
  },
  [families.wallThermostat]: thermostat,
  [families.buderusModule]: {
    2: reading(outdoors, -4, { path: 'dashboard.outside.actual' }),
    3: reading(tank, 52, { path: 'dashboard.dhw.actual' }),
    4: reading(coolant, 58, { path: 'dashboard.supply.actual' }),
    5: reading(coolant, 45, { path: 'dashboard.return.actual' }),
    14: reading(room, 21.5, { path: 'dashboard.room.actual' }),
  },
  [families.heating]: { ...circuit, 2: reading(room, 21, { path: 'dashboard.actual' }) },
  [families.multiHeating]: {
    2: reading(coolant, 50, { path: 'dashboard.sensors.hydraulic_separator' }),
    3: { ...setpoint, path: 'dashboard.cascade.setpoint.value', usualValue: 55 },
  },
  [families.boilerCircuit]: circuit,
  [families.hotWaterCircuit]: { ...circuit, 2: reading(tank, 52, { path: 'dashboard.actual' }) },
  [families.mixingCircuit]: circuit,
  [families.directCircuit]: circuit,
};

const anyValue = reading(steady, 20);

export function lineOf(object: JsonMap, lineNumber: number): Line | undefined {
  const family = familyOf(object);
  // A sensor whose alarm limit is below zero is outdoors
  const hasFrostLimit = Number(valueIn(object, 'settings.notifications.min')) < 0;
  if (family === families.temperature && hasFrostLimit)
    return lineNumber === valueLine ? outdoorTemperature : undefined;
  const familyLines = linesByFamily[family];
  if (familyLines) return familyLines[lineNumber];
  return lineNumber === valueLine && valueIn(object, 'state.value') != null ? anyValue : undefined;
}

/** The numbers of the chart lines that an object has. */
export function linesOf(object: JsonMap): number[] {
  const familyLines = linesByFamily[familyOf(object)];
  if (familyLines) return [stateLine, ...Object.keys(familyLines).map(Number)];
  return lineOf(object, valueLine) ? [stateLine, valueLine] : [stateLine];
}

export const hasReading = (object: JsonMap, lineNumber: number) =>
  valueIn(object, lineOf(object, lineNumber)?.path ?? 'none') != null;

/** The lines of an object's chart that show settings. */
export const settingLinesOf = (object: JsonMap): Line[] =>
  Object.values(linesByFamily[familyOf(object)] ?? {}).filter(({ isSetting }) => isSetting);
