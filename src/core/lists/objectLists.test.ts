import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { settle, versions } from '../realtime/testStreams';
import type { Lists } from './lists';
import { AttentionObjects, CandidateList, LightObjects, ObjectList } from './objectLists';
import { objectTree } from './objectTree';
import { newDevice, startLists } from './testLists';

const names = ({ items }: ObjectList) => items.map(({ name }) => name);

/** A list on a v3 server, with events sent by the test. */
async function follow(filters?: JsonMap) {
  const { cloud, lists } = startLists('v3');
  const list = new ObjectList(lists.feeds, 'devices', filters);
  await list.refresh();
  const send = (type: string, body: JsonMap | string) => [...cloud.streams.open].at(-1)!.send(type, body);
  return { list, send };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: devices load in the requested order, 40 more at a time', async (version) => {
  const { cloud, home, lists } = startLists(version, 120);
  const list = new ObjectList(lists.feeds, 'devices');
  list.setQuery({ search: 'pump', order: { by: 'name', isDescending: true } });
  expect(cloud.streams.open.size).toBe(0);
  await list.refresh();
  const expected = Array.from({ length: 120 }, (_, i) => `Pump 0${9000 - i}`);
  expect(names(list)).toEqual(expected.slice(0, 40));

  home.add(newDevice(9001));
  await settle();
  expect(names(list)).toContain('Pump 09001');
  expect(list.hasMore).toBe(true);
  home.remove(9001);
  await settle();
  await Promise.all([list.loadMore(), list.loadMore()]);
  expect(names(list)).toEqual(expected.slice(0, 80));
  await list.loadMore();
  expect(names(list)).toEqual(expected);
  expect(list.hasMore).toBe(false);

  await list.refresh();
  expect(names(list)).toEqual(expected.slice(0, 40));
  expect(list.hasMore).toBe(true);
  expect(cloud.missed).toEqual([]);
});

test.each(versions)('%s: a new reading updates the shown object, and one event is one redraw', async (version) => {
  const { home, lists } = startLists(version, 40);
  const list = new ObjectList(lists.feeds, 'devices', { text: 'pump' });
  await list.refresh();
  const [first] = list.items;
  const seen: unknown[] = [];
  const stop = autorun(() =>
    seen.push(list.items.reduce((sum, object) => sum + Number(object.valueAt('state.value')), 0)),
  );
  home.update(first!.id, [
    { jsonpath: '$.state.value', value: 5 },
    { jsonpath: '$.state.status', value: 8 },
    { jsonpath: '$.state.value', value: 6 },
  ]);
  await settle();
  await list.reload();
  stop();
  expect(seen).toEqual([40, 45, 45]);
  expect(list.items[0]).toBe(first);
});

test.each(versions)('%s: an event with 1000 objects or 500 changes is one redraw', async (version) => {
  const { cloud, lists } = startLists(version, 1000);
  const list = new LightObjects(lists.feeds, { kind: 'devices', types: [0x1018001] });
  const seen: number[] = [];
  const stop = autorun(() =>
    seen.push(list.items.reduce((sum, object) => sum + Number(object.valueAt('state.value')), 0)),
  );
  await list.refresh();
  const updates = list.items
    .slice(0, 500)
    .map(({ id }) => ({ instance: { root: 'objects', id }, jsonpath: '$.state.value', value: 3 }));
  [...cloud.streams.open].at(-1)!.send('update', { updates });
  await settle();
  stop();
  expect(seen).toEqual([0, seen[1], seen[1]! + 1000]);
});

test('broken records and events are left out, the rest shows in the order of the cloud', async () => {
  const { list, send } = await follow();
  send('create', '{"objects":{"30":{"id":30,"name":"b\u2028"},"5":7,"x":{"name":"no id"},"4":{"id":4,"name":"a"}}}');
  await settle();
  expect(names(list)).toEqual(['b\u2028', 'a']);
  send('update', 'half a text{');
  send('update', {
    updates: [
      null,
      { jsonpath: '$.name.x', value: 1, instance: { id: 4 } },
      { jsonpath: '$.name', value: 'c', instance: { id: 4 } },
      { jsonpath: '', operation: 'delete', key: 30 },
    ],
  });
  send('add', { objects: { 2: { id: 2, name: 'new' }, 4: { id: 4, name: 'd' } } });
  await settle();
  expect(names(list)).toEqual(['d', 'new']);
});

