/*
 * Runs the board against a simulated cloud, mostly with both stream versions. Each test loads the
 * board, changes something through the cloud, another client or the board's own objects, lets the
 * events settle, and compares what the board shows. Timers are fake, so long absences cost no real
 * time, and they have to be installed before a board is started.
 */
import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settle, type Version, versions } from '../realtime/testStreams';
import { DashboardBoard } from './dashboardBoard';
import { startLists } from './testLists';

function startBoard(version: Version) {
  const { lists, store, ...others } = startLists(version);
  return { ...others, store, board: new DashboardBoard(lists.feeds, store) };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: the board follows its workspaces, tiles and objects', async (version) => {
  const { cloud, home, newCabinet, board } = startBoard(version);
  await board.refresh();
  const shown = () => board.tiles.map(({ workspaceId, object }) => [workspaceId, object?.id]);
  const workspaces = [
    { id: 1, name: 'Home', order: 0 },
    { id: 2, name: 'Basement', order: 1 },
  ];
  expect([board.workspaces, board.selectedWorkspace]).toEqual([workspaces, 1]);
  // Compared as sets, since several tiles may show one object. A tile without an object would add
  // `undefined` to the second set and fail the test.
  expect(new Set(board.items.map(({ id }) => id))).toEqual(new Set(shown().map(([, id]) => id)));
  // Workspace 1, row 2, column 1 gives 121, so ascending numbers mean an order by workspace, then
  // row, then column.
  const places = board.tiles.map(({ workspaceId, row, column }) => workspaceId! * 100 + row! * 10 + column!);
  expect(places).toEqual(places.toSorted((one, other) => one - other));

  let grids = 0;
  // Adds 1 per run as long as there are tiles. The first run happens at once, so a final 1 means
  // that the new value of object 33 didn't make the list of tiles change.
  const stop = autorun(() => (grids += Math.sign(board.tiles.length)));
  home.set(33, 'state.value', 30);
  await settle();
  stop();
  expect([grids, board.items.find(({ id }) => id === 33)!.valueAt('state.value')]).toEqual([1, 30]);

  // The order of -1 puts the workspace before the existing 0 and 1, which is why its tile is
  // expected first. The entities in the name have to arrive as plain quotes.
  await newCabinet.v3Call('widgets/workspaces', 'POST', { name: '&quot;First&quot;', order: -1 });
  const tile = { workspace_id: 3, column: 0, row: 0, size: 1, object_id: 91, settings: { preset: 1 } };
  await newCabinet.v3Call('widgets/one', 'POST', tile);
  await settle();
  const beds = board.items.find(({ id }) => id === 91)!;
  expect([shown()[0], beds.isControllable]).toEqual([[3, 91], true]);
  expect(board.workspaces[0]!.name).toBe('"First"');
  board.selectWorkspace(3);
  // No workspace has this id, so the selection has to stay at 3.
  board.selectWorkspace(77);
  expect(board.selectedWorkspace).toBe(3);
  await newCabinet.v3Call('widgets/workspaces', 'DELETE', { ids: [3] });
  await settle(1_000);
  // Deleting the selected workspace moves the selection back to the first one, and takes its tile
  // along.
  expect([board.selectedWorkspace, board.workspaces.length, shown().length]).toEqual([1, 2, 13]);
  expect(beds.control).toBeUndefined();
  board.close();
  await settle();
  expect([cloud.streams.open.size, cloud.missed]).toEqual([version === 'v3' ? 0 : 1, []]);
});

test.each(versions)('%s: a command of one object leaves the others of the board as they are', async (version) => {
  const { board } = startBoard(version);
  await board.refresh();
  const [thermometer, relay] = [33, 602].map((id) => board.items.find((item) => item.id === id)!);
  // Read before the command, as a changed revision would mean that the relay was touched as well.
  const { revision } = relay!;
  // Not awaited, so that the pending name can be checked before the cloud has answered.
  void thermometer!.sendObjectCommand(0, { name: 'Hall' }, new Set(['name']), { name: 'Hall' });
  expect(thermometer!.isPathPending('name')).toBe(true);
  await settle(2000);
  expect([thermometer!.name, thermometer!.isPathPending('name'), relay!.revision]).toEqual(['Hall', false, revision]);
  board.close();
});

test('a new tile knows the command that its object is running', async () => {
  const { home, newCabinet, board } = startBoard('v4');
  await board.refresh();
  // The command starts before the board has a tile for object 91, so the tile can't rely on having
  // seen the start; it has to learn of the command when it is added.
  home.runCommand({ objectId: 91, code: 5, payload: {} });
  await settle();
  const tile = { workspace_id: 1, column: 0, row: 90, size: 1, object_id: 91, settings: { preset: 1 } };
  await newCabinet.v3Call('widgets/one', 'POST', tile);
  await settle();
  const beds = board.items.find(({ id }) => id === 91)!;
  expect(beds.isPathPending('command.5')).toBe(true);
  await settle(1_000);
  expect(beds.isPathPending('command.5')).toBe(false);
  board.close();
});

