import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startLists } from '../lists/testLists';
import { settle, versions } from '../realtime/testStreams';
import { SharingList } from './sharingList';

const friendId = 501;
const ids = ({ items }: SharingList) => items.map(({ id }) => id);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: a friend’s objects come with the friend’s access levels', async (version) => {
  const { cloud, home, lists, streams } = startLists(version, 50);
  home.share(33, friendId, 2);
  home.share(33, 502, 3);
  home.share(91, friendId, 1);
  home.share(27, 502, 3);
  home.share(640, friendId, 3);
  const given = new SharingList(streams, lists.services, { kind: 'devices', mode: 'given', friendId });
  await given.refresh();
  await settle();
  expect([ids(given).toSorted(), [...given.permissions].toSorted()]).toEqual([
    [33, 91],
    [
      [33, 2],
      [91, 1],
    ],
  ]);

  home.owners.set(97, friendId);
  const received = new SharingList(streams, lists.services, { kind: 'devices', mode: 'received', friendId });
  await received.refresh();
  expect([ids(received).toSorted(), received.permissions.size]).toEqual([[91, 92, 97], 0]);
  home.owners.delete(97);
  received.drop([97]);
  received.setQuery({ search: 'e' });
  await settle();
  expect(ids(received)).toEqual([]);

  const own = new SharingList(streams, lists.services, { kind: 'devices', mode: 'own', friendId });
  await own.refresh();
  expect([own.items.length, own.hasMore]).toEqual([40, true]);
  const asked = cloud.calls.length;
  own.setQuery({ search: 'PUMP' });
  await settle();
  await own.loadMore();
  expect([own.items.length, own.hasMore]).toEqual([50, false]);
  expect(cloud.calls.length - asked).toBe(version === 'v4' ? 0 : 2);
  home.add({ id: 8, type: 0x1018001, name: 'Pump 8', system_id: 412 });
  await own.refresh();
  await own.loadMore();
  expect(own.items).toHaveLength(51);
  expect(cloud.missed).toEqual([]);
});

test.each([
  ['v3', 'devices/list/sharing'],
  ['v4', 'devices/list/sharing'],
  ['v4', 'objects/query'],
] as const)('%s: a failure at %s is reported, and cleared by the next load', async (version, route) => {
  const { cloud, home, lists, streams } = startLists(version);
  home.share(33, friendId, 2);
  const list = new SharingList(streams, lists.services, { kind: 'devices', mode: 'given', friendId });
  cloud.fail(route, { status: 500 });
  await list.refresh();
  await settle();
  expect(list.failure).toMatchObject({ details: { http_status: 500 } });
  await list.refresh();
  await settle();
  expect([list.failure, list.permissions.get(33)]).toEqual([undefined, 2]);
});

test('on v4, permissions are requested for a thousand objects at a time', { timeout: 30_000 }, async () => {
  const { cloud, home, lists, streams } = startLists('v4', 2500);
  for (const id of home.objects.keys()) if (id > 1000) home.share(id, friendId, 1);
  const list = new SharingList(streams, lists.services, { kind: 'devices', mode: 'given', friendId });
  await list.refresh();
  const batches = cloud.calls
    .filter(({ path }) => path.endsWith('/sharing'))
    .map((call) => call.params.ids as number[]);
  const deviceCount = [...home.objects.values()].filter(({ type }) => Number(type) < 0x2000000).length;
  expect(batches.map((batch) => batch.length)).toEqual([1000, 1000, deviceCount - 2000]);
});