test('a list of some types shows only their families, even if an answer includes others', async () => {
  const { list, send } = await follow({ types: [String(0x1018002)] });
  const system = { id: 412, type: 0x1001006, name: 'House' };
  send('create', { objects: { 412: system, 4: { id: 4, type: 0x1018001, name: 'Pump', system_id: 412 } } });
  await settle();
  expect(names(list)).toEqual(['Pump']);
  expect(list.items[0]!.relatedObjects.map(({ name }) => name)).toEqual(['Pump', 'House']);
});

test('an object stays the same with new content, but not when a programme takes its id', async () => {
  const { list, send } = await follow();
  const seen = [];
  for (const type of [0x1018001, 0x1018002, 0x2003001]) {
    send('create', { objects: { 4: { id: 4, type } } });
    await settle();
    seen.push(list.items[0]);
  }
  expect([seen[1] === seen[0], seen[2] === seen[1], seen[2]!.type]).toEqual([true, false, 0x2003001]);
});

test.each([
  [{ pages: { current: 1, quantity: 3 } }, 1, true],
  [{ pages: { current: 2, count: 2 } }, 40, false],
  [null, 40, true],
  [null, 39, false],
])('with pagination %j and %d objects, more to come: %s', async (pagination, count, hasMore) => {
  const { list, send } = await follow();
  const objects = Object.fromEntries(Array.from({ length: count }, (_, id) => [id, { id }]));
  send('create', { objects, pagination });
  await settle();
  expect([list.items.length, list.hasMore]).toEqual([count, hasMore]);
});

test.each([
  ['v3', 'sse/programs/list'],
  ['v4', 'sse/page'],
  ['v4', 'objects/sse/ids'],
  ['v4', 'objects/sse/add'],
] as const)('%s: a load that fails at %s has a reason, and the list loads by itself later', async (version, route) => {
  const { cloud, live, lists } = startLists(version);
  if (version === 'v4') live.session();
  await settle();
  const list = new ObjectList(lists.feeds, 'programs');
  cloud.fail(route, { status: 502 });
  await list.refresh();
  expect(list).toMatchObject({ isLoading: false, isLoaded: false, failure: { details: { http_status: 502 } } });
  await settle(5_000);
  expect(list).toMatchObject({ isLoaded: true, failure: undefined });
  expect(list.items).not.toEqual([]);
});

test.each(versions)(
  '%s: without a connection the last data stays, is marked, and catches up alone',
  async (version) => {
    const { cloud, home, lists } = startLists(version);
    const list = new ObjectList(lists.feeds, 'devices', { ids: '33' });
    await list.refresh();
    const [name] = names(list);
    const marks: boolean[] = [];
    const stop = autorun(() => marks.push(list.isLost));
    const route = version === 'v3' ? 'sse/devices/list' : 'sse/page';
    for (let i = 0; i < 12; i++) cloud.fail(route, { status: 502 });
    cloud.streams.closeAll();
    home.set(33, 'name', 'New name');
    await settle(60_000);
    expect([names(list), marks]).toEqual([[name], [false, true]]);
    await settle(15_000);
    expect([names(list), marks]).toEqual([['New name'], [false, true, false]]);
    stop();
  },
);

test.each(versions)(
  '%s: a broken connection, a repeated event or a late hash ends in the same state',
  async (version) => {
    const { cloud, home, lists } = startLists(version);
    const path = version === 'v3' ? 'sse/devices/list' : 'sse/page';
    cloud.streams.sendsHashLast = true;
    const list = new ObjectList(lists.feeds, 'devices', { system_ids: '97' });
    await list.refresh();
    const ids = list.items.map(({ id }) => id);
    expect(ids).toContain(91);
    for (const at of ['event', 'character', 'line'] as const) {
      cloud.streams.cut(path, at);
      home.set(91, 'name', `Грядки, ${at}`);
      await settle(5_100);
      cloud.streams.repeat(path);
      await settle();
      expect(list.items.find(({ id }) => id === 91)!.name).toBe(`Грядки, ${at}`);
    }
    expect([list.items.map(({ id }) => id), list.failure, list.hasMore]).toEqual([ids, undefined, false]);
    home.remove(91);
    await settle();
    expect(list.items.map(({ id }) => id)).toEqual(ids.filter((id) => id !== 91));
  },
);

