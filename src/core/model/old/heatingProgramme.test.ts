/*
 * Checks heating programmes together with the controller rules they depend on. Small records are
 * built with just the keys a case needs, first for firmware and features, then for modes,
 * settings, locks and texts. The same settings are read from and written to different names
 * depending on the firmware, so several cases run one configuration against two versions.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import {
  controllerGenerationOf,
  hasAutomaticModes,
  hasFeature,
  isFirmwareAtLeast,
  isLockedByProgramme,
} from './controller';
import {
  antilegionellaNextLaunchText,
  circuitValues,
  heatingModeOf,
  effectiveMode,
  presetMode,
  sensorGroupNames,
  setpointExplanation,
} from './heatingProgramme';
import { programmeChange, settingOf } from './programmeSettings';
import { namedRecord, ObjectRecord } from './records/objectRecord';
import { HeatingProgrammeRecord } from './records/programmes';

const flint = 0x40;
/**
 * Without a firmware time the record counts as built now, so a feature that its generation has at
 * all is present.
 */
const on = (model: number, firmware: JsonMap = {}) => new ObjectRecord({ system_info_dev: model, ...firmware });
const dated = (model: number, seconds: number) => on(model, { system_vermain_ts: seconds });

// Parts are compared as numbers, so 10 is above 6, which a comparison of text would get wrong. A
// version with fewer than three parts or with a part that isn't a number fails, and a fourth part
// is ignored when three are wanted.
test.each([
  ['2.6.12', '2.6.12', true],
  ['2.6.12', '2.6.13', false],
  ['2.10.0', '2.6.12', true],
  ['2.6.12.7', '2.6.12', true],
  ['2.6', '2.0.0', false],
  ['2.6.x', '2.0.0', false],
])('firmware %s against %s: %s', (own, wanted, holds) => {
  expect(isFirmwareAtLeast(on(flint, { system_vermain: own }), wanted)).toBe(holds);
  // The last generation passes before its version is read, so even "2.6.x" holds here.
  expect(isFirmwareAtLeast(on(0x50, { system_vermain: own }), wanted)).toBe(true);
});

test('features come with a generation, or with its firmware', () => {
  expect([0x33, 112, 5].map((model) => controllerGenerationOf(on(model)))).toEqual(['Dune', 'Nova', undefined]);
  expect([1694083503, 1694083502].map((time) => hasFeature(dated(flint, time), 'heatRequests'))).toEqual([true, false]);
  // The limit is midnight in local time, as in the feature table, and must be exceeded: midnight
  // itself fails and one second later passes.
  const midnight = new Date(2023, 8, 7).getTime() / 1000;
  expect([midnight, midnight + 1].map((time) => hasFeature(dated(flint, time), 'extendedCircuits'))).toEqual([
    false,
    true,
  ]);
  expect([hasFeature(on(0x33), 'warmPeriod'), hasFeature(on(0x33), 'heatRequests')]).toEqual([true, false]);
  expect([0x50, 0x70, flint, 0x33].map((model) => hasAutomaticModes(on(model)))).toEqual([false, true, true, false]);
});

const programme = (config: JsonMap, more: JsonMap = {}) => new ObjectRecord({ config, ...more });

// The mode in force depends on the configured mode as well as the effective code: code 3 gives
// Comfort with mode 5 but Economy with mode 6. An unknown mode such as 77 has no name, yet the
// mode in force is still found.
test.each([
  [{ mode: 1, auto_mode_conf: { control_mode: 1 } }, 2, 'OnRequest', 'Standart'],
  [{ mode: 1 }, 2, 'Economy', 'Economy'],
  [{ mode: 5 }, 3, 'Schedule', 'Comfort'],
  [{ mode: 5 }, null, 'Schedule', 'OwnValue'],
  [{ mode: 8 }, 7, 'OnRequest', 'Disabled'],
  [{ mode: 6 }, 3, 'Mixed', 'Economy'],
  [{}, 3, 'OwnValue', 'OwnValue'],
  [{ mode: 77 }, 3, undefined, 'Economy'],
])('%j with %j in force: %s, %s', (config, effective, mode, inForce) => {
  const circuit = programme(config as JsonMap, { state: { mode_effective: effective } });
  expect([heatingModeOf(circuit), effectiveMode(circuit)]).toEqual([mode, inForce]);
});

test('an older programme shows the first preset that equals its temperature', () => {
  // Economy and standard share 18 degrees, so the order in which presets are tried decides the
  // first result below.
  const presets = { pau_therm_pre_eco: 18, pau_therm_pre_std: 18, pau_therm_pre_comf: 22 };
  const mode = (config: JsonMap) =>
    presetMode(new HeatingProgrammeRecord({ config: { ...presets, ...config } }), 'Mixed');
  expect(mode({ pau_therm_value: 18 })).toBe('Economy');
  expect(mode({ pau_therm_value: 22 })).toBe('Comfort');
  // No preset equals 25, so the mode passed in as the second argument comes back.
  expect(mode({ pau_therm_value: 25 })).toBe('Mixed');
  // Control by schedule wins over an equal temperature, and the flag is also understood as the
  // text "true".
  expect(mode({ pau_therm_value: 18, flags: { control_from_schedule: 'true' } })).toBe('Schedule');
});

