/*
 * Decides which chart lines an object of the old cabinet has and how their values run over the
 * day. Each line joins a number, a style and a unit with a usual value and a curve, a function of
 * time and object id. `oldLinesOf` is the way in: it first tests a record for special cases, whose
 * lines depend on its type or current reading, and then looks its kind up in a table. The id
 * shifts several curves, so that similar objects don't change in step.
 */
import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { isKind, type KindName } from '../src/core/model/kinds';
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

/** The old cabinet's styles of charts. */
export const styles = { line: 1, level: 2, states: 4 } as const;

/** A chart line of an object, with the number that the cloud gives it. */
export interface OldLine {
  /**
   * Unique within one object but not consecutive. `oldLinesOf` also picks out a counter's phases
   * by it, so renumbering those lines affects that filter.
   */
  index: number;
  style: (typeof styles)[keyof typeof styles];
  /** The path of the current value in the object's record. */
  path?: string;
  /**
   * The middle around which a numeric line moves. For states the curve gives the whole code, so
   * nothing is added to this.
   */
  usual: number;
  /** How far a value deviates from `usual`; for states, the state itself. */
  curve: Curve;
  unit: string;
  /** The state code for "on", of objects that are on or off. */
  on?: number;
}

const classicProgramme = 32770;
const wirelessSocket = 6944;
/** From this type on, inputs have two states and no readings. */
const firstTwoStateType = 3000;

/** 1 while a sensor fails: ten minutes each morning. */
export const fails: Curve = (time, id) => (Math.abs(hourOf(time) - 10 - (id % 5) / 5) < 1 / 12 ? 1 : 0);

/**
 * Puts `state.` before the path. Lines whose value lies elsewhere have to replace `path`
 * afterwards, as `level` and `sensor` do.
 */
const line = (index: number, path: string, usual: number, curve: Curve, unit = '°'): OldLine => ({
  index,
  style: styles.line,
  path: `state.${path}`,
  usual,
  curve,
  unit,
});
/**
 * Takes the full path, unlike `line`: `config.value` and `state.value` are both in use.
 */
const level = (index: number, path: string, usual: number): OldLine => ({
  ...line(index, '', usual, nightSetback),
  style: styles.level,
  path,
});
/**
 * Without a path, `&&` keeps `undefined` instead of making the text "state.undefined"; such a line
 * has no current value in the record.
 */
const states = (index: number, path: string | undefined, usual: number, curve: Curve): OldLine => ({
  index,
  style: styles.states,
  path: path && `state.${path}`,
  usual,
  curve,
  unit: '',
});
const always =
  (state: number): Curve =>
  () =>
    state;
/**
 * Night runs from 23:00 up to but not including 6:00. It crosses midnight, hence the "or".
 */
const atNight =
  (night: number, day: number): Curve =>
  (time) =>
    hourOf(time) < 6 || hourOf(time) >= 23 ? night : day;

/** 1 while the house is armed, during working hours. */
const atWork: Curve = (time) => (hourOf(time) >= 8.2 && hourOf(time) < 17.6 ? 1 : 0);

const heating = [
  states(1, 'mode_effective', 3, atNight(1, 3)),
  states(3, 'state', 20, atNight(28, 20)),
  level(5, 'state.value', 23),
  line(7, 'agent_value', 45, coolant),
  line(9, 'agent_value', 45, coolant),
  line(11, 'air_value', 21, room),
  states(12, undefined, 0, fails),
  line(13, 'out_value', -4, outdoors),
  states(15, 'heating', 1, flame),
  states(17, undefined, 1, atNight(0, 1)),
];

/** The path of the reading in a sensor's record. */
export const readingPath = 'state.value.val';
/**
 * A sensor's reading lies one level deeper than `line` would put it, so the path is replaced.
 */
const sensor = (curve: Curve, unit = '°') => [{ ...line(1, '', 20, curve, unit), path: readingPath }];

/**
 * The first pair whose kind matches wins, so order matters if a record is of several kinds. A
 * counter's phases pass shifted ids to `load` to differ from each other; their usual values 0.9,
 * 0.8 and 0.7 add up to the total's 2.4.
 */
