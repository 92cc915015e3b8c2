import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import {
  air,
  burner,
  coolant,
  type Curve,
  dayOf,
  hourOf,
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

/** A line of a type's chart: its current value, and the curve of its history. */
export interface Line {
  path: string;
  /** The value if the object has none. */
  usual: number;
  curve: Curve;
  /** A setting, not a reading: it holds until somebody changes it. */
  isSet?: boolean;
  most?: number;
  least?: number;
}

const measured = (curve: Curve, usual: number, more?: Partial<Line>): Line => ({
  path: 'state.value',
  usual,
  curve,
  ...more,
});
const setpoint: Line = { path: 'dashboard.setpoint.value', usual: 21, curve: nightSetback, isSet: true };
const percent = { least: 0, most: 100 };

const street = measured(outdoors, -3);
const thermostat = { 2: measured(room, 22), 3: setpoint };
const circuit = {
  2: measured(coolant, 45, { path: 'dashboard.actual' }),
  3: setpoint,
  4: measured(coolant, 48, { path: 'dashboard.sensors.coolant_mixer' }),
};
const phase = (name: string, at: number): Line[] => [
  measured((time, id) => load(time, id + at), 0.8, { path: `dashboard.phases.${name}.power`, least: 0 }),
  measured((time, id) => voltage(time, id + at), 229, { path: `dashboard.phases.${name}.voltage` }),
];
const [a, b, c] = [phase('a', 0), phase('b', 1), phase('c', 2)];

/** Chart lines by family of types, then by number. Line 1 is always the state. */
const lines: Readonly<Record<number, Readonly<Record<number, Line>>>> = {
  0x1002: { 2: measured(steady, 90, percent) },
  0x100b: { 2: measured(pressure, 2, { least: 0 }) },
  0x100c: { 2: measured(room, 21) },
  0x100d: { 2: measured(air, 50, percent) },
  0x1012: thermostat,
  0x1018: {
    2: a![0]!,
    3: b![0]!,
    4: c![0]!,
    5: a![1]!,
    6: b![1]!,
    7: c![1]!,
    8: measured(wholeLoad, 2.4, { path: 'dashboard.total_power', least: 0 }),
  },
  0x101a: {
    2: measured(coolant, 41, { path: 'dashboard.coolant.value' }),
    3: { ...setpoint, path: 'settings.coolant.setpoint', usual: 45 },
  },
  0x1024: {
    2: measured(coolant, 60, { path: 'dashboard.heating.temperature' }),
    3: { ...setpoint, path: 'settings.coolant.setpoint', usual: 60 },
    4: measured(pressure, 1.8, { path: 'dashboard.heating.pressure', least: 0 }),
    5: measured(burner, 50, { path: 'dashboard.burner.modulation', ...percent }),
    6: measured(tank, 50, { path: 'dashboard.dhw.temperature' }),
  },
  0x1026: thermostat,
  0x1028: {
    2: measured(outdoors, -4, { path: 'dashboard.outside.actual' }),
    3: measured(tank, 52, { path: 'dashboard.dhw.actual' }),
    4: measured(coolant, 58, { path: 'dashboard.supply.actual' }),
    5: measured(coolant, 45, { path: 'dashboard.return.actual' }),
    14: measured(room, 21.5, { path: 'dashboard.room.actual' }),
  },
  0x2005: { ...circuit, 2: measured(room, 21, { path: 'dashboard.actual' }) },
  0x2006: {
    2: measured(coolant, 50, { path: 'dashboard.sensors.hydraulic_separator' }),
    3: { ...setpoint, path: 'dashboard.cascade.setpoint.value', usual: 55 },
  },
  0x2007: circuit,
  0x2008: { ...circuit, 2: measured(tank, 52, { path: 'dashboard.actual' }) },
  0x2009: circuit,
  0x200a: circuit,
};

const anyValue = measured(steady, 20);
const familyOf = (object: JsonMap) => Number(object.type) >> 12;

export function lineOf(object: JsonMap, line: number): Line | undefined {
  const family = familyOf(object);
  // A sensor whose alarm limit is below zero is outdoors
  if (family === 0x100c && Number(valueIn(object, 'settings.notifications.min')) < 0) return { 2: street }[line];
  const known = lines[family];
  return known ? known[line] : line === 2 && valueIn(object, 'state.value') != null ? anyValue : undefined;
}

/** The numbers of the chart lines that an object has. */
export const linesOf = (object: JsonMap): number[] => [
  1,
  ...(familyOf(object) in lines ? Object.keys(lines[familyOf(object)]!).map(Number) : lineOf(object, 2) ? [2] : []),
];

export const hasReading = (object: JsonMap, line: number) =>
  valueIn(object, lineOf(object, line)?.path ?? 'none') != null;

/** The lines of an object's chart that show settings. */
export const setLinesOf = (object: JsonMap): Line[] =>
  Object.values(lines[familyOf(object)] ?? {}).filter(({ isSet }) => isSet);

/** A state that an object has from one hour of the day to another. */
type Episode = readonly [state: number, from: number, to: number];

/** Stands for many changes within a minute. */
export const often = -1;

const lost = 0;
const families = (numbers: readonly number[], day: readonly Episode[]) =>
  numbers.map((family): [number, readonly Episode[]] => [family, day]);

/** How states differ from the usual one in the course of a day, by family. */
const days: ReadonlyMap<number, readonly Episode[]> = new Map([
  // Each night a controller is offline for an hour, and all of its devices with it
  ...families([0x1001], [[lost, 3, 4]]),
  ...families([0x1005, 0x100a], [[10, 7.6, 7.7], [10, 8.2, 8.25], [10, 13, 13.1], [10, 18.1, 18.3]]), // prettier-ignore
  ...families([0x1008], [[8, 7, 7.1], [often, 7.5, 7.8], [8, 13, 13.1], [often, 18.5, 18.8], [8, 21.5, 21.6]]), // prettier-ignore
  ...families([0x1014, 0x1016], [[5, 6.5, 8.1], [6, 8.1, 17.6], [5, 17.6, 22.8], [6, 22.8, 30.5]]), // prettier-ignore
  ...families([0x1017], [[11, 6, 6.5], [12, 6.5, 20], [11, 20, 20.5], [12, 20.5, 30]]), // prettier-ignore
  ...families([0x101a], [[24, 1, 5.5]]),
  ...families([0x1024], [[29, 0.5, 5.5], [27, 7.2, 7.8], [29, 13, 14.5], [27, 20.8, 21.5]]), // prettier-ignore
  ...families(
    [0x2006],
    [
      [37, 0.5, 5.5],
      [37, 13, 14.5],
    ],
  ),
  ...families(
    [0x2007],
    [
      [37, 0.5, 5.5],
      [37, 13, 14.5],
    ],
  ),
  ...families(
    [0x2008],
    [
      [50, 7.5, 8.2],
      [50, 21, 22],
    ],
  ),
  ...families(
    [0x2005, 0x2009, 0x200a],
    [
      [39, 0.1, 5.8],
      [46, 7.2, 7.8],
      [46, 20.8, 21.5],
    ],
  ),
]);

/** Objects of other families are offline for some minutes, twice a day. */
const usualDay: readonly Episode[] = [[lost, 10.1, 10.3], [lost, 16.6, 16.7]]; // prettier-ignore

/** The state of an object by its daily schedule, or undefined for the usual one. Hours vary from day to day. */
export function habitAt(object: JsonMap, time: number): number | undefined {
  const hour = hourOf(time);
  const shift = 0.4 * Math.sin(dayOf(time) * 7 + Number(object.id));
  const found = (days.get(familyOf(object)) ?? usualDay).find(
    ([, from, to]) => (hour >= from + shift && hour < to + shift) || hour + 24 < to + shift,
  );
  return found?.[0];
}
