import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settle, versions } from '../realtime/testStreams';
import { SearchSource } from './search';
import { startLists } from './testLists';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: a search contains all 2300 objects', { timeout: 30_000 }, async (version) => {
  const { cloud, home, feeds, newCabinet, store } = startLists(version);
  for (let id = 5000; home.objects.size < 2300; id++) home.objects.set(id, { id, type: 0x1018001, name: `${id}` });
  cloud.streams.sendsHashLast = true;
  const search = new SearchSource(feeds, newCabinet, store);
  await search.refresh();
  await settle(100);
  expect([search.items.length, search.isLoadingMore, search.failure]).toEqual([2300, false, undefined]);
  const asked =
    version === 'v3'
      ? cloud.calls.flatMap(({ params }) => params.cursor ?? [])
      : cloud.calls
          .filter(({ path }) => path.endsWith('objects/sse/add'))
          .map(({ params }) => (params.filter as { ids: number[] }).ids.length);
  expect(asked.slice(-3)).toEqual(version === 'v3' ? [1000, 2000, 3000] : [1000, 1000, 300]);

  home.remove(5000);
  home.add({ id: 4000, type: 0x1018001, name: 'New' });
  cloud.streams.forget();
  cloud.streams.closeAll();
  await settle(10_000);
  expect([search.items.length, search.items.some(({ id }) => id === 4000)]).toEqual([2300, true]);
  search.close();
  expect(cloud.missed).toEqual([]);
});

test.each(versions)('%s: objects know running commands, and a refusal is told after the search', async (version) => {
  const { cloud, feeds, home, newCabinet, notices, store, sent } = startLists(version);
  const delay = 'settings.delay';
  const find = async () => {
    const search = new SearchSource(feeds, newCabinet, store);
    await search.refresh();
    const lights = search.items.find(({ id }) => id === 602)!;
    search.openObject(lights);
    return { search, lights };
  };
  const first = await find();
  const change = (value: number) => first.lights.sendObjectCommand(0, { settings: { delay: value } }, new Set([delay]));
  void change(5);
  await settle();
  const late = await find();
  const isPending = () => [first, late].map(({ lights }) => lights.isPathPending(delay));
  expect([sent().length, ...isPending()]).toEqual([1, true, true]);
  await settle(1_000);
  expect(isPending()).toEqual([false, false]);

  home.disturb({ code: 0x20006 });
  void change(6);
  await settle(100);
  for (const { search } of [first, late]) search.close();
  expect([first, late].map(({ lights }) => lights.isControllable)).toEqual([false, false]);
  await settle(3_000);
  expect(notices.current?.title).toBe('Система не на связи');
  expect(cloud.streams.open.size).toBe(version === 'v3' ? 0 : 1);
});

test('a failure while further objects load stands until they have loaded', async () => {
  const { cloud, home, feeds, newCabinet, store } = startLists('v3');
  const search = new SearchSource(feeds, newCabinet, store);
  cloud.fail('objects/search/add', { status: 500 });
  await search.refresh();
  await settle();
  home.add({ id: 4000, type: 0x1018001, name: 'New' });
  await settle();
  expect(search.items.some(({ id }) => id === 4000)).toBe(true);
  expect(search).toMatchObject({ failure: { details: { http_status: 500 } }, isLoadingMore: false });
  await search.refresh();
  await settle();
  expect(search.failure).toBeUndefined();
});