test.each(versions)('%s: a tile is no longer busy if its command has ended while the app was away', async (version) => {
  const { board, notices, setActive } = startBoard(version);
  await board.refresh();
  const relay = board.items.find(({ id }) => id === 602)!;
  void relay.sendObjectCommand(0, { name: 'Lamp' }, new Set(['name']), { name: 'Lamp' });
  await settle(100);
  // The app goes away with the command still under way and returns long after. The name has to be
  // current, nothing may stay pending, and no notice may appear.
  setActive(false);
  await settle(95_000);
  setActive(true);
  await settle(5_000);
  expect([relay.name, relay.isPathPending('name'), notices.current]).toEqual(['Lamp', false, undefined]);
  board.close();
});

test.each(versions)('%s: a tile is back once its object has been taken away and shared again', async (version) => {
  const { home, board, setActive } = startBoard(version);
  await board.refresh();
  // Kept from before the removal, so that the very same object can be shared again.
  const relay = home.objects.get(602)!;
  home.remove(602);
  await settle();
  expect(board.items.some(({ id }) => id === 602)).toBe(false);
  setActive(false);
  await settle(95_000);
  // Added while the app is still inactive, so the board has to discover the object on its return.
  home.add(relay);
  setActive(true);
  await settle(5_000);
  expect(board.tiles.some(({ object }) => object?.id === 602)).toBe(true);
  board.close();
});

test.each(versions)('%s: a large boiler block has its modules open, a small one has not', async (version) => {
  const { cloud, home, newCabinet, board } = startBoard(version);
  const module = { type: 0x1028001, system_id: 412, parent_id: 700, state: { status: 7 } };
  // The children are given in both forms, as a map with an id and as a bare id; both modules are
  // expected in the open block.
  home.add({ id: 700, type: 0x1029001, name: 'Boilers', system_id: 412, dashboard: { children: [{ id: 701 }, 702] } });
  for (const id of [701, 702]) home.add({ ...module, id, name: `Module &#171;${id}&#187;` });
  await board.refresh();
  const add = (preset: number) =>
    newCabinet.v3Call('widgets/one', 'POST', {
      workspace_id: 1,
      column: 0,
      row: 50 + preset,
      size: 1,
      object_id: 700,
      settings: { preset },
    });
  // Matches the block 700 as well as its modules, so a count of 0 means that the small tile has
  // requested none of them.
  const streamed = () => cloud.calls.filter(({ path }) => /devices\/70\d\/$/.test(path)).length;
  await add(1);
  await settle();
  expect(streamed()).toBe(0);
  await add(2);
  await settle();
  const block = board.items.find(({ id }) => id === 700)!;
  expect(block.children.map(({ name }) => name).toSorted()).toEqual(['Module «701»', 'Module «702»']);
  board.close();
  await settle();
  expect(cloud.streams.open.size).toBe(version === 'v3' ? 0 : 1);
});

test.each(versions)('%s: a change of a tile’s member leaves all tiles on the board', async (version) => {
  const { cloud, board } = startBoard(version);
  await board.refresh();
  const places = () => board.tiles.map(({ id, row }) => [id, row]);
  const [[first], ...others] = places() as [[number, number], ...[number, number][]];
  // Sends to the stream opened last, and bypasses the cloud's own objects, so the test can deliver
  // partial changes.
  const send = (body: object) => [...cloud.streams.open].at(-1)!.send('update', JSON.stringify(body));
  const change = { instance: { root: 'widgets', id: first }, jsonpath: '', key: 'row' };
  send({ updates: [{ ...change, operation: 'delete' }] });
  // Carries neither a row nor any workspaces. The row deleted before has to stay undefined, and
  // both workspaces have to remain.
  send({ widgets: { [first]: { id: first, size: 2 } }, workspaces: [] });
  await settle();
  expect([board.workspaces.length, places()]).toEqual([2, expect.arrayContaining([[first, undefined], ...others])]);
  // The path is "$" here and empty in the deletion above; both have to address the tile itself.
  send({ updates: [{ ...change, jsonpath: '$', operation: 'add', value: 7 }] });
  await settle();
  expect(places()).toContainEqual([first, 7]);
  // The tile has to be neither dropped nor doubled by the three events.
  expect(board.tiles).toHaveLength(others.length + 1);
});
