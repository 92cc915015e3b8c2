import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { catalog } from '../../../cloud/catalog';
import { runCatalog } from '../../core/catalog/catalog';
import type { Hub } from '../../core/hub';
import { startLists } from '../../core/lists/testLists';
import { settle } from '../../core/realtime/testStreams';
import { readSettings, type Settings } from '../../core/settings/appSettings';
import { AccountList } from './accountList';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function openList(address: Record<string, string> = {}) {
  const { lists, home } = startLists('v4');
  const settings = {
    current: readSettings({}).settings,
    change: async (changes: object) => void Object.assign(settings.current, changes),
  };
  let tellDeleted: (id: number) => void = () => {};
  const removal = { onDeleted: (listener: typeof tellDeleted) => ((tellDeleted = listener), () => {}) };
  const start = () => {
    const list = new AccountList('devices', { lists, removal } as Hub, settings as Settings, address);
    list.open();
    onTestFinished(() => list.close());
    return list;
  };
  const list = start();
  await settle();
  const ids = () => list.source.items.map(({ id }) => id);
  return { list, ids, start, settings, tellDeleted, home, newCabinet: lists.services.newCabinet };
}

test('only the whole tree can be reordered, and a filter ends the reordering', async () => {
  const { list, ids, home } = await openList();
  home.set(231, 'state.status', 9);
  const narrowings: [() => void, () => void][] = [
    [() => list.change({ search: 'beds' }), () => list.change({ search: '' })],
    [() => list.change({ search: ' beds ' }), () => list.change({ search: ' ' })],
    [() => list.change({ mark: 'attention' }), () => list.change({ mark: undefined })],
    [() => list.filters.select('statuses', ['8']), () => list.filters.clear()],
  ];
  for (const [narrow, widen] of narrowings) {
    list.reorder(true);
    expect(list.isReordering).toBe(true);
    narrow();
    await settle();
    list.reorder(true);
    expect([list.isReordering, ids()]).toEqual([false, [97]]);
    widen();
    await settle();
    expect([list.isReordering, ids()]).toEqual([false, [412, 97, 230]]);
  }
  // The flat list's order and its filter by controller don't apply to the tree.
  list.change({ order: { by: 'name', isDescending: false } });
  list.filters.select('systems', ['230']);
  expect([list.canReorder, ids()]).toEqual([true, [412, 97, 230]]);
  list.toggleView();
  await settle();
  expect([list.canReorder, ids()]).toEqual([false, [230]]);
});

test('each of several moves counts, even if the cloud answers late and reports the new orders later still', async () => {
  const { list, ids, newCabinet } = await openList();
  const send = newCabinet.accountRequest.bind(newCabinet);
  vi.spyOn(newCabinet, 'accountRequest').mockImplementation(async (...request) => {
    await new Promise((resolve) => setTimeout(resolve, 1_000));
    setTimeout(() => void send(...request), 1_000);
    return {};
  });
  const moves = [list.move(undefined, 412, [230]), list.move(undefined, 230, [412]), list.move(undefined, 97, [])];
  await settle(10_000);
  await Promise.all(moves);
  expect(ids()).toEqual([230, 412, 97]);
});

test('a list is restored as the user left it', async () => {
  const { list, settings, start } = await openList();
  list.toggle(list.tree!.items[1]!);
  await settle();
  const again = start();
  await settle();
  expect(again.tree!.childrenOf(again.tree!.items[1]!)).toHaveLength(2);
  again.toggleView();
  expect(settings.current).toMatchObject({ deviceListFlat: true, deviceListExpanded: [97] });
  again.change({ search: 'beds', mark: 'hidden', order: { by: 'name', isDescending: true } });
  expect(start().state).toEqual(again.state);
  expect(start().state.isFlat).toBe(true);
});

test('a search or a filter unfolds its results, and restores the tree afterwards', async () => {
  runCatalog(catalog);
  const { list, settings, start, home } = await openList();
  const [house, beds] = list.tree!.items;
  list.toggle(beds!);
  const found = () => list.visibleObjects.map(({ name }) => name);
  list.change({ search: 'house boiler' });
  await settle();
  expect(found()).toEqual(['House', 'Guest house heating', 'Guest house boiler']);
  home.set(630, 'hidden', true);
  await settle();
  expect(found()).not.toContain('Guest house heating');
  list.change({ search: 'living' });
  await settle();
  expect(found()).toEqual(['House', 'Living room']);

  const again = start();
  await settle();
  expect(again.visibleObjects.length).toBe(2);
  again.toggle(again.tree!.items[0]!);
  await settle();
  expect(again.visibleObjects.length).toBe(1);
  expect(settings.current.deviceListExpanded).toEqual([97]);
  again.change({ search: '' });
  list.change({ search: '' });
  await settle();
  for (const { tree } of [list, again]) expect([...tree!.openIds]).toEqual([97]);
  expect(list.tree!.childrenOf(house!)).toEqual([]);

  list.change({ mark: 'attention' });
  // Nothing is unfolded until the results arrive.
  expect([...list.tree!.openIds]).toEqual([97]);
  await settle();
  expect(found()).toContain('Gate');
  list.change({ mark: undefined });
  list.filters.select('statuses', ['7']);
  await settle();
  expect(found()).toContain('Living room');
  list.filters.clear(['statuses']);
  await settle();
  expect([...list.tree!.openIds]).toEqual([97]);
});

test('the states of an address are selected in the filters, and a deleted object disappears at once', async () => {
  const { list, ids, tellDeleted } = await openList({ display_type: 'flat', state_statuses: '8,12' });
  expect([ids(), list.filters.isSelected('statuses', '8')]).toEqual([[91, 92], true]);
  expect(list.currentAddress).toEqual({ display_type: 'flat', state_statuses: '8,12' });
  tellDeleted(91);
  expect(ids()).toEqual([92]);
});

test('objects stay selected until they are folded away or the view changes, and a hidden device leaves the list', async () => {
  const { list, ids } = await openList();
  const { selection, tree } = list;
  const ticked = () => selection.items.map(({ id }) => id);
  const house = tree!.items[0]!;
  list.toggle(house);
  await settle();
  const below = tree!.childrenOf(house).map(({ id }) => id);
  expect(below.length).toBeGreaterThan(1);
  selection.toggleAll();
  expect(ticked()).toEqual([412, ...below, 97, 230]);
  // On a reload, the devices arrive after their controller.
  void list.refresh();
  await settle();
  expect([ticked().length, selection.items.every((object) => list.visibleObjects.includes(object))]).toEqual([
    below.length + 3,
    true,
  ]);
  list.toggle(house);
  expect(ticked()).toEqual([412, 97, 230]);
  list.change({ order: { by: 'name', isDescending: false } });
  expect(selection.isOn).toBe(true);
  list.toggleView();
  await settle();
  expect(selection.isOn).toBe(false);

  const [device] = list.source.items.filter(({ isSystem }) => !isSystem);
  for (const object of [house, device!]) object.applySnapshot({ hidden: true });
  list.dropMismatches([house, device!]);
  expect([ids().includes(412), ids().includes(device!.id)]).toEqual([true, false]);
});
