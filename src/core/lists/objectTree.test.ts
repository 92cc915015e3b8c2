import { autorun, when } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CloudObject } from '../objects/cloudObject';
import { settle, versions } from '../realtime/testStreams';
import { objectTree, type ObjectTree } from './objectTree';
import { startLists } from './testLists';

const idsOf = (objects: readonly CloudObject[]) => objects.map(({ id }) => id);
const byId = (tree: ObjectTree, id: number) => tree.items.find((object) => object.id === id)!;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: objects that were open open again, even after a restart of the cloud', async (version) => {
  const { cloud, home, lists } = startLists(version);
  const tree = objectTree(lists, 'devices', [97, 5]);
  await tree.refresh();
  await settle();
  expect(idsOf(tree.items)).toEqual([412, 97, 230]);
  const greenhouse = byId(tree, 97);
  expect(idsOf(tree.childrenOf(greenhouse))).toEqual([91, 92]);
  expect(tree.branchOf(greenhouse)?.state).toBe('loaded');

  cloud.streams.forget();
  cloud.streams.closeAll();
  home.remove(92);
  home.add({ id: 5, type: 0x1001006, name: 'Sauna', system_id: 5, parent_id: null, order: 90 });
  home.add({ id: 6, type: 0x100c001, name: 'Stove', system_id: 5, parent_id: 5, order: 91 });
  await settle(10_000);
  expect(idsOf(tree.items)).toEqual([412, 97, 230, 5]);
  expect(idsOf(tree.childrenOf(byId(tree, 97)))).toEqual([91]);
  expect(idsOf(tree.childrenOf(byId(tree, 5)))).toEqual([6]);
  home.remove(97);
  await settle();
  expect(idsOf(tree.items)).toEqual([412, 230, 5]);
  tree.drop([5]);
  expect([...tree.openIds, ...idsOf(tree.items)]).toEqual([97, 5, 412, 230]);
  expect(cloud.missed).toEqual([]);
});

test('a "settings" event updates known objects, and adds no others', async () => {
  const { cloud, lists } = startLists('v3');
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  const instance = { root: 'objects', id: 230 };
  [...cloud.streams.open].at(-1)!.send('settings', {
    objects: { 97: { id: 97, name: 'Glasshouse', order: 900 }, 5: { id: 5, type: 0x1001006, name: 'Sauna' } },
    updates: [{ instance, jsonpath: 'name', value: 'Shed' }],
  });
  await settle();
  expect(tree.items.map(({ name }) => name)).toEqual(['House', 'Shed', 'Glasshouse']);
});

test('an object that one event removes and adds again is listed once', async () => {
  const { cloud, home, lists } = startLists('v3');
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  const updates = ['delete', 'add'].map((operation) => ({
    jsonpath: '',
    operation,
    key: 230,
    value: home.objects.get(230)!,
  }));
  [...cloud.streams.open].at(-1)!.send('update', { updates });
  await settle();
  expect(idsOf(tree.items)).toEqual([412, 97, 230]);
});

test('a level stays as it is while one of its objects has no order', async () => {
  const { home, lists } = startLists('v4');
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  home.add({ id: 5, type: 0x1001006, name: 'Sauna', system_id: 5, parent_id: null });
  await settle();
  expect(idsOf(tree.items)).toEqual([412, 97, 230, 5]);
});

test('a device that is shared without its controller is at the top, also if that happens later', async () => {
  const { home, lists } = startLists('v4');
  const share = (id: number) => home.add({ id, type: 0x1018001, name: `Pump ${id}`, system_id: 8, parent_id: 8 });
  share(5);
  const tree = objectTree(lists, 'devices', [97]);
  await tree.refresh();
  share(6);
  await settle();
  expect(idsOf(tree.items)).toEqual([412, 97, 230, 5, 6]);
  expect(idsOf(tree.childrenOf(byId(tree, 97)))).toEqual([91, 92]);
  home.remove(97, ({ id }) => id === 91);
  await settle();
  expect(idsOf(tree.items)).toEqual([412, 230, 5, 6, 91]);
});

test('what is below open objects stays while the tree is refreshed', async () => {
  const { cloud, lists } = startLists('v4');
  const tree = objectTree(lists, 'devices', [97]);
  await tree.refresh();
  await settle();
  cloud.calls.length = 0;
  const seen: number[][] = [];
  const stop = autorun(() => seen.push(idsOf(tree.childrenOf(byId(tree, 97)))));
  await tree.refresh();
  await settle();
  stop();
  expect(seen.filter((ids) => String(ids) !== '91,92')).toEqual([]);
  expect(cloud.calls).toHaveLength(1);
});

test('an open object counts as loaded once its children are there', async () => {
  const { lists } = startLists('v4');
  const tree = objectTree(lists, 'devices', [412, 97, 230]);
  await tree.refresh();
  const counts = tree.items.map(async (object) => {
    await when(() => tree.branchOf(object)?.state === 'loaded');
    return tree.childrenOf(object).length;
  });
  await settle();
  expect(await Promise.all(counts)).toEqual([14, 2, 0]);
});

test('each opened object tells that its children failed to load, until the cloud has sent them', async () => {
  const { cloud, lists } = startLists('v4');
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  await settle();
  cloud.fail('objects/sse/add', { status: 502 });
  const opened = [412, 97].map((id) => byId(tree, id));
  for (const object of opened) void tree.unfold(object);
  const branches = () => opened.map((object) => [tree.branchOf(object)?.state, tree.childrenOf(object).length].join());
  await settle();
  expect(branches()).toEqual(['failed,0', 'failed,0']);
  await settle(3_000);
  expect(branches()).toEqual(['loaded,14', 'loaded,2']);
});

