import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Json, JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { parseObjectRecord } from '../src/core/model/old/records/parse';
import { deviceFlag } from '../src/core/objects/old/deviceFlags';
import { Refusal } from './answers';
import { createCloud } from './createCloud';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function makeHome(...fixtures: string[]) {
  const home = createCloud(fixtures).account('otto@home.test', 'old')!.oldHome;
  const read = (id: number, path: string) => valueIn(home.get(id), path);
  /** Sends a command, and waits until records show its effect. */
  const runCommand = (command: string, id: number, params: JsonMap) => {
    home.runCommand(command, id, params);
    vi.advanceTimersByTime(3000);
  };
  const refuses = (command: string, id: number, params: JsonMap) => {
    try {
      home.runCommand(command, id, params);
    } catch (error) {
      if (error instanceof Refusal) return true;
      throw error;
    }
    return false;
  };
  return { home, read, runCommand, refuses };
}

const sensor = 'send_parameters_to_3x_sensor';
const circuit = 'set_prog_therm';
const zone = (number: number, raraz: number, end: number) => ({ number, raraz, price: 5, end });

test.each<[string, number, JsonMap, JsonMap]>([
  [sensor, 11_001, { pm_min: 18 }, { pm_min: '18' }],
  [sensor, 11_011, { sensor_cold_side_conf: { channel_num: '3' } }, { sensor_cold_side_conf: { channel_num: 3 } }],
  [sensor, 11_007, { device_master: { auto: false, id: 11_060 } }, { device_master: { auto: false, id: 11_001 } }],
  ['send_device_state', 11_040, { delay: '120' }, { delay: 120 }],
  ['send_device_state', 11_040, { state: true, delay: 120 }, { state: false, delay: 120 }],
  ['set_counter', 11_050, { phase_b: { min: 10 } }, { phase_b: { lowest: 10 } }],
  ['set_counter', 11_050, { tariffs: [zone(1, 420, 1380), zone(2, 1380, 420)] }, { tariffs: [zone(1, 420, 1380)] }],
  [sensor, 11_001, { pm_max: 25 }, { colour: 'red' }],
  [circuit, 12_011, { conf_comfort: { value: 22 } }, { conf_comfort: 22 }],
  [circuit, 12_011, { heat_request_v1: { mode: 2 } }, { heat_request: { mode: 2 } }],
  [circuit, 12_020, { heat_request: { mode: 2 } }, { heat_request_v1: { mode: 2 } }],
  [circuit, 12_010, { air_sensors_group: { sensor0: 12_040 } }, { air_sensors_group: { sensor0: 12_034 } }],
  [
    circuit,
    10_001,
    { cascade_params: { list: [{ object_id: 13_021, rotation: true }] } },
    { cascade_params: [13_021] },
  ],
  ['set_mixer', 13_001, { config_value: 47 }, { value: 47 }],
  ['set_mixer', 13_002, { control: { regulation: false } }, { config_regulation: false }],
  ['set_thermostat_modbus', 3105, { second_prog_therm_id: 13_020 }, { second_prog_therm_id: 3101 }],
  ['set_pwm_adapter', 13_003, { vendor_id: 5 }, { vendor: 5 }],
  ['send_opentherm_program_3x_system', 13_010, { room_temperature: -2 }, { room_temperature: 13_010 }],
  ['send_heating_program_3x_system', 3201, { id_pump_device: '12035' }, { id_pump_device: 12_035 }],
  ['send_shcedule_program_3x_system', 12_003, { pau_shedl_time: Array(336).fill(1) }, { pau_shedl_time: [1] }],
])('%s to %i takes %j, not %j', (command, id, good, bad) => {
  const { refuses } = makeHome('devices', 'heating', 'programmes');
  expect([refuses(command, id, good), refuses(command, id, bad)]).toEqual([false, true]);
});

test('an output switches itself off, unless it is switched again in the meantime', () => {
  const { read, runCommand } = makeHome('devices');
  const states: (Json | undefined)[] = [];
  const observeState = (after: number) => {
    vi.advanceTimersByTime(after);
    states.push(read(11_040, 'state.state.val'));
  };
  runCommand('send_device_state', 11_040, { state: true, delay: 10 });
  observeState(0);
  observeState(12_000);
  runCommand('send_device_state', 11_040, { state: true, delay: 10 });
  runCommand('send_device_state', 11_040, { state: true });
  observeState(20_000);
  expect(states).toEqual([31, 30, 31]);
});

test('a sensor applies its settings, and its reading changes', () => {
  const { read, runCommand } = makeHome('devices');
  const values = [0, 1, 2].map(() => {
    vi.advanceTimersByTime(150_000);
    return Number(read(11_001, 'state.value.val'));
  });
  expect(new Set(values).size).toBeGreaterThan(1);
  runCommand(sensor, 11_001, { correction: 20 });
  vi.advanceTimersByTime(3000);
  expect(read(11_001, 'state.value.val')).toBeGreaterThan(40);
  expect(read(11_001, 'lk.state')).toBe(1);
});

test('a record contains the current records of others, and a view-only object takes no command', () => {
  const { home, read, refuses } = makeHome('devices');
  home.set(11_043, 'config.name', 'Back gate');
  expect(read(11_070, 'config.device.config.name')).toBe('Back gate');
  home.remove(11_046);
  expect(read(11_061, 'lk.devices')).toMatchObject([{ id: 11_007, lk: { devices: [] } }]);
  expect(refuses(sensor, 11_008, { pm_min: 18 })).toBe(true);
});

