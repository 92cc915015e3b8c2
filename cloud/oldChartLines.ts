/*
 * Describes the chart lines that each object of the old cabinet has, and how sample values for
 * them arise. A line joins a usual value with a curve over time and object id. The small builders
 * set the style and its defaults, a table lists the lines by kind of object, and oldLinesOf picks
 * from them by the object's record. Lines are shared constants or built anew on a call, and hold
 * no state.
 */
import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { classicProgramme, isKind, type KindName } from '../src/core/model/old/kinds';
import {
  air,
  burner,
  coolant,
  type Curve,
  flame,
  hourOf,
  load,
  nightSetback,
  outdoors,
  pressure,
  room,
  steady,
  tank,
  wholeLoad,
} from './curves';
import { inputStates, oldStates, oldTypes, socketStates } from './oldCodes';

/** The old cabinet's styles of charts. */
export const styles = { line: 1, level: 2, states: 4 } as const;

/** A chart line of an object, with the number that the cloud gives it. */
export interface OldLine {
  /**
   * Unique within an object but not consecutive: a mixing unit has 3, 4, 5, 11 and 12.
   */
  index: number;
  style: (typeof styles)[keyof typeof styles];
  /** The path of the current value in the object's record. */
  path?: string;
  /**
   * A reading is this plus the curve: with 45 and a curve at -3, the chart shows 42.
   */
  usualValue: number;
  /** How far a value deviates from `usualValue`; for states, the state itself. */
  curve: Curve;
  unit: string;
  /** The state code for "on", of objects that are on or off. */
  onState?: number;
}

/** From this type on, inputs have two states and no readings. */
const firstTwoStateType = 3000;

/** 1 while a sensor fails: ten minutes each morning. */
export const failureCurve: Curve = (time, id) => (Math.abs(hourOf(time) - 10 - (id % 5) / 5) < 1 / 12 ? 1 : 0);

/**
 * The unit falls back to degrees only when it is left out. An empty string stays empty, for
 * readings without a unit.
 */
const readingLine = (index: number, path: string, usualValue: number, curve: Curve, unit = '°'): OldLine => ({
  index,
  style: styles.line,
  path,
  usualValue,
  curve,
  unit,
});
/**
 * A target temperature, which follows the night setback rather than a measured curve.
 */
const settingLine = (index: number, path: string, usualValue: number): OldLine => ({
  index,
  style: styles.level,
  path,
  usualValue,
  curve: nightSetback,
  unit: '°',
});
/**
 * Here the curve returns the state code itself, so it isn't added to the usual value. The path is
 * undefined where no current value is read from the record.
 */
const stateLine = (index: number, path: string | undefined, usualValue: number, curve: Curve): OldLine => ({
  index,
  style: styles.states,
  path,
  usualValue,
  curve,
  unit: '',
});
const constantly =
  (state: number): Curve =>
  () =>
    state;
/**
 * Night runs over midnight, hence "or" between the two limits. At 5:59 the result is the night's
 * value, at 6:00 the day's, and from 23:00 the night's again.
 */
const nightAndDay =
  (night: number, day: number): Curve =>
  (time) =>
    hourOf(time) < 6 || hourOf(time) >= 23 ? night : day;

/** 1 while the house is armed, during working hours. */
const duringWork: Curve = (time) => (hourOf(time) >= 8.2 && hourOf(time) < 17.6 ? 1 : 0);

const heatingLines = [
  stateLine(1, 'state.mode_effective', 3, nightAndDay(1, 3)),
  stateLine(3, 'state.state', 20, nightAndDay(28, 20)),
  settingLine(5, 'state.value', 23),
  readingLine(7, 'state.agent_value', 45, coolant),
  readingLine(9, 'state.agent_value', 45, coolant),
  readingLine(11, 'state.air_value', 21, room),
  stateLine(12, undefined, 0, failureCurve),
  readingLine(13, 'state.out_value', -4, outdoors),
  stateLine(15, 'state.heating', 1, flame),
  stateLine(17, undefined, 1, nightAndDay(0, 1)),
];

/** The path of the reading in a sensor's record. */
export const readingPath = 'state.value.val';
/**
 * An omitted unit arrives as undefined and so becomes degrees in readingLine. The usual value is
 * 20 whatever the sensor measures.
 */
const sensorLines = (curve: Curve, unit?: string) => [readingLine(1, readingPath, 20, curve, unit)];

/**
 * The first entry whose kind matches is used, so order matters if an object can match several.
 * Some curves are tied together to stay plausible: the boiler's hot water flows, at 7 l, only
 * while the tank is more than 6 below its usual value, and the mixer's first line shows a failure
 * only while there is no flame. The counter's phases B and C use the load curve of the next two
 * ids, so that the three phases differ.
 */