const charts: readonly (readonly [KindName, readonly OldLine[]])[] = [
  [
    'boilerAdapter',
    [
      states(1, 'flame', 0, flame),
      line(2, 'coolant_temperature', 55, coolant),
      line(3, 'hot_water_supply_temperature', 50, tank),
      line(4, 'hot_water_supply_expense', 0, (time, id) => (tank(time, id) < -6 ? 7 : 0), 'l'),
      line(5, 'pressure', 1.6, pressure, 'bar'),
      level(6, 'config.value', 60),
      states(9, undefined, 0, fails),
    ],
  ],
  [
    'mixer',
    [
      states(1, undefined, 0, (time, id) => (flame(time, id) ? 0 : fails(time, id))),
      states(2, undefined, 0, flame),
      states(3, undefined, 2, always(2)),
      level(4, 'config.value', 45),
      line(5, 'agent_value', 42, coolant),
      line(7, 'p', 12, burner, ''),
      line(8, 'i', 30, steady, ''),
      line(9, 'd', 2, steady, ''),
      line(10, 'sum', 44, burner, ''),
    ],
  ],
  [
    'mixingUnit',
    [
      states(3, undefined, 2, always(2)),
      level(4, 'config.value', 45),
      line(5, 'agent_value', 42, coolant),
      line(11, 'output_percent', 55, burner, '%'),
      line(12, 'feedback_percent', 54, burner, '%'),
    ],
  ],
  [
    'pwmAdapter',
    [
      line(1, 'output', 55, burner, '%'),
      line(2, 'input', 400, burner, 'W'),
      states(3, 'state.val', 1, always(1)),
      states(7, undefined, 0, fails),
    ],
  ],
  [
    'voltageAdapter',
    [
      line(1, 'output', 55, burner, '%'),
      line(2, 'input', 400, burner, 'W'),
      states(3, 'state.val', 1, always(1)),
      line(4, 'output', 55, burner, '%'),
    ],
  ],
  [
    'counter',
    [
      line(1, 'total_power_value', 2.4, wholeLoad, 'kWh'),
      line(2, 'phase_a.power_value', 0.9, load, 'kW'),
      line(3, 'phase_b.power_value', 0.8, (time, id) => load(time, id + 1), 'kW'),
      line(4, 'phase_c.power_value', 0.7, (time, id) => load(time, id + 2), 'kW'),
      line(5, 'total_power_value', 2.4, wholeLoad, 'kW'),
    ],
  ],
  ['humiditySensor', sensor(air, '%')],
  ['temperatureSensor', sensor(room)],
  ['thermostat', sensor(room)],
  ['modbusThermostat', sensor(room)],
  ['batterySensor', sensor(steady, '%')],
  ['analogSensor', sensor(steady, '')],
  ['carbonMonoxideSensor', sensor(steady, 'ppm')],
  ['measuringBlock', sensor(steady, '')],
  ['buderusAdapter', [line(3, 'supply_temperature.actual_celsius', 56, coolant)]],
  ['heating', heating],
  ['security', [{ ...states(1, undefined, 0, atWork), path: 'config.flags.security_active' }]],
];

/**
 * The start belongs to a range, the end doesn't. A range can't cross midnight, as no hour is both
 * after 23 and before 6.
 */
const between = (time: number, ...hours: (readonly [from: number, to: number])[]) =>
  hours.some(([from, to]) => hourOf(time) >= from && hourOf(time) < to);
/**
 * On in the morning and evening, with starts that depend on the id: object 7 is on from 6:45 to
 * 8:00 and from 17:54 to 22:36.
 */
const evenings = (off: number, on: number): OldLine => ({
  ...states(1, 'state.val', off, (time, id) =>
    between(time, [6.5 + (id % 3) / 4, 8], [17.5 + (id % 5) / 5, 22.6]) ? on : off,
  ),
  on,
});
/**
 * Four short openings a day. For object 7 they are 7:30 to 7:36, 8:18 to 8:30, 13:00 to 13:06 and
 * 18:00 to 18:12. The closed code comes first in the parameters, whichever number is greater.
 */
const openings = (closed: number, open: number): OldLine => ({
  ...states(1, 'state.val', closed, (time, id) =>
    between(time, [7.5, 7.6], [8 + (id % 4) / 10, 8.5], [13, 13.1], [18, 18.1 + (id % 3) / 10]) ? open : closed,
  ),
  on: open,
});
const signal = line(1, 'level', 70, (time, id) => 12 * steady(time, id), '%');

/**
 * The lines of an object, or an empty list if its kind has no charts. The early returns go before
 * the table, so they take precedence over an entry there.
 */
export function oldLinesOf(record: JsonMap): readonly OldLine[] {
  const object = { json: record };
  // A missing value becomes NaN, which fails both comparisons below, so such a record falls
  // through to the table.
  const at = (path: string) => Number(valueIn(record, path));
  if (record.cloud_type === classicProgramme) return [level(1, 'config.setpoint', 21)];
  // Tested before actuators, because a socket uses 3 and 4 where they use 30 and 31.
  if (record.cloud_type === wirelessSocket) return [evenings(3, 4)];
  if (isKind(object, 'actuator')) return [evenings(30, 31)];
  if (isKind(object, 'discreteSensor')) return [openings(5, 10)];
  // Contacts at a measuring block report 10 for closed and 9 for open, whereas 10 means an alarm
  // for the discrete sensors above.
  if (isKind(object, 'measuringBlock') && at('info.type.system_type') >= firstTwoStateType) return [openings(10, 9)];
  if (isKind(object, 'link')) return [signal];
  // A sensor that measures frost is outdoors
  if (isKind(object, 'temperatureSensor') && at('state.value.val') < 0) return sensor(outdoors);
  const found = charts.find(([kind]) => isKind(object, kind))?.[1] ?? [];
  const hasPhases = valueIn(record, 'state.phase_b') !== undefined;
  return isKind(object, 'counter') && !hasPhases ? found.filter(({ index }) => index !== 3 && index !== 4) : found;
}
