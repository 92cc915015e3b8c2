import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Json, JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { type OldCommands, oldCommandsOf } from './fixtures';
import { commands, otto, payloads } from './fixtures/shared';
import { Home } from './home';
import { number } from './oldEffects';
import { OldHome } from './oldHome';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A home, with a function that sends a command and waits until it is carried out. */
function houseWith(home = new Home()) {
  const results: Json[] = [];
  home.watch((event) => event.type === 'commandFinished' && results.push(event.code));
  const order = (objectId: number, code: number, payload: JsonMap = {}) => {
    home.runCommand({ objectId, code, payload });
    vi.advanceTimersByTime(1000);
  };
  const at = (id: number, path: string) => valueIn(home.objects.get(id), path);
  return { home, order, at, results };
}

test('the target is the temperature of the mode in force plus the shift', () => {
  const { order, at } = houseWith();
  order(652, 0, { settings: { standard: { setpoint: { value: 22 } } } });
  expect(at(652, 'dashboard.setpoint.value')).toBe(22);
  order(652, 44, { delta: 1 });
  order(652, 0, { settings: { standard: { setpoint: { value: 20 } } } });
  order(652, 0, { settings: { comfort: { setpoint: { value: 26 } } } });
  expect(at(652, 'dashboard.setpoint.value')).toBe(21);
});

test('circuits follow their mode, and the boiler burns while one of them heats', () => {
  const { order, at } = houseWith();
  const boiler = () => ['state.status', 'dashboard.burner.is_active'].map((path) => at(610, path));
  const radiators = () =>
    ['state.status', 'dashboard.heating', 'dashboard.coolant.circulation'].map((path) => at(652, path));
  order(652, 34, { mode: 0 });
  expect([radiators(), boiler()]).toEqual([
    [23, false, false],
    [26, true],
  ]);
  order(641, 34, { mode: 0 });
  expect(boiler()).toEqual([27, true]);
  order(647, 34, { mode: 0 });
  expect(boiler()).toEqual([29, false]);
  order(652, 34, { mode: 2 });
  expect([radiators(), boiler()]).toEqual([
    [49, true, true],
    [26, true],
  ]);
  order(640, 34, { mode: 4 });
  expect([radiators(), at(647, 'state.status'), boiler()]).toEqual([[42, false, false], 49, [27, true]]);
  order(610, 0, { settings: { global: { coolant: false, dhw: false } } });
  expect(boiler()).toEqual([23, false]);
});

test('a reset clears a boiler’s error', () => {
  const { home, order, at } = houseWith(new Home(undefined, [commands]));
  home.set(610, 'dashboard.errors.code.error', 28);
  order(610, 20);
  expect([at(610, 'state.status'), at(610, 'dashboard.errors.code.error')]).toEqual([3, null]);
});

test('the current cell of the week sets the target, and the programme sets the mode of all circuits', () => {
  const { home, order, at } = houseWith();
  const nightAndDay = Array.from({ length: 336 }, (_, cell) => (cell % 48 < 14 ? 0 : cell % 48 < 28 ? 1 : 3));
  const radiators = () => ['dashboard.setpoint.value', 'dashboard.heating'].map((path) => at(652, path));
  home.set(652, 'settings.economy.setpoint.value', 18);
  home.set(652, 'settings.comfort.setpoint.value', 24);
  home.set(652, 'settings.schedule', nightAndDay);
  vi.setSystemTime(Date.UTC(2026, 2, 4, 10, 59, 50));
  order(652, 34, { mode: 3 });
  order(652, 34, { mode: 6 });
  expect(radiators()).toEqual([18, true]);
  home.watch(() => undefined);
  vi.advanceTimersByTime(15_000);
  expect(radiators()).toEqual([24, true]);
  vi.setSystemTime(Date.UTC(2026, 2, 4, 21, 0));
  vi.advanceTimersByTime(3000);
  expect(radiators()).toEqual([24, false]);

  order(640, 34, { mode: 0 });
  expect([652, 641, 647].map((id) => at(id, 'state.status'))).toEqual([23, 23, 23]);
  expect([at(610, 'state.status'), at(640, 'dashboard.statistic.active')]).toEqual([29, 0]);
  order(640, 34, { mode: 3 });
  expect([radiators(), at(610, 'state.status')]).toEqual([[24, true], 26]);
});