test('a new query replaces the previous one; the same query sends no request', async () => {
  const { cloud, home, lists } = startLists('v3', 3);
  home.set(33, 'name', 'Living room');
  const list = new ObjectList(lists.feeds, 'devices');
  void list.refresh();
  list.setQuery({ search: 'living' });
  list.setQuery({ quick: { attention: false, statuses: [] } });
  await settle();
  expect(names(list)).toEqual(['Living room']);
  const queries = cloud.calls.map(({ params }) => params);
  expect(queries.at(-1)).toEqual({ text: 'living', page: '1', per_page: '40' });
  expect(queries).toHaveLength(2);
  list.setQuery({ search: '', quick: { favorite: true, statuses: [7, 0] } });
  await settle();
  expect(cloud.calls.at(-1)!.params).toEqual({ favorite: '1', state_statuses: '7,0', page: '1', per_page: '40' });

  // The old items don't stay as the result of a query that has failed.
  cloud.fail('sse/devices/list', { status: 502 });
  list.setQuery({ search: 'living', quick: {} });
  await settle();
  expect([names(list), list.isLoaded, !!list.failure]).toEqual([[], false, true]);
  await settle(15_000);
  expect([names(list), list.isLoaded, list.failure]).toEqual([['Living room'], true, undefined]);
});

test.each(versions)(
  '%s: a list shows nothing after the sign-out, and a closed list sends no request',
  async (version) => {
    const { access, cloud, lists } = startLists(version);
    const [left, closed] = [new ObjectList(lists.feeds, 'devices'), new ObjectList(lists.feeds, 'devices')];
    await closed.refresh();
    closed.close();
    closed.setQuery({ search: 'x' });
    await closed.refresh();
    const loading = left.refresh();
    access.switchTo({ token: cloud.signIn('ann@home.test', 'new') });
    await loading;
    const { length } = cloud.calls;
    await settle(60_000);
    expect(left).toMatchObject({ items: [], isLoading: false, isLoaded: false, failure: undefined });
    expect(cloud.calls).toHaveLength(length);
  },
);

test('a filter that the cloud doesn’t know fails the list until it is taken back', async () => {
  const { lists } = startLists('v4');
  const list = new ObjectList(lists.feeds, 'devices', { colour: 'red' });
  await list.refresh();
  expect(list.failure).toBeInstanceOf(RangeError);
  list.setQuery({ filters: {} });
  await settle();
  expect([list.failure, list.items.length > 0]).toEqual([undefined, true]);
});

test.each([(lists: Lists) => new ObjectList(lists.feeds, 'devices'), (lists: Lists) => objectTree(lists, 'devices')])(
  'a list that failed to load does not count as empty after an object is deleted',
  async (open) => {
    const { cloud, lists } = startLists('v3');
    const list = open(lists);
    cloud.fail('sse/devices/list', { status: 502 });
    cloud.fail('sse/devices/hierarchy', { status: 502 });
    await list.refresh();
    list.drop([412]);
    expect(list).toMatchObject({ isLoaded: false, failure: { details: { http_status: 502 } } });
  },
);

test('a deleted system disappears with everything below it', async () => {
  const { lists } = startLists('v3');
  const list = new ObjectList(lists.feeds, 'devices');
  await list.refresh();
  list.drop([412]);
  expect(list.items.length).toBeGreaterThan(0);
  expect(list.items.filter(({ id, systemId }) => id === 412 || systemId === 412)).toEqual([]);
});

test.each(versions)(
  '%s: objects of a system without connection are marked, wherever they are shown',
  async (version) => {
    const { home, lists } = startLists(version);
    const states = lists.systemStates('devices');
    const list = new ObjectList(lists.feeds, 'devices', { ids: '33' });
    await list.refresh();
    await settle();
    const seen: boolean[] = [];
    const stop = autorun(() => seen.push(states.isOffline(list.items[0]!)));
    home.set(412, 'state.status', 0);
    await settle();
    home.set(412, 'state.status', 3);
    await settle();
    stop();
    expect(seen).toEqual([false, true, false]);
    expect(lists.systemStates('devices')).toBe(states);
  },
);

