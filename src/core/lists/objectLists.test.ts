import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { makeClients } from '../api/testClients';
import type { JsonMap } from '../json/json';
import { Streams } from '../realtime/eventStream';
import { Lists } from './lists';
import type { ObjectList } from './objectLists';

const pump = 0x1018001;

/** An account with so many further devices, on a server that speaks v3. */
function start(deviceCount = 0) {
  const { cloud, ...clients } = makeClients('new', buildSettings.firstServer);
  const { home } = cloud.accounts[0]!;
  const newDevice = (id: number, name = `Pump ${String(id).padStart(5, '0')}`): JsonMap => ({
    id,
    type: pump,
    name,
    system_id: 412,
    parent_id: 412,
    order: id,
    state: { status: 7, value: 1 },
  });
  for (let i = 0; i < deviceCount; i++) home.objects.set(9000 - i, newDevice(9000 - i));
  const streams = new Streams({ ...clients, http: httpOver(cloud.fetch) });
  const send = (type: string, body: JsonMap | string) => [...cloud.streams.open].at(-1)!.send(type, body);
  return { cloud, home, newDevice, send, lists: new Lists(streams), ...clients };
}

const settle = (ms = 10) => vi.advanceTimersByTimeAsync(ms);
const names = ({ items }: ObjectList) => items.map(({ name }) => name);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('devices come in the asked order, 40 more at a time, and one added elsewhere changes nothing of that', async () => {
  const { cloud, home, newDevice, lists } = start(120);
  const list = lists.objects('devices');
  list.setQuery({ search: 'pump', order: { by: 'name', isDescending: true } });
  expect(cloud.streams.open.size).toBe(0);
  await list.refresh();
  const expected = Array.from({ length: 120 }, (_, i) => `Pump 0${9000 - i}`);
  expect(names(list)).toEqual(expected.slice(0, 40));

  home.add(newDevice(7, 'Pump, new'));
  await settle();
  expect(names(list)).toEqual([...expected.slice(0, 40), 'Pump, new']);
  expect(list.hasMore).toBe(true);
  home.remove(7);
  await settle();
  await Promise.all([list.loadMore(), list.loadMore()]);
  expect(names(list)).toEqual(expected.slice(0, 80));
  await list.loadMore();
  expect(names(list)).toEqual(expected);
  expect(list.hasMore).toBe(false);
  expect(cloud.streams.open.size).toBe(1);

  await list.refresh();
  expect(list.items).toHaveLength(40);
  expect(cloud.missed).toEqual([]);
});

test('a reading changes in the object that is shown, and one event is one redraw', async () => {
  const { home, lists, send } = start(40);
  const list = lists.objects('devices', { text: 'pump' });
  await list.refresh();
  const [first] = list.items;
  const seen: unknown[] = [];
  const stop = autorun(() =>
    seen.push(list.items.reduce((sum, object) => sum + Number(object.valueAt('state.value')), 0)),
  );
  home.set(first!.id, 'state.value', 5);
  await settle();
  send('update', {
    updates: list.items.map(({ id }) => ({ instance: { root: 'objects', id }, jsonpath: '$.state.value', value: 2 })),
  });
  await settle();
  await list.reload();
  stop();
  expect(seen).toEqual([40, 44, 80, 44]);
  expect(list.items[0]).toBe(first);
});

test('broken records and events are left out, the rest shows in the order of the cloud', async () => {
  const { lists, send } = start();
  const list = lists.objects('devices');
  await list.refresh();
  send('create', '{"objects":{"30":{"id":30,"name":"b"},"5":7,"x":{"name":"no id"},"4":{"id":4,"name":"a"}}}');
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

test.each([
  [{ pages: { current: 1, quantity: 3 } }, 1, true],
  [{ pages: { current: 2, count: 2 } }, 40, false],
  [null, 40, true],
  [null, 39, false],
])('with pagination %j and %d objects, more to come: %s', async (pagination, count, hasMore) => {
  const { lists, send } = start();
  const list = lists.objects('devices');
  await list.refresh();
  const objects = Object.fromEntries(Array.from({ length: count }, (_, id) => [id, { id }]));
  send('create', { objects, pagination });
  await settle();
  expect([list.items.length, list.hasMore]).toEqual([count, hasMore]);
});

test('a failed load tells why, and the list comes by itself later', async () => {
  const { cloud, lists } = start();
  const list = lists.objects('programs');
  cloud.fail('sse/programs/list', { status: 502 });
  await list.refresh();
  expect(list).toMatchObject({ isLoading: false, isLoaded: false, failure: { details: { http_status: 502 } } });
  await settle(5_000);
  expect(list).toMatchObject({ isLoaded: true, failure: undefined });
  expect(list.items).not.toEqual([]);
});

test('without a connection the last data stays, is marked after a minute, and catches up alone', async () => {
  const { cloud, home, lists } = start();
  const list = lists.objects('devices', { text: 'living' });
  await list.refresh();
  const marks: boolean[] = [];
  const stop = autorun(() => marks.push(list.isLost));
  for (let i = 0; i < 12; i++) cloud.fail('sse/devices/list', { status: 502 });
  cloud.streams.closeAll();
  home.set(list.items[0]!.id, 'name', 'Living room, new');
  await settle(60_000);
  expect([names(list), marks]).toEqual([['Living room'], [false, true]]);
  await settle(5_000);
  expect([names(list), marks]).toEqual([['Living room, new'], [false, true, false]]);
  stop();
});

test('a new question takes the place of the one before; the same one asks nothing', async () => {
  const { cloud, lists } = start(3);
  const list = lists.objects('devices');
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
});

test('nothing of an account shows after it was left, and a closed list asks for nothing', async () => {
  const { access, cloud, lists } = start();
  const [left, closed] = [lists.objects('devices'), lists.objects('devices')];
  await closed.refresh();
  closed.close();
  closed.setQuery({ search: 'x' });
  await closed.refresh();
  const loading = left.refresh();
  access.switchTo({ token: cloud.signIn('ann@home.test', 'new') });
  await loading;
  await settle();
  expect(left).toMatchObject({ items: [], isLoading: false, isLoaded: false });
  expect(cloud.calls).toHaveLength(2);
});

test('a deleted system takes along what lies below it', async () => {
  const { lists } = start();
  const list = lists.objects('devices');
  await list.refresh();
  list.drop([412]);
  expect(list.items.length).toBeGreaterThan(0);
  expect(list.items.filter(({ id, systemId }) => id === 412 || systemId === 412)).toEqual([]);
});

test('objects of a system without connection are marked, wherever they are shown', async () => {
  const { home, lists } = start();
  const states = lists.systemStates('devices');
  const list = lists.objects('devices', { text: 'living' });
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
});