test('settings are read and sent under the names that the controller knows', () => {
  // The two weekdays differ, so the result tells which key was read: 3 under firmware 2.4.9, 5
  // under 2.6.12.
  const config = { antilegionella_period: { week_day: 3 }, antilegionella_period_new: { week_day: 5 } };
  const old = programme(config, { system_vermain: '2.4.9' });
  const current = programme(config, { system_vermain: '2.6.12' });
  expect([old, current].map((record) => settingOf(record, 'antilegionella_period.week_day'))).toEqual([3, 5]);
  expect(settingOf(old, 'antilegionella_period.max_worktime_minutes')).toBe(1);

  const pump = new ObjectRecord({ id: 7, cloud_type: 7041 });
  const changes = {
    pump_runout_seconds: 30,
    'flags.active': false,
    'antilegionella_period.week_day': 1,
    'heat_request.mode': 2,
    'heat_request.receiver': pump,
    pump_device: namedRecord('', 254),
    crash_device: null,
  };
  // The values are keyed by their path in the record and hold the chosen device's JSON or id,
  // while the params are nested and carry the controller's own names. There a device becomes its
  // id, 254 becomes -2 and no device becomes -1.
  expect(programmeChange(current, changes)).toEqual({
    values: {
      'config.pump_runout_seconds': 30,
      'config.flags.active': false,
      'config.antilegionella_period_new.week_day': 1,
      'config.heat_request.mode': 2,
      'config.heat_request.receiver': pump.json,
      'config.pump_device': 254,
      'config.crash_device': null,
    },
    params: {
      pump_runout_sec: 30,
      flags: { active: false },
      antilegionella_period_new: { week_day: 1 },
      heat_request_v1: { mode: 2, receiver: 7 },
      pump_device_id: -2,
      crash_device_id: -1,
    },
  });
  // The older firmware gets the same change without the "_v1" suffix.
  expect(programmeChange(old, { 'heat_request.mode': 2 }).params).toEqual({ heat_request: { mode: 2 } });
});

// A lock needs both the flag and the id of the programme, so the last device, with an empty state,
// is never locked. With a date, the 0x32 controller drops out despite its newer firmware, because
// its generation isn't among the later ones.
test('a programme locks its devices, on some controllers only with newer firmware', () => {
  const since = new Date(2022, 10, 1);
  const held = { lk: { control_locked: true }, state: { block_local_id: 7 } };
  const [before, after] = [-60, 60].map((more) => ({ ...held, system_vermain_ts: since.getTime() / 1000 + more }));
  const devices = [on(flint, after), on(flint, before), on(0x32, after), on(flint, { ...after, state: {} })];
  expect(devices.map((device) => isLockedByProgramme(device))).toEqual([true, true, true, false]);
  expect(devices.map((device) => isLockedByProgramme(device, since))).toEqual([true, false, false, false]);
});

test('a circuit explains its values', () => {
  const circuit = (state: JsonMap) => programme({}, { state });
  expect([0, 9, 12].map((code) => setpointExplanation(circuit({ setpoint_description: code })))).toEqual([
    undefined,
    'Уставки нет поскольку контур временно отключен по приоритету ГВС ',
    undefined,
  ]);
  const labels = [2, 42, null].map((aim_type) => circuitValues(circuit({ aim_type })).targetLabel);
  expect(labels).toEqual(['Цель в воздухе', 'Цель', '']);
  // The names mislead: "value" is the target, and "aim_value" is the current reading.
  expect(circuitValues(circuit({ value: 55, aim_value: 48.5 }))).toMatchObject({ target: 55, current: 48.5 });
  const sensors = { sensor0: { name: 'A' }, sensor1: { name: 'B' } };
  expect(sensorGroupNames(programme({ air_sensors_group: sensors }), 'air_sensors_group')).toBe('A , B');
});

test('shows the next anti-legionella heating on a 24-hour clock', () => {
  const launch = Date.UTC(2026, 2, 1, 14, 5) / 1000;
  const text = (time: number) => antilegionellaNextLaunchText(programme({ antilegionella_next_launch: time }));
  // Neither -1 nor a time beyond the range of Date gives a text; 1e15 seconds are 1e18
  // milliseconds, and Date ends at 8.64e15.
  expect([launch, -1, 1e15].map(text)).toEqual(['01.03.2026 14:05', '', '']);
});
