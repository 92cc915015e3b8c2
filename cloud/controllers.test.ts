import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { createCloud } from './createCloud';
import { type EventReader, makeClient } from './testClient';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function readUntil(stream: EventReader, isLast: (text: string) => boolean) {
  const texts: string[] = [];
  do {
    const { type, body } = (await stream.next())!;
    texts.push(`${type} ${JSON.stringify(body)}`);
  } while (!isLast(texts.at(-1)!));
  return texts;
}

test.each(['my', 'box'] as const)('on %s a backup reports its stages, and exists before the result', async (server) => {
  const { request, follow, home } = makeClient(server, ['controllers']);
  const list = async () =>
    ((await (await request('GET', 'devices/230/backups')).json()) as { backups: { id: number }[] }).backups;
  expect(await list()).toEqual([]);
  const stream = await follow(server === 'my' ? 'sse/session' : 'sse/devices/230');
  await request('POST', 'devices/230/command', { command: 14 });
  const before = home.objects.size;
  await vi.advanceTimersByTimeAsync(10_000);
  const all = await readUntil(stream, (text) => text.includes('"code":262146'));
  const stages = all.filter((text) => text.startsWith('update') && text.includes('processes'));
  expect(stages[0]).toContain('"type":7');
  expect(stages.at(-1)).toMatch(/"type":8,"data":{"size":(\d+),"ready":\1}/);
  const [backup, ...others] = await list();
  expect([others.length, home.objects.size]).toEqual([0, before]);
  const file = await request('GET', `devices/230/backups/${backup!.id}`);
  expect((await file.arrayBuffer()).byteLength).toBeGreaterThan(1000);
  await request('DELETE', `devices/230/backups/${backup!.id}`);
  expect(await list()).toEqual([]);
});

test('a controller is added once by its serial number, and works after its update', async () => {
  const { cloud, request, home } = makeClient('my', ['controllers']);
  const add = async (serial: string) => {
    const response = await request('POST', 'devices/add_system', { serial_number: serial }, { language: 'en' });
    const answer = (await response.json()) as object;
    return 'error' in answer ? answer.error : 'added';
  };
  expect([await add('AB12-3456'), await add('AB12-3456-7QC4'), await add('AB12-3456-7QC4')]).toEqual([
    5007,
    'added',
    5005,
  ]);
  const id = Math.max(...home.objects.keys());
  const state = () => valueIn(home.objects.get(id), 'state.status');
  expect([home.objects.get(id)?.name, state()]).toEqual(['Controller 4.0', 21]);
  await request('POST', `devices/${id}/command`, { command: 49 });
  await vi.advanceTimersByTimeAsync(10_000);
  expect([state(), valueIn(home.objects.get(id), 'versions.main')]).toEqual([3, { software: '4.1.0', actual: true }]);

  const order = (payload: object) => request('POST', `commands/${id}`, { command: 17, payload } as never);
  expect([(await order({ type: 0 })).status, cloud.missed.length]).toEqual([400, 1]);
  const count = home.objects.size;
  expect((await order({ type: 0, address: 0, baudrate: 0 })).status).toBe(200);
  await vi.advanceTimersByTimeAsync(1000);
  expect([home.objects.size, cloud.missed.length]).toEqual([count + 1, 1]);
});

/** A client of the old cabinet, with both forms of requests. */
function makeOldClient(cloud = createCloud(['oldControllers']), email = 'otto@home.test') {
  const token = cloud.signIn(email, 'old');
  const request = async (route: string, params: JsonMap) => {
    const [path = '', method] = route.split(' ').toReversed();
    const body = JSON.stringify({ ...params, token });
    const headers = { 'content-type': 'application/json', authorization: token };
    const isGet = method === 'GET';
    const url = `http://api.home.test/api/${path}${isGet ? `?${new URLSearchParams(params as never)}` : ''}`;
    const init = isGet
      ? { headers }
      : method
        ? { method, body, headers }
        : { method: 'POST', body: new URLSearchParams({ j: body }) };
    return (await (await cloud.fetch(new Request(url, init))).json()) as JsonMap;
  };
  const codeOf = (answer: JsonMap) => valueIn((answer.exceptions as JsonMap[] | undefined)?.[0], 'code');
  return { cloud, request, codeOf };
}