test('while the systems fail to load, a list marks the objects of its own systems', async () => {
  const { cloud, home, lists } = startLists('v3');
  cloud.fail('sse/devices/hierarchy', { status: 502 });
  home.set(412, 'state.status', 0);
  const states = lists.systemStates('devices');
  const list = new ObjectList(lists.feeds, 'devices');
  await list.refresh();
  expect(states.isOffline(list.items.find(({ id }) => id === 33)!)).toBe(true);
});

test.each(versions)('%s: all objects are filtered on the phone, and follow the cloud', async (version) => {
  const { cloud, home, lists } = startLists(version);
  const list = new LightObjects(lists.feeds, { kind: 'devices', types: [0x100c000, 0x1017001] });
  await list.refresh();
  const ids = () => list.items.map(({ id }) => id);
  expect(new Set(ids())).toEqual(new Set([33, 518, 27, 91, 92]));
  expect(list.systems.map(({ name }) => name)).toEqual(['Greenhouse', 'House']);
  list.chooseSystems([97]);
  expect(new Set(ids())).toEqual(new Set([91, 92]));
  home.remove(91);
  await settle();
  expect(ids()).toEqual([92]);
  list.chooseSystems([]);
  expect(ids()).toHaveLength(4);
  expect(cloud.missed).toEqual([]);
});

test('candidates are requested once, and never contain the object itself', async () => {
  const { cloud, lists } = startLists('v4', 100);
  const query = { preset_object_id: 9000, preset_object_field: 'sensor', types: [0x1018000] };
  const list = new CandidateList(lists.feeds, 'devices', query);
  cloud.fail('objects/query', { status: 500 });
  await list.refresh();
  expect(list).toMatchObject({ failure: { details: { http_status: 500 } }, isLoaded: false });
  await list.refresh();
  expect([list.items.length, list.hasMore]).toEqual([40, true]);
  await list.loadMore();
  await list.loadMore();
  expect([list.items.length, list.hasMore]).toEqual([100, false]);
  expect(names(list)).not.toContain('Pump 09000');
  expect(cloud.calls.filter(({ path }) => path.endsWith('objects/query'))).toHaveLength(2);
});

test.each(versions)(
  '%s: the objects that need attention are listed without the systems in the answer',
  async (version) => {
    const { cloud, home, lists } = startLists(version);
    for (const object of home.objects.values()) if (object.state) home.set(Number(object.id), 'state.status', 7);
    home.set(33, 'state.status', 8);
    const list = new AttentionObjects(lists.feeds);
    await list.refresh();
    const shown = () => list.items.map(({ id }) => id);
    expect(shown()).toEqual([33]);
    const { relatedObjects, systemId } = list.items[0]!;
    const system = relatedObjects.find(({ id }) => id === systemId)!;
    expect(system).toMatchObject({ name: home.objects.get(systemId!)!.name, json: { type: expect.any(Number) } });
    expect(cloud.missed).toEqual([]);
    if (version === 'v3') return;
    home.set(systemId!, 'state.status', 8);
    await settle();
    expect(shown().toSorted()).toEqual([33, systemId]);
    home.set(systemId!, 'state.status', 7);
    await settle();
    expect(shown()).toEqual([33]);
  },
);

test('the lists on all open pages reload together', async () => {
  const { cloud, lists } = startLists('v4', 3);
  const [shown, closed] = [new ObjectList(lists.feeds, 'devices'), new ObjectList(lists.feeds, 'programs')];
  lists.addOpenPage({ source: shown });
  const closePage = lists.addOpenPage({ source: closed });
  closePage();
  cloud.calls.length = 0;
  expect(await lists.reloadOpened()).toBeUndefined();
  expect(JSON.stringify(cloud.calls.map(({ params }) => params))).toMatch(/devices/);
  expect(JSON.stringify(cloud.calls.map(({ params }) => params))).not.toMatch(/programs/);
});
