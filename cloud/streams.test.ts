import { expect, test } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { entriesInOrder } from '../src/core/json/order';
import { makeClient } from './testClient';

const setpoint = { command: 0, payload: { settings: { air: { setpoint: 23 } } }, timeout: 60 };

test('on v3 a command shows on every stream of the object, then its change, then its end', async () => {
  const { request, follow } = makeClient('box');
  const streams = [await follow('sse/devices/610'), await follow('sse/devices/610')];
  const { command_id } = (await (await request('POST', 'devices/610/command', setpoint)).json()) as JsonMap;
  for (const stream of streams) {
    const events = [];
    while (events.at(-1)?.type !== 'delete') events.push((await stream.next())!);
    expect(events.map(({ type }) => type)).toEqual(['subscription-hash', 'create', 'update', 'update', 'delete']);
    expect(events[3]!.body.updates).toMatchObject([
      { instance: { root: 'objects', id: 610 }, jsonpath: 'settings.air.setpoint', value: 23 },
    ]);
    expect(events[4]!.body).toEqual({ commands: { [String(command_id)]: { code: 0 } } });
  }
});

test('a v3 search also streams running commands of its objects', async () => {
  const { request, follow } = makeClient('box');
  const stream = await follow('sse/objects/search?size=1000');
  await request('POST', 'devices/610/command', setpoint);
  const events = [];
  while (events.at(-1)?.type !== 'delete') events.push((await stream.next())!);
  const [running, ended] = [events.find(({ type }) => type === 'update')!, events.at(-1)!].map(({ body }) => body);
  expect(Object.values(running!.commands as JsonMap)).toMatchObject([{ object_id: 610 }]);
  expect(Object.values(ended!.commands as JsonMap)).toEqual([{ code: 0 }]);
});

test.each(['my', 'box'] as const)(
  'a controller on %s finds networks, and joins one by its password',
  async (server) => {
    const { request, follow } = makeClient(server);
    const isV3 = server === 'box';
    const stream = await follow(isV3 ? 'sse/commands/412/scan_wifi' : 'sse/session');
    const until = async (type: string) => {
      for (;;) {
        const event = (await stream.next())!;
        if (event.type === type) return event.body;
      }
    };
    const { hash = '' } = await until('subscription-hash');
    const send = async (order: JsonMap) => {
      const { command_id: id } = (await (await request('POST', 'commands/412', order)).json()) as JsonMap;
      return isV3 ? await until('state') : ((await until('delete')).commands as JsonMap)[String(id)];
    };
    const found = isV3 ? await until('create') : ((await send({ command: 12 })) as JsonMap).payload;
    expect(found).toMatchObject({ list: [{ ssid: 'Home', bars: 4 }, {}, {}] });
    const join = (password: string) =>
      send({ command: 31, payload: { ssid: 'Home', password }, ...(isV3 && { ctx: { channel_name: hash } }) });
    expect([await join('wrong'), await join('warm-house-1')]).toEqual([{ code: 2 }, { code: 0 }]);
  },
);

test('a connection that was aborted before it began leaves no stream open', async () => {
  const { cloud, token } = makeClient('box');
  const headers = { authorization: `Bearer ${token}` };
  const signal = AbortSignal.abort();
  await cloud.fetch(new Request('http://box.home.test/api/v3/sse/devices/list', { headers, signal }));
  expect(cloud.streams.open.size).toBe(0);
});

test('a v3 list sends its page in order, then changed, new and removed objects', async () => {
  const { home, follow } = makeClient('box');
  const stream = await follow('sse/devices/list?order_by=name&order=desc&per_page=3');
  await stream.next();
  const { body } = (await stream.next())!;
  expect(entriesInOrder(body.objects as JsonMap).map(([, object]) => (object as JsonMap).name)).toEqual([
    'Watering',
    'Towel rail',
    'Outdoors',
  ]);
  expect(body.pagination).toEqual({ pages: { current: 1, quantity: 7 } });
  home.set(33, 'name', 'not on this page');
  home.set(92, 'hidden', true);
  home.add({ ...home.objects.get(603)!, id: 7 });
  expect((await stream.next())!.body.updates).toMatchObject([{ instance: { id: 92 }, jsonpath: '$.hidden' }]);
  expect((await stream.next())!.body.updates).toEqual([{ jsonpath: '', operation: 'delete', key: 92 }]);
  expect((await stream.next())!.body.updates).toMatchObject([{ operation: 'add', key: 7, value: { id: 7 } }]);
});