test('heating without circuits keeps the user’s own temperature beside that of its mode', () => {
  const { home, order, at } = houseWith(new Home(undefined, [], [payloads]));
  expect(home.acceptsPayload(34, { mode: 7 })).toBe(true);
  home.put(9100, 0x2005001, 'Guest room', 412);
  const targetAndOwn = () => ['value', 'temporary.value'].map((path) => at(9100, `dashboard.setpoint.${path}`));
  order(9100, 34, { mode: 7 });
  order(9100, 45, { value: 17 });
  expect(targetAndOwn()).toEqual([17, 17]);
  order(9100, 34, { mode: 3 });
  expect(targetAndOwn()).toEqual([23, 17]);
});

test('a tank is next heated against legionella at the chosen time of the controller’s clock', () => {
  const { order, at } = houseWith();
  vi.setSystemTime(Date.UTC(2027, 0, 3, 13));
  const next = (time: number) => {
    order(647, 0, { settings: { antilegionella: { enabled: true, time: time * 3600 } } });
    return new Date(1000 * Number(at(647, 'dashboard.antilegionella.next'))).toISOString().slice(0, 16);
  };
  expect([next(15), next(17)]).toEqual(['2027-01-04T15:00', '2027-01-03T17:00']);
});

test('the boilers of a cascade take turns in the order of its settings', () => {
  const { home, order, at } = houseWith();
  home.set(640, 'settings.cascade', { order: [1, 2, 3], circuits: { 1: {}, 2: {}, 3: {} } });
  order(640, 0, { settings: { cascade: { order: [3, 1, 2] } } });
  order(640, 0, { settings: { cascade: { circuits: { 1: null } } } });
  order(640, 0, { settings: { cascade: { circuits: { 4: { rotation: false } } } } });
  expect(at(640, 'dashboard.cascade.order')).toEqual([3, 2, 4]);
});

test('a command also ends if its object has been removed', () => {
  const { home, results } = houseWith();
  home.runCommand({ objectId: 602, code: 23, payload: { state: true } });
  home.remove(602);
  vi.advanceTimersByTime(1000);
  expect(results).toEqual([0]);
});

test('a controller stores a setting that it has never reported, beside the others', () => {
  const { order, at } = houseWith();
  order(652, 0, { settings: { temperature_sensors: { air: { main: 33 } } } });
  expect(at(652, 'settings.temperature_sensors')).toMatchObject({ outside: { main: 27 }, air: { main: 33 } });
});

test('a controller creates circuits while it has room', () => {
  const { home, order, at, results } = houseWith(new Home(undefined, [commands]));
  home.set(412, 'dashboard.memory', { heating: 1 });
  for (let count = 0; count < 2; count++) order(412, 38, { type: 0x200a000, parent_id: 640 });
  expect(results).toEqual([0, 0x30004]);
  expect(at(640, 'dashboard.children')).toEqual([652, 641, 647, 661]);
  expect([at(661, 'parent_id'), at(661, 'type')]).toEqual([640, 0x200a001]);
});

test('old objects contain their controller and circuits, and take only known parameters', () => {
  const set_mixer: OldCommands[string] = {
    config_value: number('config.value'),
    mode: (value) => ({ 'state.mode': value, 'state.is_on': value !== 0 }),
  };
  const home = new OldHome(
    oldCommandsOf([{ oldCommands: { set_mixer, change_name_3x_device: {}, send_system_name: {} } }]),
  );
  otto(home);
  home.put(10_002, 32777, 'First boiler', 10_001);
  home.put(10_003, 8, 'Mixer', 3013, { 'config.value': 1 });
  expect(home.get(10_001)).toMatchObject({ system_name: 'Cottage', lk: { childs_list: [{ name: 'First boiler' }] } });
  expect(home.get(10_003)).toMatchObject({ system_connection_status: 0, system_info_dev: 0x31, local_id: 10_003 });
  expect(home.list({ id_system: '3013', object_type: [8, 160] }).list).toMatchObject([{ id: 10_003 }]);

  home.runCommand('set_mixer', 10_003, { config_value: 5, mode: 2 });
  home.runCommand('change_name_3x_device', 10_003, { name: 'Valve' });
  home.runCommand('send_system_name', 3013, { name: 'Barn' });
  expect(home.get(10_003)).toMatchObject({ config: { value: 1 } });
  vi.advanceTimersByTime(4000);
  expect(home.get(10_003)).toMatchObject({
    name: 'Valve',
    system_name: 'Barn',
    config: { value: 5 },
    state: { mode: 2, is_on: true },
  });
  for (const unknown of ['speed', 'name'])
    expect(() => home.runCommand('set_mixer', 10_003, { [unknown]: 1 })).toThrow('5000010013');
});
