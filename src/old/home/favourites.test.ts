import { expect, onTestFinished, test, vi } from 'vitest';
import { TimeoutFailure } from '../../core/api/errors';
import { makeClients } from '../../core/api/testClients';
import { Notices } from '../../core/notices';
import { type ObjectServices, ObjectStore } from '../../core/objects/objectStore';
import { Favourites } from './favourites';

/** The favourites A to D; the account has the controllers "Cottage" and "Workshop". */
async function openBoard() {
  const clients = makeClients('old');
  const { cloud, oldCabinet, foreground } = clients;
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  for (const id of home.objects.keys()) home.set(id, 'lk.favorite', 0);
  home.favouriteOrder = [...'ABCD'].map((name, at) => {
    home.put(501 + at, 7041, name, 3012, { 'lk.favorite': 1 });
    return 501 + at;
  });
  const notices = new Notices();
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const hub = { objects, removal: { onDeleted: () => () => {} } };
  const newFavourites = () => new Favourites({ oldCabinet, notices, foreground }, hub);
  const favourites = newFavourites();
  favourites.open();
  onTestFinished(() => favourites.close());
  await favourites.reload();
  await favourites.systemsPager.loadAll();
  const names = () => favourites.items.map(({ name }) => name).join('');
  const tile = (name: string) => favourites.items.find((item) => item.name === name)!;
  /** The changes sent since the last call, without requests that only read. */
  const newChanges = () =>
    cloud.calls.splice(0).flatMap(({ path, params }) => {
      const { token: _token, ...values } = params;
      return /\/(list|get)_|info_about/.test(path) ? [] : [values];
    });
  newChanges();
  return { ...clients, home, objects, newFavourites, favourites, notices, names, tile, newChanges };
}

test('a dragged tile changes places with each tile that it passes, and the order is sent after the removals', async () => {
  const { favourites, names, tile, newChanges } = await openBoard();
  favourites.startSorting();
  favourites.sortMode!.startDragging(tile('A'));
  for (const name of ['B', 'B', 'A', 'C']) favourites.sortMode!.dragOver(tile(name));
  favourites.sortMode!.stopDragging();
  favourites.sortMode!.dragOver(tile('D'));
  expect(names()).toBe('BCAD');
  favourites.sortMode!.remove(tile('C'));
  await favourites.sortMode!.save();
  expect([names(), favourites.isSorting]).toEqual(['BAD', false]);
  expect(newChanges()).toEqual([{ id_objects: ['503'] }, { new_sort_order: [502, 501, 504] }]);

  favourites.startSorting();
  await favourites.sortMode!.save();
  expect(newChanges()).toEqual([]);
});

test('the order is sent without tiles that another phone has removed, even if the app is left meanwhile', async () => {
  const { home, lifecycle, favourites, names, tile, newChanges } = await openBoard();
  favourites.startSorting();
  favourites.sortMode!.startDragging(tile('A'));
  favourites.sortMode!.dragOver(tile('C'));
  home.set(502, 'lk.favorite', 0);
  const saving = favourites.sortMode!.save();
  lifecycle.isActive = false;
  await saving;
  expect([names(), favourites.isSorting, newChanges()]).toEqual(['CAD', false, [{ new_sort_order: [503, 501, 504] }]]);
});

test('after a refusal sort mode stays, and "Cancel" brings the old board back', async () => {
  const { cloud, favourites, notices, names, tile, newChanges } = await openBoard();
  const swap = () => {
    favourites.sortMode!.startDragging(tile('A'));
    favourites.sortMode!.dragOver(tile('B'));
  };
  cloud.fail('objects/delete_favorite_objects', { status: 500 });
  favourites.startSorting();
  swap();
  favourites.sortMode!.remove(tile('D'));
  await favourites.sortMode!.save();
  expect([names(), favourites.isSorting, notices.current?.tone]).toEqual(['BAC', true, 'error']);
  expect(newChanges().length).toBe(1);
  favourites.sortMode!.cancel();
  expect([names(), favourites.isSorting]).toEqual(['ABCD', false]);

  // If only the order is refused, the removed tile is gone, and isn't removed again.
  cloud.fail('objects/change_sort_number_favorite_object', { status: 500 });
  favourites.startSorting();
  swap();
  favourites.sortMode!.remove(tile('D'));
  await favourites.sortMode!.save();
  expect([names(), favourites.isSorting]).toEqual(['BAC', true]);
  newChanges();
  await favourites.sortMode!.save();
  expect(newChanges()).toEqual([{ new_sort_order: [502, 501, 503] }]);
});

test('after a lost answer, "Cancel" shows the board as the cloud has it', async () => {
  const { oldCabinet, favourites, names, tile } = await openBoard();
  favourites.startSorting();
  favourites.sortMode!.remove(tile('D'));
  const send = oldCabinet.legacyRequest.bind(oldCabinet);
  vi.spyOn(oldCabinet, 'legacyRequest').mockImplementationOnce(async (...request) => {
    await send(...request);
    throw new TimeoutFailure(0);
  });
  await favourites.sortMode!.save();
  favourites.sortMode!.cancel();
  await expect.poll(names).toBe('ABC');
});

test('there is a page for each controller that isn’t hidden, and one for controllers of other users', async () => {
  const { home, favourites } = await openBoard();
  const pages = async () => {
    await favourites.reload();
    await favourites.systemsPager.loadAll();
    return favourites.pages.map(({ key, hasTab }) => [key, hasTab, favourites.itemsOn(key).length]);
  };
  const all = ['all', true, 4];
  expect(await pages()).toEqual([all, [3012, true, 4], [3013, false, 0]]);
  home.set(3013, 'is_hidden', true);
  expect(await pages()).toEqual([all, [3012, true, 4]]);
  home.set(501, 'id_system', 999);
  expect(await pages()).toEqual([all, [3012, true, 3], ['foreign', true, 1]]);
});

test('the tabs come together with the tiles, whether the controllers load before or after them', async () => {
  const { home, objects, newFavourites } = await openBoard();
  home.set(501, 'id_system', 3013);
  objects.resetObjectStore();
  const tabsOf = ({ pages }: Favourites) => pages.flatMap(({ key, hasTab }) => (hasTab ? [key] : []));
  const tilesFirst = newFavourites();
  await tilesFirst.reload();
  expect(tabsOf(tilesFirst)).toEqual(['all']);
  await tilesFirst.systemsPager.loadAll();
  expect(tabsOf(tilesFirst)).toEqual(['all', 3012, 3013]);

  const controllersFirst = newFavourites();
  expect(tabsOf(controllersFirst)).toEqual([]);
  await controllersFirst.reload();
  expect(tabsOf(controllersFirst)).toEqual(['all', 3012, 3013]);
});

test('the next account does not get the controllers that are being loaded again for the last one', async () => {
  const { access, objects, favourites } = await openBoard();
  expect(objects.forHolders.systems).toHaveLength(2);
  const loading = favourites.systemsPager.loadAll();
  access.switchTo({ token: 'next' });
  await loading;
  expect(objects.forHolders.systems).toBeUndefined();
});

test('a new favourite is highlighted on a page that has it, until another page is shown', async () => {
  const { favourites, tile } = await openBoard();
  favourites.showPage(3013);
  favourites.highlight([502, 999]);
  expect([favourites.newestFavourite, favourites.shownPage]).toEqual([tile('B'), 'all']);
  favourites.showPage(3012);
  expect(favourites.newestFavourite).toBeUndefined();
  favourites.highlight([502]);
  expect([favourites.newestFavourite, favourites.shownPage]).toEqual([tile('B'), 3012]);
});