test('the network of an old controller is set on the controller and on its link', async () => {
  const { request, codeOf } = makeOldClient();
  const set = (params: JsonMap) => request('task/send_wifi_parameters_for_3x_system', { id_object: 23_020, ...params });
  expect(codeOf(await set({ cfg_wifi_ssid: null, cfg_wifi_psw: '' }))).toBe(5000010013);
  await set({ cfg_wifi_ssid: 'Garden', cfg_wifi_psw: '' });
  await vi.advanceTimersByTimeAsync(4000);
  const record = await request('objects/get_object', { id_object: 23_020 });
  const [wifi] = record.system_connection as JsonMap[];
  expect([valueIn(record, 'config.cfg_wifi_ssid'), valueIn(wifi, 'config.cfg_wifi_ssid'), wifi?.type]).toEqual([
    'Garden',
    'Garden',
    'wifi',
  ]);
});

test('an input gets a sensor and loses it; a serial number is registered once', async () => {
  const { request, codeOf } = makeOldClient();
  const inputs = async () => {
    await vi.advanceTimersByTimeAsync(4000);
    const { list } = await request('objects/list', { id_system: 23_020, iface_type: 0, iface_port: 3 });
    return (list as JsonMap[]).map(({ cloud_type: type }) => type);
  };
  const set = (type: number) =>
    request('task/send_for_3x_system_sensor_types', { id_system: 23_020, devices: [{ channel_index: 2, type }] });
  expect(codeOf(await set(-1))).toBe(5000010013);
  await set(1665);
  expect(await inputs()).toEqual([1665]);
  await set(0);
  expect(await inputs()).toEqual([]);

  const register = async () => codeOf(await request('user/registrate_3x_system', { ident: '0000301259VK' }));
  expect([await register(), await register()]).toEqual([undefined, 5000010087]);
});

test('a new account has an empty home, and adds a first controller and its sensors', async () => {
  const cloud = createCloud();
  cloud.register('eve@home.test', 'warm-house-6', 'old');
  const { request } = makeOldClient(cloud, 'eve@home.test');
  const devices = async () => {
    await vi.advanceTimersByTimeAsync(4000);
    const { list } = await request('objects/list', {});
    return (list as JsonMap[]).map((record) => [record.name, valueIn(record, 'lk.state_name')]);
  };
  expect(await devices()).toEqual([]);
  await request('user/registrate_3x_system', { ident: '0000301259VK' });
  const controller = ['0000301259VK', undefined];
  expect(await devices()).toEqual([controller]);
  await request('task/send_command_to_3x_system', { id_object: 1, command: 'ust' });
  await request('POST v1/task/add_device_by_sn', { object_id: 1, serial_number: 'AB0123456789' });
  const sensor = ['Temperature sensor', expect.stringMatching(/^2\d(\.\d)? °C$/)];
  expect(await devices()).toEqual([controller, sensor, sensor]);
});

test('an offline controller finds nothing, and a removed sensor doesn’t affect the next one', async () => {
  const { request } = makeOldClient();
  const found = async (system: number) => {
    await vi.advanceTimersByTimeAsync(8000);
    const { list } = await request('objects/list', { id_system: system, local_id_object_type: 2, sort: ['type'] });
    return (list as JsonMap[]).map(({ id, cloud_type: type, lk }) => ({ id, type, state: valueIn(lk, 'state_name') }));
  };
  const look = (id: number) => request('task/send_command_to_3x_system', { id_object: id, command: 'ust' });
  const [boathouse, garage] = [23_040, 23_020];
  await look(boathouse);
  expect(await found(boathouse)).toEqual([]);

  await look(garage);
  const sensor = (await found(garage)).at(-1)!;
  await request('objects/delete_objects', { id_objects: [sensor.id!] });
  const devices = [{ channel_index: 2, type: 1665 }];
  await request('task/send_for_3x_system_sensor_types', { id_system: garage, devices });
  await found(garage);
  expect((await found(garage)).at(0)).toMatchObject({ type: 1665, state: 'Normal' });
});

test('only the named backups are deleted', async () => {
  const { request, codeOf, cloud } = makeOldClient();
  const route = 'v1/system_backups/backup';
  const ids = async () => {
    const { backups } = await request(`GET ${route}`, { object_id: 3012 });
    return (backups as JsonMap[]).map(({ backup_id: id }) => id as number);
  };
  const [first, second] = await ids();
  await request(`POST ${route}`, { object_id: 3012 });
  await vi.advanceTimersByTimeAsync(8000);
  await request(`DELETE ${route}`, { object_id: 3012, backup_ids: [first!] });
  const left = await ids();
  expect([left.length, left.includes(first!), left.at(-1)]).toEqual([2, false, second]);
  expect(codeOf(await request(`DELETE ${route}`, { object_id: 3012, backup_ids: [first!] }))).toBe(5000010012);
  const { filepath } = await request(`GET ${route}/${second}`, { null: '' });
  const file = await cloud.fetch(new Request(`http://static.home.test/uploads/${String(filepath)}`));
  expect((await file.arrayBuffer()).byteLength).toBe(4096);
});
