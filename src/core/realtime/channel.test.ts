import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Json, JsonMap } from '../json/json';
import { IdList } from './documents';
import { settle, startStreams } from './testStreams';

/** A running session on a v4 server, for a home with this many additional devices. */
async function start(deviceCount = 0) {
  const { live, cloud, home, ...others } = startStreams('v4');
  for (let id = 9001; id <= 9000 + deviceCount; id++) home.add({ id, type: 0x1018001, name: `Pump ${id}` });
  const session = live.session();
  await settle();
  cloud.calls.length = 0;
  const asked = (path: string) => cloud.calls.filter((call) => call.path === `/api/v4/${path}`);
  return { ...others, cloud, home, session, asked };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('objects are requested a thousand at a time, and those of one tick together', { timeout: 30_000 }, async () => {
  const { cloud, session, asked } = await start(2500);
  const channel = session.openChannel();
  const { documents } = channel;
  const ids = Array.from({ length: 2500 }, (_, i) => 9001 + i);
  const both = Promise.all([channel.watch(ids, ['type']), channel.watch([...ids, 7], ['name'])]);
  await settle();
  expect(await both).toEqual([{ missing: [] }, { missing: [7] }]);
  const sizeOf = ({ params: { filter, fields } }: { params: JsonMap }) => [
    (filter as { ids: Json[] }).ids.length,
    fields,
  ];
  expect(asked('objects/sse/add').map(sizeOf)).toEqual([
    [1000, ['name', 'type']],
    [1000, ['name', 'type']],
    [500, ['name', 'type']],
    [1, ['name']],
  ]);
  expect(documents.get(9001)).toEqual({ id: 9001, name: 'Pump 9001', type: 0x1018001 });
  expect(documents.isMissing(7)).toBe(true);

  await channel.watch([9001], ['name']);
  channel.unwatch(ids);
  await settle();
  expect(asked('objects/sse/add')).toHaveLength(4);
  expect(asked('objects/sse/remove')).toHaveLength(3);
  expect(documents.get(9001)).toBeUndefined();
  expect(cloud.missed).toEqual([]);
});

test('a failed request is repeated after 3 s, a refused one only when its objects are watched again', async () => {
  const { cloud, session, asked } = await start();
  const channel = session.openChannel();
  const failures: unknown[] = [];
  channel.onFailure((failure) => failures.push(failure));
  await settle();
  cloud.fail('objects/sse/add', { body: '{"error":5000}' });
  const watched = channel.watch([412], ['name']);
  await settle(2_900);
  expect(asked('objects/sse/add')).toHaveLength(1);
  await settle(200);
  expect(await watched).toEqual({ missing: [] });
  expect(failures).toMatchObject([{ details: { error: 5000 } }]);

  cloud.fail('objects/sse/add', { status: 403 });
  await expect(Promise.all([channel.watch([97], ['name']), settle()])).rejects.toMatchObject({ name: 'RightsFailure' });
  await settle(60_000);
  expect(asked('objects/sse/add')).toHaveLength(3);
  await Promise.all([channel.watch([97], ['name']), settle()]);
  expect(channel.documents.get(97)).toMatchObject({ name: expect.any(String) });
});

test.each([
  ['on the stream', 'stream'],
  ['on a request', 'request'],
])('a subscription that the cloud has forgotten is renewed, if reported %s', async (_, told) => {
  const { cloud, home, session } = await start();
  const channel = session.openChannel();
  const failures: unknown[] = [];
  channel.onFailure((failure) => failures.push(failure));
  const list = channel.openList('rows', { domain: 'devices', filter: { system_ids: [97] } });
  void channel.watch([33], ['name']);
  await settle();
  const before = list.ids;
  cloud.streams.forget();
  home.set(33, 'name', 'New name');
  home.add({ id: 98, type: 0x1018001, name: 'New', system_id: 97 });
  if (told === 'request') void channel.watch([97], ['name']);
  await settle(10_100);
  expect(channel.documents.get(33)).toEqual({ id: 33, name: 'New name' });
  expect(new Set(list.ids)).toEqual(new Set([...before, 98]));
  expect(failures).toEqual([]);
});

test('an answer for a subscription that is over changes nothing', async () => {
  const { cloud, session, asked } = await start();
  const channel = session.openChannel();
  await settle();
  cloud.fail('objects/sse/add', { late: 8_000 });
  const watched = channel.watch([33], ['name']);
  await settle();
  cloud.streams.forget();
  // After 5 s the old subscription is refused, after 10 there is a new one; then the late answer says 410.
  await settle(10_100);
  expect(await watched).toEqual({ missing: [] });
  await settle(10_000);
  expect(asked('sse/page')).toHaveLength(3);
  const own = asked('objects/sse/add').filter(({ params }) => JSON.stringify(params.filter) === '{"ids":[33]}');
  expect(own).toHaveLength(2);
});

test('no stream stays open in the background; within a minute, each resumes with one request', async () => {
  const { cloud, home, session, setActive } = await start();
  const channels = [session.openChannel(), session.openChannel()];
  for (const channel of channels) void channel.watch([33], ['name', 'state']);
  await settle();
  setActive(false);
  await settle();
  expect(cloud.streams.open.size).toBe(0);
  home.set(33, 'name', 'Changed meanwhile');
  await settle(30_000);
  cloud.calls.length = 0;
  setActive(true);
  await settle();
  expect(cloud.streams.open.size).toBe(3);
  expect(cloud.calls.map(({ method }) => method)).toEqual(['GET', 'GET', 'GET']);
  expect(channels.map(({ documents }) => documents.get(33)!.name)).toEqual(['Changed meanwhile', 'Changed meanwhile']);
});

test('a channel applies each change once, whatever becomes of another one with the same object', async () => {
  const { cloud, home, session, asked } = await start();
  home.set(33, 'dashboard', { children: [1] });
  const [first, second] = [session.openChannel(), session.openChannel()];
  for (const channel of [first, second]) void channel.watch([33], ['dashboard']);
  await settle();
  const steps = [
    () => {},
    () => {
      cloud.fail('sse/page', { status: 502 });
      [...cloud.streams.open].at(-2)!.close();
    },
    () => first.close(),
  ];
  for (const [index, step] of steps.entries()) {
    step();
    home.update(33, [{ jsonpath: '$.dashboard.children', operation: 'insert', key: -1, value: index + 2 }]);
    await settle();
    expect(second.documents.get(33)!.dashboard).toEqual({ children: [1, 2, 3, 4].slice(0, index + 2) });
  }
  expect(asked('objects/sse/add')).toHaveLength(2);
});

test('an object that arrives only after it was unwatched is not kept', async () => {
  const { session } = await start();
  const channel = session.openChannel();
  await settle();
  void channel.watch([33], ['name']);
  await Promise.resolve();
  channel.unwatch([33]);
  await settle();
  expect(channel.documents.get(33)).toBeUndefined();
});

test('each event of the cloud is reported once, with the members that it changed', async () => {
  const { home, session } = await start();
  const channel = session.openChannel();
  const { documents } = channel;
  void channel.watch([33, 518], ['name', 'state']);
  await settle();
  const seen: unknown[] = [];
  documents.onChange((changed) => seen.push([...changed].map(([id, members]) => [id, ...members])));
  home.update(33, [
    { jsonpath: '$.state.value', value: 5 },
    { jsonpath: '$.name', value: 'Hall' },
    { jsonpath: '$.settings.x', value: 1 },
  ]);
  home.remove(518);
  await settle();
  expect(seen).toEqual([[[33, 'state', 'name']], [[518]]]);
  expect(documents.isMissing(518)).toBe(true);
});

test('a list follows its changes, and is requested again when one does not fit', async () => {
  const list = new IdList(false);
  const whole = { version: 3, ids: [5, 1, 9] };
  const change: JsonMap = {
    version: 4,
    base: 3,
    remove: [1],
    insert: [
      { id: 2, after: null },
      { id: 7, after: 9 },
    ],
  };
  const steps: [string, JsonMap, boolean, number[]][] = [
    ['list_diff', change, false, []],
    ['list', { version: 1, ids: [1, 'x'] }, false, []],
    ['tree', { version: 1, systems: {} }, false, []],
    ['list', whole, true, [5, 1, 9]],
    ['list_diff', { ...change, base: 2 }, false, [5, 1, 9]],
    [
      'list_diff',
      {
        ...change,
        insert: [
          { id: 2, after: null },
          { id: 7, after: 8 },
        ],
      },
      false,
      [5, 1, 9],
    ],
    ['list_diff', change, true, [2, 5, 9, 7]],
    ['list_diff', change, false, [2, 5, 9, 7]],
  ];
  for (const [type, message, fits, ids] of steps) expect([list.apply(type, message), list.ids]).toEqual([fits, ids]);

  const { cloud, home, session, asked } = await start();
  const rows = session.openChannel().openList('rows', { domain: 'devices', filter: {} });
  await settle();
  home.remove(33);
  await settle();
  const { ids } = rows;
  cloud.streams.repeat('sse/page');
  await settle();
  expect(rows.ids).toEqual(ids);
  expect(asked('objects/sse/ids')).toHaveLength(2);
});

test('a new subscription also repeats failed requests, and refused lists are requested with the systems', async () => {
  const { cloud, session, asked } = await start();
  cloud.fail('objects/sse/ids', { status: 403 });
  session.listAttention([33]);
  await settle(5_000);
  expect(asked('objects/sse/ids')).toHaveLength(1);
  cloud.fail('objects/sse/ids', { body: '{"error":5000}' });
  await Promise.all([session.watchSystems(), settle()]);
  expect(asked('objects/sse/ids')).toHaveLength(2);
  session.listAttention([33, 97]);
  await settle();
  expect(asked('objects/sse/ids')).toHaveLength(3);
});

test('an unreadable list is requested again after a pause, which delays no other request', async () => {
  const { cloud, session, asked } = await start();
  cloud.newCabinet('POST', 'objects/sse/ids', (exchange) => {
    const { name = null } = exchange.params;
    if (asked('objects/sse/ids').length < 50)
      cloud.streams.subscriptionOf(exchange).send('list', { name, version: 1, ids: ['33'] });
    return {};
  });
  const channel = session.openChannel();
  channel.openList('rows', { domain: 'devices', filter: {} });
  await settle();
  await Promise.all([channel.watch([33], ['name']), settle()]);
  await settle(2_800);
  expect(asked('objects/sse/ids')).toHaveLength(1);
  await settle(200);
  expect(asked('objects/sse/ids')).toHaveLength(2);
});

test('the account follows its events, and loads the systems of its filters', async () => {
  const { cloud, home, access, session } = await start();
  const { account, documents } = session;
  expect(account.systemIds).toContain(412);
  expect(documents.get(412)).toMatchObject({ name: 'House' });
  const seen: unknown[] = [];
  session.onEvent(({ type }) => seen.push([type, Object.keys(account.commands).length]));
  home.runCommand({ objectId: 33, code: 0, payload: { name: 'x' } });
  await settle(1_000);
  expect(seen).toEqual([
    ['update', 1],
    ['delete', 0],
  ]);
  const channel = session.openChannel();
  await settle();
  access.switchTo({ token: cloud.signIn('ann@home.test', 'new') });
  await settle();
  expect([session.isClosed, channel.isClosed, cloud.streams.open.size]).toEqual([true, true, 0]);
  await expect(channel.watch([33], [])).rejects.toMatchObject({ name: 'StaleAnswer' });
});
