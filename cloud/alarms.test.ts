import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { Refusal } from './answers';
import { createCloud } from './createCloud';
import { clockOffset } from './oldHome';

const noon = Date.UTC(2026, 0, 14, 9);
const guard = 24_002;
const door = 24_010;
const scripts = 24_005;

beforeEach(() => void vi.useFakeTimers({ now: noon }));
afterEach(() => void vi.useRealTimers());

function start() {
  const cloud = createCloud(['notifications']);
  const otto = cloud.account('otto@home.test', 'old')!;
  const token = cloud.signIn(otto.email, 'old');
  const request = async (path: string, params: JsonMap) => {
    const body = new URLSearchParams({ j: JSON.stringify({ token, ...params }) });
    const response = await cloud.fetch(new Request(`http://api.home.test/api/${path}`, { method: 'POST', body }));
    return (await response.json()) as JsonMap;
  };
  const read = (id: number, path: string) => valueIn(otto.oldHome.get(id), path);
  return { cloud, otto, home: otto.oldHome, request, read };
}

const phoneUser = { name: 'Ann', phone: '+79007654321', call_alarm: 1, sms_alarm: 0, period_sms: 0, scurity_sms: 0 };

test.each<[string, number, JsonMap, JsonMap]>([
  ['send_notification_program_3x_system', 24_001, { cfg_alive: 9 }, { cfg_alive: 8 }],
  ['send_notification_program_3x_system', 24_001, { cfg_atime: [8, 5] }, { cfg_atime: '8:05' }],
  ['send_phone_data_notification_program_3x_system', 24_001, { number: 2, ...phoneUser }, { number: 2, name: 'Ann' }],
  ['send_security_program_3x_system', guard, { id_light_device: '24014' }, { id_light_device: 24_014 }],
  [
    'send_security_program_3x_system',
    guard,
    { arm_mode_light: { mode: 1, arm_disarm: 1 } },
    { arm_mode_light: { mode: 1 } },
  ],
  ['add_sensors_to_security_program_3x_system', guard, { sensors: [24_012] }, { sensors: ['24012'] }],
  ['add_sensors_to_reaction_on_sensors_program_3x_system', 24_003, { sensors: ['24010'] }, { sensors: [24_010] }],
  ['send_reaction_on_sensors_program_3x_system', 24_003, { antijam: 0 }, { antijam: { period_hours: 5 } }],
])('%s to %i takes %j, not %j', (command, id, good, bad) => {
  const { home } = start();
  home.runCommand(command, id, good);
  expect(() => home.runCommand(command, id, bad)).toThrow(Refusal);
});

test('sensors that two phones add and remove at the same time both change', () => {
  const { home, read } = start();
  home.runCommand('add_sensors_to_security_program_3x_system', guard, { sensors: [24_012] });
  home.runCommand('delete_sensors_from_security_program_3x_system', guard, { sensors: [24_011] });
  vi.advanceTimersByTime(3000);
  const sensors = read(guard, 'config.sensors') as JsonMap[];
  expect(sensors.map(({ id }) => id)).toEqual([door, 24_012]);
});

test('a house is armed after its delay; an open door is then reported in the journal, in notifications and to phones', async () => {
  const { cloud, otto, request, read } = start();
  await request('user/get_push_settings', { player_id: 'phone' });
  const push = vi.spyOn(cloud.pushes, 'send');
  await request('task/send_security_program_3x_system', { id_object: guard, security_active: 1 });
  vi.advanceTimersByTime(29_000);
  expect(read(guard, 'config.flags.security_active')).toBe(0);
  vi.advanceTimersByTime(1000);
  expect([read(guard, 'config.flags.security_active'), read(guard, 'lk.state_name')]).toEqual([1, 'Armed']);
  vi.advanceTimersByTime(20_000);
  expect([read(door, 'state.state.val'), read(guard, 'lk.state_name')]).toEqual([10, 'Alarm']);

  const now = Date.now();
  const window = { timestamp_raraz: now + clockOffset - 60_000, timestamp_end: now + clockOffset };
  const text = 'Guard: alarm, Back door is open';
  const { events } = await request('history/program_events', { ...window, program_id: guard });
  expect(events).toContainEqual({ text, timestamp: now + clockOffset });
  expect(otto.oldHome.journal.notices([], now - 60_000, now)[0]).toMatchObject({ text });
  expect(push).toHaveBeenLastCalledWith(otto, expect.objectContaining({ body: text }));
});

test('frames change scripts by path, remove a rule, and run one', async () => {
  const { request, read } = start();
  const local = Number(read(scripts, 'local_id'));
  const send = async (code: number, target: number, json: JsonMap) => {
    const command = { cmd_id: code, targ_id: target, tmt_sec: 10, json: { object: { id: local, name: '' }, ...json } };
    const answer = await request('qelvo4/send_command', { commands_to_system: { 3012: [{ id: 1, command }] } });
    vi.advanceTimersByTime(3000);
    return answer.success;
  };
  const alter = (path: string, value: string, remove = false) => send(0x80000000, 65_536, { remove, path, value });
  expect(await alter('scripts."1208".rules."3402".action', '"enable"')).toBe(true);
  expect(await alter('scripts."1208".rules."3403"', 'null', true)).toBe(true);
  expect(read(scripts, 'config.scripts.1208.rules')).toEqual({ 3402: { device: 24_014, action: 'enable' } });
  expect(await alter('scripts."1208".title', 'Away')).toBe(false);

  const run = { command: 'activate', argument: '{"script":"1208","rule":"3402"}' };
  expect([await send(0x80000400, 65_536, run), await send(0x80000400, local, run)]).toEqual([false, true]);
  expect([read(24_014, 'state.state.val'), read(scripts, 'state.active')]).toEqual([4, '1207']);
});