test('a mixer takes new coefficients, and can return to the factory’s', () => {
  const { read, runCommand } = makeHome('heating');
  runCommand('set_mixer', 13_001, { pid: { xp: 3 } });
  expect([read(13_001, 'config.pid.xp'), read(13_002, 'config.pid.xp')]).toEqual([3, 25]);
  runCommand('set_mixer', 13_001, { config_pid: 'default' });
  expect(read(13_001, 'config.pid.xp')).toBe(25);
});

test('a circuit reaches the temperature of its mode, which the programme of all circuits can set, too', () => {
  const { home, read, runCommand } = makeHome('programmes');
  const wait = () => {
    for (let times = 0; times < 100; times++) {
      vi.advanceTimersByTime(3000);
      home.get(12_011);
    }
    return Math.round(Number(read(12_011, 'state.aim_value')));
  };
  runCommand(circuit, 12_011, { set_relative: 0 });
  expect(wait()).toBe(23);
  runCommand(circuit, 10_001, { mode: 1 });
  expect(wait()).toBe(18);
  runCommand(circuit, 10_001, { mode: 0 });
  wait();
  expect([12_011, 12_012].map((id) => read(id, 'config.mode'))).toEqual([0, 1]);
  runCommand(circuit, 10_001, { mode: 7 });
  wait();
  expect([12_011, 12_012].map((id) => read(id, 'state.aim_type'))).toEqual([2, 1]);
  runCommand(circuit, 10_001, { set_enable: false });
  expect([wait(), read(12_011, 'lk.state_name')]).toEqual([18, 'Off']);
  expect(read(10_001, 'config.wrapper_global_control_state')).toMatchObject({
    amount_circuits: 3,
    amount_enabled_circuits: 0,
  });
});

test('the water of a circuit cools down while its boiler has an error', () => {
  const { home, read } = makeHome('heating');
  for (let times = 0; times < 100; times++) {
    vi.advanceTimersByTime(3000);
    home.get(13_021);
  }
  expect([13_020, 13_021].map((id) => Number(read(id, 'state.aim_value')) > 40)).toEqual([true, false]);
});

test('a tank is next heated against legionella when its settings say', () => {
  vi.setSystemTime(Date.UTC(2027, 0, 3, 13));
  const { home, read, runCommand } = makeHome('programmes');
  const next = () => {
    vi.advanceTimersByTime(3000);
    home.get(12_012);
    return new Date(1000 * Number(read(12_012, 'config.antilegionella_next_launch'))).toISOString().slice(0, 16);
  };
  expect(next()).toBe('2027-01-10T03:00');
  runCommand(circuit, 12_012, { antilegionella_period_new: { week_day: 2, raraz_hour: 4 } });
  expect(next()).toBe('2027-01-05T04:00');
  runCommand(circuit, 12_012, { antilegionella_period_hours: 24 });
  expect(next()).toBe('2027-01-04T04:00');
});

test('a circuit that has just been added can be set', () => {
  const { home, read } = makeHome('programmes');
  home.put(20_000, 32778, 'New', 10_001);
  vi.advanceTimersByTime(3000);
  expect(read(20_000, 'config.conf_comfort.value')).toBe(23);
  expect(read(20_000, 'config.name')).toBe('New');
});

test('a cascade takes its new order, and thermostats contain the record of their circuit', () => {
  const { read, runCommand } = makeHome('heating', 'programmes');
  const list = [13_022, 13_020].map((id) => ({ object_id: id, rotation: id === 13_022 }));
  runCommand(circuit, 10_001, { cascade_params: { list } });
  vi.advanceTimersByTime(3000);
  expect(read(10_001, 'config.boiler_cascade.list')).toEqual([13_022, 13_020]);
  expect([13_020, 13_021, 13_022].map((id) => [read(id, 'config.in_cascade'), read(id, 'config.in_rotation')])).toEqual(
    [
      [true, false],
      [false, true],
      [true, true],
    ],
  );
  runCommand('set_thermostat', 13_030, { prog_therm_id: 13_020 });
  expect(read(13_030, 'config.prog_therm')).toMatchObject({ id: 13_020, name: 'First boiler', cloud_type: 32777 });
  runCommand('set_thermostat', 13_030, { prog_therm_id: -1 });
  expect(read(13_030, 'config.prog_therm')).toBeNull();
});

test('a boiler that stopped works again once its errors are reset', () => {
  const { read, runCommand } = makeHome('heating');
  expect([read(13_010, 'lk.state'), read(13_010, 'state.flame')]).toEqual([254, 0]);
  runCommand('send_opentherm_program_3x_system', 13_010, { reset_error: 1 });
  vi.advanceTimersByTime(3000);
  expect([read(13_010, 'lk.state'), read(13_010, 'state.channel_1')]).toEqual([5, 1]);
});

test('the journal of a boiler stays on', () => {
  const { home, runCommand } = makeHome('heating');
  runCommand('send_opentherm_program_3x_system', 13_010, { log: 1 });
  expect(deviceFlag(parseObjectRecord(home.get(13_010)!), 'journal')).toBe(true);
});

test('states are in the language of the browser, except those that users have named', () => {
  const { home, read } = makeHome('devices');
  const states = () => [11_040, 11_021, 3102].map((id) => read(id, 'lk.state_name'));
  expect(states()).toEqual(['Off', 'Closed', 'On']);
  home.language = 'ru';
  expect(states()).toEqual(['Выключено', 'Closed', 'Включено']);
});

test('a list can begin with alarms, or with devices without a connection', () => {
  const { home } = makeHome('devices');
  const firstOf = (sort: string, amount: number) =>
    home.list({ sort: [sort], object_type: [714, 1441, 6944, 7041], list_amount: amount }).list.map(({ name }) => name);
  expect(firstOf('alarm_first', 2)).toEqual(['Terrace window', 'Pump']);
  expect(firstOf('no_connection_first', 2)).toEqual(['Workshop door', 'Pump']);
});