const linesByKind: readonly (readonly [KindName, readonly OldLine[]])[] = [
  [
    'boilerAdapter',
    [
      stateLine(1, 'state.flame', 0, flame),
      readingLine(2, 'state.coolant_temperature', 55, coolant),
      readingLine(3, 'state.hot_water_supply_temperature', 50, tank),
      readingLine(4, 'state.hot_water_supply_expense', 0, (time, id) => (tank(time, id) < -6 ? 7 : 0), 'l'),
      readingLine(5, 'state.pressure', 1.6, pressure, 'bar'),
      settingLine(6, 'config.value', 60),
      stateLine(9, undefined, 0, failureCurve),
    ],
  ],
  [
    'mixer',
    [
      stateLine(1, undefined, 0, (time, id) => (flame(time, id) ? 0 : failureCurve(time, id))),
      stateLine(2, undefined, 0, flame),
      stateLine(3, undefined, 2, constantly(2)),
      settingLine(4, 'config.value', 45),
      readingLine(5, 'state.agent_value', 42, coolant),
      readingLine(7, 'state.p', 12, burner, ''),
      readingLine(8, 'state.i', 30, steady, ''),
      readingLine(9, 'state.d', 2, steady, ''),
      readingLine(10, 'state.sum', 44, burner, ''),
    ],
  ],
  [
    'mixingUnit',
    [
      stateLine(3, undefined, 2, constantly(2)),
      settingLine(4, 'config.value', 45),
      readingLine(5, 'state.agent_value', 42, coolant),
      readingLine(11, 'state.output_percent', 55, burner, '%'),
      readingLine(12, 'state.feedback_percent', 54, burner, '%'),
    ],
  ],
  [
    'pwmAdapter',
    [
      readingLine(1, 'state.output', 55, burner, '%'),
      readingLine(2, 'state.input', 400, burner, 'W'),
      stateLine(3, 'state.state.val', 1, constantly(1)),
      stateLine(7, undefined, 0, failureCurve),
    ],
  ],
  [
    'voltageAdapter',
    [
      readingLine(1, 'state.output', 55, burner, '%'),
      readingLine(2, 'state.input', 400, burner, 'W'),
      stateLine(3, 'state.state.val', 1, constantly(1)),
      readingLine(4, 'state.output', 55, burner, '%'),
    ],
  ],
  [
    'counter',
    [
      readingLine(1, 'state.total_power_value', 2.4, wholeLoad, 'kWh'),
      readingLine(2, 'state.phase_a.power_value', 0.9, load, 'kW'),
      readingLine(3, 'state.phase_b.power_value', 0.8, (time, id) => load(time, id + 1), 'kW'),
      readingLine(4, 'state.phase_c.power_value', 0.7, (time, id) => load(time, id + 2), 'kW'),
      readingLine(5, 'state.total_power_value', 2.4, wholeLoad, 'kW'),
    ],
  ],
  ['humiditySensor', sensorLines(air, '%')],
  ['temperatureSensor', sensorLines(room)],
  ['thermostat', sensorLines(room)],
  ['modbusThermostat', sensorLines(room)],
  ['batterySensor', sensorLines(steady, '%')],
  ['analogSensor', sensorLines(steady, '')],
  ['carbonMonoxideSensor', sensorLines(steady, 'ppm')],
  ['measuringBlock', sensorLines(steady, '')],
  ['buderusAdapter', [readingLine(3, 'state.supply_temperature.actual_celsius', 56, coolant)]],
  ['heating', heatingLines],
  ['security', [stateLine(1, 'config.flags.security_active', 0, duringWork)]],
];

/**
 * Takes hours as decimals, so 22.6 is 22:36. The start belongs to a range and the end doesn't. A
 * range over midnight would never match and has to be given as two.
 */
const isBetween = (time: number, ...hours: (readonly [from: number, to: number])[]) =>
  hours.some(([from, to]) => hourOf(time) >= from && hourOf(time) < to);
/**
 * On in the morning and in the evening, at starts that vary with the id. For id 7 these are 6.75
 * and 17.9, so it is on from 6:45 to 8:00 and from 17:54 to 22:36.
 */
const outputLine = (off: number, on: number): OldLine => ({
  ...stateLine(1, 'state.state.val', off, (time, id) =>
    isBetween(time, [6.5 + (id % 3) / 4, 8], [17.5 + (id % 5) / 5, 22.6]) ? on : off,
  ),
  onState: on,
});
/**
 * Opens briefly four times a day. For id 7 the second time is from 8:18 to 8:30 and the last from
 * 18:00 to 18:12. The second start is at most 8.3, so that range is never empty.
 */
const contactLine = (closed: number, open: number): OldLine => ({
  ...stateLine(1, 'state.state.val', closed, (time, id) =>
    isBetween(time, [7.5, 7.6], [8 + (id % 4) / 10, 8.5], [13, 13.1], [18, 18.1 + (id % 3) / 10]) ? open : closed,
  ),
  onState: open,
});
const signalLine = readingLine(1, 'state.level', 70, (time, id) => 12 * steady(time, id), '%');

/**
 * Chooses the lines of an object by its record. The special cases come before the table because
 * they depend on more than the kind, or need the codes for on and off. An object that matches
 * nothing gets an empty list.
 */
export function oldLinesOf(record: JsonMap): readonly OldLine[] {
  const object = { json: record };
  // A value that is undefined becomes NaN, which fails each comparison below, so such an object
  // falls through to the table.
  const numberAt = (path: string) => Number(valueIn(record, path));
  if (record.cloud_type === classicProgramme) return [settingLine(1, 'config.pau_therm_value', 21)];
  if (record.cloud_type === oldTypes.wirelessSocket) return [outputLine(socketStates.off, socketStates.on)];
  if (isKind(object, 'actuator')) return [outputLine(oldStates.off, oldStates.on)];
  if (isKind(object, 'discreteSensor')) return [contactLine(oldStates.normal, oldStates.alarm)];
  // Measuring blocks below this limit, or without a type, go on to the table and get a plain
  // reading.
  if (isKind(object, 'measuringBlock') && numberAt('info.type.system_type') >= firstTwoStateType)
    return [contactLine(inputStates.closed, inputStates.open)];
  if (isKind(object, 'link')) return [signalLine];
  // A sensor that measures frost is outdoors
  if (isKind(object, 'temperatureSensor') && numberAt('state.value.val') < 0) return sensorLines(outdoors);
  const lines = linesByKind.find(([kind]) => isKind(object, kind))?.[1] ?? [];
  const hasPhases = valueIn(record, 'state.phase_b') !== undefined;
  return isKind(object, 'counter') && !hasPhases ? lines.filter(({ index }) => index !== 3 && index !== 4) : lines;
}