test('a tree is refreshed even if the cloud refuses the children of an opened object', async () => {
  const { cloud, lists } = startLists('v4');
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  for (const load of [() => tree.unfold(byId(tree, 97)), () => tree.refresh()]) {
    cloud.fail('objects/sse/add', { status: 403 });
    void load();
    await settle();
    expect([tree.failure, tree.branchOf(byId(tree, 97))?.state]).toEqual([undefined, 'failed']);
  }
});

test('quick taps send one request; children that failed to load are requested again', async () => {
  const { cloud, lists } = startLists('v3');
  const tree = objectTree(lists, 'programs', []);
  await tree.refresh();
  const house = byId(tree, 412);
  const asked = () => cloud.calls.filter(({ path }) => path.endsWith('/hierarchy/add')).length;
  cloud.fail('programs/hierarchy/add', { status: 502 });
  await tree.unfold(house);
  expect(tree.branchOf(house)).toMatchObject({ state: 'failed', error: { details: { http_status: 502 } } });
  void tree.unfold(house);
  tree.fold(house);
  await tree.unfold(house);
  await settle();
  expect([asked(), idsOf(tree.childrenOf(house))]).toEqual([2, [640, 660]]);
  const [heating] = tree.childrenOf(house);
  await tree.unfold(heating!);
  await settle();
  expect(idsOf(tree.childrenOf(heating!))).toEqual([652, 641, 647]);
});

test('children that a v3 server has sent count as loaded, even if all its responses get lost', async () => {
  const { lists } = startLists('v3');
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  const { newCabinet } = lists.services;
  const send = newCabinet.accountRequest.bind(newCabinet);
  const request = vi.spyOn(newCabinet, 'accountRequest').mockImplementation(async (...parameters) => {
    setTimeout(() => void send(...parameters), 10);
    throw new Error('The link broke');
  });
  const greenhouse = byId(tree, 97);
  await tree.unfold(greenhouse);
  await settle(1_000);
  expect([tree.branchOf(greenhouse)?.state, idsOf(tree.childrenOf(greenhouse))]).toEqual(['loaded', [91, 92]]);
  expect(request).toHaveBeenCalledTimes(2);
});

test.each(versions)('%s: the only controller of an account opens by itself', async (version) => {
  const { home, lists } = startLists(version);
  home.remove(97);
  home.remove(230);
  const tree = objectTree(lists, 'programs');
  await tree.refresh();
  await settle();
  expect(idsOf(tree.childrenOf(byId(tree, 412)))).toEqual([640, 660]);
});

test.each(versions)('%s: a controller moves to where it is dropped, and back when that is refused', async (version) => {
  const { cloud, home, lists } = startLists(version);
  for (const id of [1, 2, 3, 4, 5]) home.add({ id, type: 0x1001006, name: `S${id}`, system_id: id, order: id - 10 });
  for (const id of [1, 2, 3, 4, 5]) home.add({ id: 10 + id, type: 0x100c001, name: '', system_id: id, parent_id: id });
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  const first = () => idsOf(tree.items).slice(0, 5);
  const sent = () => cloud.calls.filter(({ method }) => method === 'PATCH').map(({ params }) => params);
  const cases: [number, number, number, number[]][] = [
    [1, 3, -7, [1, 3, 2, 4, 5]],
    [3, 1, -8, [1, 4, 3, 2, 5]],
    [0, 5, -5, [4, 3, 2, 5, 1]],
    [4, 0, -9, [1, 4, 3, 2, 5]],
  ];
  for (const [from, to, order, ids] of cases) {
    const { id } = tree.items[from]!;
    const moving = tree.move(undefined, from, to);
    expect(first()).toEqual(ids);
    await moving;
    await settle();
    expect([sent().at(-1), first()]).toEqual([{ object_id: id, order }, ids]);
  }

  await tree.move(undefined, 2, 3);
  expect(sent()).toHaveLength(4);
  for (const _ of [1, 2]) cloud.fail('devices/order', { status: 502 });
  const failedMoves = await Promise.allSettled([tree.move(undefined, 0, 3), tree.move(undefined, 1, 5)]);
  expect(failedMoves.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(first()).toEqual([1, 4, 3, 2, 5]);
  home.set(3, 'order', -8);
  await settle();
  await expect(tree.move(undefined, 0, 2)).rejects.toThrow('no place');
  for (const id of [2, 5]) home.set(id, 'order', -4);
  await settle();
  await expect(tree.move(undefined, 4, 3)).rejects.toThrow('no place');
  expect(sent()).toHaveLength(6);
});

test.each(versions)('%s: a move whose answer got lost shows as the cloud has it', async (version) => {
  const { lists } = startLists(version);
  const tree = objectTree(lists, 'devices', []);
  await tree.refresh();
  const { newCabinet } = lists.services;
  const send = newCabinet.accountRequest.bind(newCabinet);
  vi.spyOn(newCabinet, 'accountRequest').mockImplementationOnce(async (...request) => {
    await send(...request);
    await settle();
    throw new Error('The link broke');
  });
  await expect(tree.move(undefined, 0, 2)).rejects.toThrow('broke');
  await settle();
  expect(idsOf(tree.items)).toEqual([97, 412, 230]);
});