test('an unfolded v3 tree gets new and deleted children', async () => {
  const { home, request, follow } = makeClient('box');
  const stream = await follow('sse/devices/hierarchy');
  const { hash = '' } = (await stream.next())!.body;
  await stream.next();
  await request('PUT', 'devices/hierarchy/add', { parent_id: '412' }, { 'subscription-hash': String(hash) });
  await stream.next();
  home.put(7, 0x100c001, 'Attic', 412);
  expect(await stream.next()).toMatchObject({ type: 'add', body: { objects: { 7: { name: 'Attic' } } } });
  home.remove(7);
  expect((await stream.next())!.body.updates).toEqual([{ jsonpath: '', operation: 'delete', key: 7 }]);
});

test('a v4 page gets the fields it asked for, and after a lost connection all that it has missed', async () => {
  const { cloud, home, request, follow } = makeClient('my');
  const first = await follow('sse/page');
  const { hash } = (await first.next())!.body as { hash: string };
  const named = { 'subscription-hash': hash };
  const wanted = { filter: { ids: [33, 999] }, fields: ['name', 'state'] };
  expect(await (await request('POST', 'objects/sse/add', wanted, named)).json()).toEqual({ missing: [999] });
  expect(await first.next()).toEqual({
    id: '1',
    type: 'add',
    body: { objects: { 33: { id: 33, name: 'Living room', state: { status: 7, value: 21.4 } } } },
  });

  home.set(33, 'favorite', false);
  cloud.streams.cut('sse/page');
  home.set(33, 'name', 'Зал');
  expect(await first.next()).toBeUndefined();
  expect(first.text).not.toBe('');
  home.set(33, 'state.status', 8);

  const second = await follow('sse/page', { ...named, 'last-event-id': '1' });
  expect((await second.next())!.body).toEqual({ hash });
  expect((await second.next())!).toMatchObject({ id: '2', body: { updates: [{ value: 'Зал' }] } });
  expect((await second.next())!).toMatchObject({ id: '3', body: { updates: [{ value: 8 }] } });

  cloud.streams.forget();
  expect((await request('POST', 'objects/sse/add', wanted, named)).status).toBe(410);
  expect((await request('GET', 'sse/page', undefined, named)).status).toBe(410);
});

test('a v4 list is updated by differences that lead to the new order', async () => {
  const { home, request, follow } = makeClient('my');
  const stream = await follow('sse/page');
  const { hash } = (await stream.next())!.body as { hash: string };
  const list = { name: 'rows', domain: 'devices', filter: { system_ids: [97] }, sorting: { order_by: 'name' } };
  await request('POST', 'objects/sse/ids', list, { 'subscription-hash': hash });
  expect((await stream.next())!.body).toEqual({ name: 'rows', version: 1, ids: [91, 97, 92] });
  home.set(91, 'name', 'Zucchini');
  expect((await stream.next())!).toMatchObject({
    type: 'list_diff',
    body: { name: 'rows', version: 2, base: 1, remove: [91], insert: [{ id: 91, after: 92 }] },
  });
  home.set(91, 'state.value', 5);
  home.remove(97);
  expect((await stream.next())!.body).toMatchObject({ version: 3, base: 2 });
});

test('the session stream tells of the account, its commands, and its end', async () => {
  const { cloud, home, token, request, follow } = makeClient('my');
  const stream = await follow('sse/session');
  await stream.next();
  const { body } = (await stream.next())!;
  expect(body).toMatchObject({ attention: 3, filters: { devices: { systems: [412, 97, 230] } }, commands: {} });
  home.set(33, 'power.batteries.1.level', 1);
  expect(await stream.next()).toMatchObject({ type: 'update', body: { attention: 4 } });
  await request('POST', 'devices/610/command', setpoint);
  expect((await stream.next())!).toMatchObject({ type: 'update', body: { commands: { 'cmd-1': { object_id: 610 } } } });
  expect((await stream.next())!).toMatchObject({ type: 'delete', body: { commands: { 'cmd-1': { code: 0 } } } });
  cloud.signOut(token);
  expect((await stream.next())!.type).toBe('kill');
  expect(await stream.next()).toBeUndefined();
  expect(cloud.streams.open.size).toBe(0);
});

test('a board comes with its objects on v3, and without them on v4', async () => {
  const old = makeClient('box');
  const board = await old.follow('sse/widgets');
  await board.next();
  const { body } = (await board.next())!;
  expect(Object.keys(body.widgets as JsonMap)).toHaveLength(13);
  expect(body).toMatchObject({ selected_workspace: 1, objects: { 652: { name: 'Radiators' } } });
  const tile = { workspace_id: 1, column: 0, row: 9, size: 1, object_id: 91, settings: { preset: 1 } };
  await old.request('POST', 'widgets/one', tile);
  expect((await board.next())!).toMatchObject({
    type: 'add',
    body: { widgets: { 14: tile }, objects: { 91: { name: 'Beds' }, 97: { name: 'Greenhouse' } } },
  });
  await old.request('DELETE', 'widgets', { ids: [14] });
  expect((await board.next())!.body).toEqual({ widgets: [14] });
  expect((await board.next())!.body).toEqual({ objects: [91, 97] });

  const { request, follow } = makeClient('my');
  const page = await follow('sse/page');
  const { hash } = (await page.next())!.body as { hash: string };
  await request('GET', 'widgets', undefined, { 'subscription-hash': hash });
  expect(Object.keys((await page.next())!.body)).toEqual(['workspaces', 'widgets', 'selected_workspace']);
  await request('PATCH', 'widgets/positions', { workspace_id: 1, items: [{ id: 1, column: 1, row: 5 }] });
  expect((await page.next())!.body.updates).toMatchObject([
    { instance: { root: 'widgets', id: 1 }, jsonpath: 'column', value: 1 },
    { instance: { root: 'widgets', id: 1 }, jsonpath: '', operation: 'add', key: 'row', value: 5 },
  ]);
  await request('DELETE', 'widgets/workspaces', { ids: [2] });
  expect((await page.next())!).toMatchObject({
    type: 'remove',
    body: { workspaces: [2], widgets: [7, 8, 9, 10, 11, 12, 13] },
  });
});

test('a board refuses invalid and overlapping tiles', async () => {
  const { request } = makeClient('my');
  const send = async (method: string, path: string, body: JsonMap) =>
    ((await (await request(method, `widgets/${path}`, body)).json()) as JsonMap).error;
  const tile = { workspace_id: 1, column: 0, row: 9, size: 7, object_id: 91, settings: { preset: 3 } };
  const add = (changes: JsonMap) => send('POST', 'one', { ...tile, ...changes });
  const move = (...items: JsonMap[]) => send('PATCH', 'positions', { workspace_id: 1, items });
  expect([
    await add({ workspace_id: 3 }),
    await add({ size: 26 }),
    await add({ row: -1 }),
    await add({ title: 'Beds' }),
    await add({}),
    await add({ column: 1, row: 10 }),
    await move({ id: 1, column: 1, row: 9 }),
    await move({ id: 1, column: 0, row: 0 }, { id: 2, column: 0, row: 0 }),
    await move({ id: 1, column: 1, row: 0 }, { id: 2, column: 0, row: 0 }),
  ]).toEqual([6006, 6007, 1001, 1001, undefined, 6002, 6002, 6002, undefined]);
  const created = Array.from({ length: 9 }, (_, order) => send('POST', 'workspaces', { name: 'More', order }));
  expect((await Promise.all(created)).filter(Boolean)).toEqual([6001]);
});
