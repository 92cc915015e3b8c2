import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { DoubtFailure, TimeoutFailure } from '../api/errors';
import type { JsonMap } from '../json/json';
import { deepCopyJson } from '../json/write';
import { DashboardBoard } from '../lists/dashboardBoard';
import { startLists } from '../lists/testLists';
import { BackgroundFailure } from '../loading';
import { Notices } from '../notices';
import { settle } from '../realtime/testStreams';
import { Settings } from '../settings/appSettings';
import { SettingsDocument } from '../settings/settingsDocument';
import { UserSettings } from '../settings/userSettings';
import { Dashboard } from './dashboard';
import { moveTile } from './layout';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The settings of an account that has none yet. */
class EmptySettings extends SettingsDocument {
  protected async fetch(): Promise<JsonMap> {
    return {};
  }
  protected async save() {}
}

/** The dashboard of an account on the stand-in cloud, with one 2 × 1 tile in its third workspace. */
async function start(settings: SettingsDocument = new EmptySettings()) {
  const { lists, store, newCabinet } = startLists('v3');
  const calls: [method: string, path: string, params?: JsonMap][] = [];
  const cabinet = {
    version: 'v3' as const,
    isRefusing: false,
    async v3Call(path: string, method: string, params?: JsonMap) {
      calls.push([method, path, params]);
      if (cabinet.isRefusing) throw new Error('Refused');
      return newCabinet.v3Call(path, method, params);
    },
  };
  await settings.load();
  const dashboard = new Dashboard(new DashboardBoard(lists.feeds, store), cabinet, settings);
  await dashboard.board.refresh();
  await dashboard.createWorkspace('Cellar');
  const [object] = dashboard.board.items;
  const add = (size: number) => dashboard.addTile(object!, { id: size, size });
  await add(6);
  await settle();
  const cells = () =>
    dashboard.tiles.map(({ id }) => {
      const { column, row } = dashboard.layout.get(id)!;
      return [column, row];
    });
  return { dashboard, cabinet, calls, settings, add, cells };
}

test('the first free cell is taken, and by one tile only', async () => {
  const { dashboard, calls, add, cells } = await start();
  expect(calls[0]).toEqual(['POST', 'widgets/workspaces', { name: 'Cellar', order: 2 }]);
  expect(dashboard.workspace?.name).toBe('Cellar');
  dashboard.showAsList(false);
  calls.length = 0;
  await Promise.all([add(1), add(1)]);
  const sent = { workspace_id: 3, size: 1, object_id: dashboard.tiles[0]!.objectId, settings: { preset: 1 } };
  expect(calls).toEqual([
    ['POST', 'widgets/one', { ...sent, column: 0, row: 1 }],
    ['POST', 'widgets/one', { ...sent, column: 1, row: 1 }],
  ]);
  expect(cells()).toEqual([
    [0, 0],
    [0, 1],
    [1, 1],
  ]);
});

test('only moved tiles are saved; a refused layout stays on screen, to be saved again', async () => {
  const { dashboard, cabinet, calls, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  await add(1);
  const [, second, third] = dashboard.tiles;
  dashboard.startEditing();
  await dashboard.save();
  expect(dashboard.isEditing).toBe(false);

  calls.length = 0;
  dashboard.startEditing();
  dashboard.setLayout(moveTile(dashboard.layout, third!.id, 0, 1));
  const moved = [
    [0, 0],
    [1, 1],
    [0, 1],
  ];
  expect([cells(), calls]).toEqual([moved, []]);
  cabinet.isRefusing = true;
  await expect(dashboard.save()).rejects.toThrow('Refused');
  expect([dashboard.isEditing, dashboard.isSaving, cells()]).toEqual([true, false, moved]);
  cabinet.isRefusing = false;
  await dashboard.save();
  const items = [
    { id: second!.id, column: 1, row: 1 },
    { id: third!.id, column: 0, row: 1 },
  ];
  expect(calls[1]).toEqual(['PATCH', 'widgets/positions', { workspace_id: 3, items }]);
  expect([dashboard.isEditing, cells()]).toEqual([
    false,
    [
      [0, 0],
      [0, 1],
      [1, 1],
    ],
  ]);

  dashboard.startEditing();
  dashboard.setLayout(moveTile(dashboard.layout, third!.id, 1, 1));
  dashboard.selectWorkspace(1);
  dashboard.selectWorkspace(3);
  expect(cells()).toEqual([
    [0, 0],
    [0, 1],
    [1, 1],
  ]);
});

test('the list keeps a layout of its own in the settings of the account', async () => {
  const { dashboard, settings, calls, add, cells } = await start();
  await add(1);
  const [wide, small] = dashboard.tiles;
  calls.length = 0;
  dashboard.startEditing();
  await settle();
  dashboard.setLayout(moveTile(dashboard.layout, small!.id, 0, 0));
  // Keyboard and screen reader follow the layout, but no element moves in the page while a finger holds it.
  expect(dashboard.tiles).toEqual([wide, small]);
  const saved = dashboard.save();
  await settle();
  await saved;
  expect(dashboard.tiles).toEqual([small, wide]);
  expect(settings.get('appearance.frontend.mobile.dashboard.compact.3')).toEqual({
    columns: 2,
    cells: { [small!.id]: [0, 0], [wide!.id]: [0, 1] },
  });
  expect([cells(), calls]).toEqual([
    [
      [0, 0],
      [0, 1],
    ],
    [],
  ]);
});

test('until the settings load, the list keeps its last layout, and edit mode loads them again', async () => {
  const { lists, store, newCabinet } = startLists('v3');
  class LateSettings extends EmptySettings {
    isAway = false;
    cell = [1, 4];
    protected override async fetch(): Promise<JsonMap> {
      if (this.isAway) throw new Error('No connection');
      const compact = { 1: { columns: 2, cells: { 1: this.cell } } };
      return { appearance: { frontend: { mobile: { dashboard: { compact } } } } };
    }
  }
  const open = async (isAway: boolean, outline?: JsonMap) => {
    const settings = new LateSettings();
    settings.isAway = isAway;
    const dashboard = new Dashboard(new DashboardBoard(lists.feeds, store), newCabinet, settings);
    if (outline) dashboard.recall(deepCopyJson(outline));
    await settings.load();
    await dashboard.board.refresh();
    return { dashboard, settings };
  };
  const before = (await open(false)).dashboard;
  runInAction(() => (before.awaitsTiles = true));
  const { outline, layout } = before;
  const { dashboard, settings } = await open(true, outline);
  expect([[...dashboard.layout], dashboard.outline]).toEqual([[...layout], outline]);
  expect(dashboard.awaitsTiles).toBe(true);
  settings.isAway = false;
  dashboard.startEditing();
  await settle();
  expect(dashboard.canPlace).toBe(true);

  // Another phone moves the tile.
  dashboard.stopEditing();
  settings.cell = [0, 7];
  dashboard.startEditing();
  await settle();
  expect(dashboard.layout.get(1)).toMatchObject({ column: 0, row: 7 });

  // Without a network tiles can still be moved. Saving loads the settings once more.
  dashboard.stopEditing();
  settings.isAway = true;
  dashboard.startEditing();
  await settle();
  const [tile] = dashboard.tiles;
  dashboard.setLayout(moveTile(dashboard.layout, tile!.id, 0, 20));
  await expect(dashboard.save()).rejects.toThrow('No connection');
  settings.isAway = false;
  const saved = dashboard.save();
  await settle();
  await saved;
  expect(dashboard.isEditing).toBe(false);
});

test('each attempt to save the list without a connection fails for that reason', async () => {
  let isAway = false;
  const respond = async () => {
    if (isAway) throw new Error('No connection');
    return {};
  };
  const device = new Settings(memoryPreferences(), new Notices());
  const { dashboard, add } = await start(new UserSettings({ read: respond, change: respond }, () => 0, device));
  await add(1);
  dashboard.startEditing();
  await settle();
  dashboard.setLayout(moveTile(dashboard.layout, dashboard.tiles[1]!.id, 0, 0));
  isAway = true;
  await expect(dashboard.save()).rejects.toThrow('No connection');
  await expect(dashboard.save()).rejects.toThrow('No connection');
});

test('the next start shows the board if the user has left it as a board', async () => {
  const { dashboard } = await start();
  const nextView = async () => {
    const next = await start();
    next.dashboard.recall(deepCopyJson(dashboard.outline!));
    return next.dashboard.isList;
  };
  expect(await nextView()).toBe(true);
  dashboard.showAsList(false);
  expect(await nextView()).toBe(false);
});

test('the next start shows another workspace if the first one has been deleted', async () => {
  const { dashboard } = await start();
  expect(dashboard.outline!.selected_workspace).toBe(1);
  await dashboard.deleteWorkspace(1);
  expect(dashboard.outline).toMatchObject({ selected_workspace: 3, widgets: { [dashboard.tiles[0]!.id]: {} } });
});

test('unsaved moves are dropped with their workspace', async () => {
  const { dashboard, settings, add } = await start();
  await add(1);
  const [wide, small] = dashboard.tiles;
  dashboard.startEditing();
  await settle();
  dashboard.setLayout(moveTile(dashboard.layout, small!.id, 0, 0));
  // Another window deletes it.
  runInAction(() => dashboard.board.apply('remove', { workspaces: [3], widgets: [wide!.id, small!.id] }));
  expect([dashboard.workspace?.id, dashboard.isEditing]).toEqual([1, false]);
  dashboard.startEditing();
  await dashboard.save();
  await settle();
  expect(settings.get('appearance.frontend.mobile.dashboard.compact')).toBeUndefined();
});

test('a removed tile goes at once, and comes back when the cloud refuses', async () => {
  const { dashboard, cabinet, cells } = await start();
  const [tile] = dashboard.tiles;
  cabinet.isRefusing = true;
  dashboard.startEditing();
  const removal = dashboard.removeTile(tile!.id);
  expect(dashboard.tiles).toEqual([]);
  await expect(removal).rejects.toThrow('Refused');
  expect([dashboard.tiles, cells()]).toEqual([[tile], [[0, 0]]]);

  // The answer is lost, but the stream reports the removal.
  const lost = dashboard.removeTile(tile!.id);
  runInAction(() => dashboard.board.apply('remove', { widgets: [tile!.id] }));
  await expect(lost).rejects.toThrow('Refused');
  expect(dashboard.tiles).toEqual([]);
});

test('the row of a removed tile closes at once, opens again if the cloud refuses, and is saved with the other places', async () => {
  const { dashboard, cabinet, calls, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  const [wide, small] = dashboard.tiles;
  dashboard.startEditing();
  cabinet.isRefusing = true;
  const refused = dashboard.removeTile(wide!.id);
  expect(cells()).toEqual([[0, 0]]);
  await expect(refused).rejects.toThrow('Refused');
  expect(cells()).toEqual([
    [0, 0],
    [0, 1],
  ]);
  cabinet.isRefusing = false;
  await dashboard.removeTile(wide!.id);
  expect(cells()).toEqual([[0, 0]]);
  await dashboard.save();
  const items = [{ id: small!.id, column: 0, row: 0 }];
  expect(calls.at(-1)).toEqual(['PATCH', 'widgets/positions', { workspace_id: 3, items }]);
});

test('the row also closes when another tile, removed at the same time, comes back', async () => {
  const { dashboard, cabinet, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  const [wide, small] = dashboard.tiles;
  dashboard.startEditing();
  const removed = dashboard.removeTile(wide!.id);
  let refuse = (_failure: Error) => {};
  cabinet.v3Call = () => new Promise((_, reject) => (refuse = reject));
  const refused = dashboard.removeTile(small!.id);
  await removed;
  refuse(new Error('Refused'));
  await expect(refused).rejects.toThrow('Refused');
  expect(cells()).toEqual([[0, 0]]);
});

test('a tile that the cloud keeps comes back beside the tiles that were moved into its place', async () => {
  const { dashboard, cabinet, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  await add(1);
  const [wide, small, last] = dashboard.tiles;
  dashboard.startEditing();
  const { v3Call } = cabinet;
  let refuse = (_failure: Error) => {};
  cabinet.v3Call = () => new Promise((_, reject) => (refuse = reject));
  const refused = dashboard.removeTile(wide!.id);
  const swap = () => {
    const { column, row } = dashboard.layout.get(small!.id)!;
    dashboard.setLayout(moveTile(dashboard.layout, last!.id, column, row));
  };
  swap();
  refuse(new Error('Refused'));
  await expect(refused).rejects.toThrow('Refused');
  swap();
  cabinet.v3Call = v3Call;
  await dashboard.save();
  expect(cells()).toEqual([
    [0, 0],
    [1, 0],
    [0, 1],
  ]);
});

test.each([
  ['is still there', false, false],
  ['has left by then', true, false],
  ['has put the phone away by then', false, true],
])('a row closes whose removal is confirmed only after “Save”, also if the user %s', async (_what, hasLeft, isAway) => {
  const { dashboard, cabinet, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  await add(1);
  const { v3Call } = cabinet;
  let confirm = () => {};
  const confirmed = new Promise<void>((resolve) => (confirm = resolve));
  cabinet.v3Call = async (path, method, params) => {
    if (method === 'DELETE') await confirmed;
    else if (isAway) throw new BackgroundFailure(async () => void (isAway = false));
    return v3Call(path, method, params);
  };
  dashboard.startEditing();
  const [wide, small, last] = dashboard.tiles.map(({ id }) => id);
  dashboard.setLayout(moveTile(dashboard.layout, last!, 0, 1));
  const works = [dashboard.removeTile(wide!), dashboard.save()];
  if (hasLeft) dashboard.stopEditing();
  confirm();
  await Promise.all(works);
  const places = [
    [0, 0],
    [1, 0],
  ];
  expect([dashboard.isEditing, dashboard.tiles.map(({ id }) => id), cells()]).toEqual([false, [last, small], places]);
});

test('a row that has closed after “Save” is saved by the next one, should the cloud refuse the first', async () => {
  const { dashboard, cabinet, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  dashboard.startEditing();
  const removed = dashboard.removeTile(dashboard.tiles[0]!.id);
  cabinet.isRefusing = true;
  await expect(dashboard.save()).rejects.toThrow('Refused');
  await removed;
  cabinet.isRefusing = false;
  await dashboard.save();
  expect([dashboard.isEditing, cells()]).toEqual([false, [[0, 0]]]);
});

test('the row of a removed tile also closes in a list whose order loads only later', async () => {
  const { dashboard, settings, add, cells } = await start();
  await add(1);
  const [wide, small] = dashboard.tiles;
  let come = (_values: JsonMap) => {};
  Object.assign(settings, { fetch: () => new Promise((resolve) => (come = resolve)) });
  dashboard.startEditing();
  const removed = dashboard.removeTile(wide!.id);
  await settle();
  const saved = dashboard.save();
  const compact = { 3: { columns: 2, cells: { [wide!.id]: [0, 0], [small!.id]: [1, 1] } } };
  come({ appearance: { frontend: { mobile: { dashboard: { compact } } } } });
  await settle();
  await Promise.all([removed, saved]);
  expect([dashboard.isEditing, cells()]).toEqual([false, [[1, 0]]]);
});

test('a removal after a failed load of the settings keeps the order that another phone has given to the list', async () => {
  const { dashboard, settings, add } = await start();
  await add(1);
  await add(1);
  const [wide, small, last] = dashboard.tiles.map(({ id }) => id) as [number, number, number];
  const withOrder = (...ids: [number, number]): JsonMap => {
    const compact = { 3: { columns: 2, cells: { [wide]: [0, 0], [ids[0]]: [0, 1], [ids[1]]: [1, 1] } } };
    return { appearance: { frontend: { mobile: { dashboard: { compact } } } } };
  };
  const fetch = vi.fn(async () => withOrder(last, small)).mockResolvedValueOnce(withOrder(small, last));
  Object.assign(settings, { fetch });
  await settings.load();
  fetch.mockRejectedValueOnce(new Error('No connection'));
  dashboard.startEditing();
  await dashboard.removeTile(wide);
  const saved = dashboard.save();
  await settle();
  await saved;
  expect(dashboard.tiles.map(({ id }) => id)).toEqual([last, small]);
});

test('a list without an order of its own gets none from a removal that the cloud confirms only after “Save”', async () => {
  const { dashboard, settings, add } = await start();
  await add(1);
  dashboard.startEditing();
  const works = [dashboard.removeTile(dashboard.tiles[0]!.id), dashboard.save()];
  await settle();
  await Promise.all(works);
  expect([dashboard.isEditing, settings.get('appearance')]).toEqual([false, undefined]);
});

test('a list without an order of its own gets none from a tile that is moved and put back', async () => {
  const { dashboard, settings, add, cells } = await start();
  await add(1);
  dashboard.startEditing();
  await settle();
  const { layout } = dashboard;
  dashboard.setLayout(moveTile(layout, dashboard.tiles[1]!.id, 0, 0));
  expect(cells()).toEqual([
    [0, 1],
    [0, 0],
  ]);
  dashboard.setLayout(layout);
  const saved = dashboard.save();
  await settle(1000);
  await saved;
  expect([dashboard.isEditing, settings.get('appearance')]).toEqual([false, undefined]);
});

test('“Save” without a change here keeps the places of another phone, even if that has removed a tile', async () => {
  const { dashboard, calls, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  const [wide, small] = dashboard.tiles;
  dashboard.startEditing();
  runInAction(() => {
    dashboard.board.apply('remove', { widgets: [wide!.id] });
    dashboard.board.apply('add', { widgets: { [small!.id]: { id: small!.id, column: 1, row: 0 } } });
  });
  calls.length = 0;
  await dashboard.save();
  expect([calls, cells()]).toEqual([[], [[1, 0]]]);
});

test('a removal that closes no row keeps the moves of another phone', async () => {
  const { dashboard, calls, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  await add(1);
  const [wide, , small] = dashboard.tiles;
  dashboard.startEditing();
  await dashboard.removeTile(small!.id);
  runInAction(() => dashboard.board.apply('add', { widgets: { [wide!.id]: { id: wide!.id, column: 1, row: 2 } } }));
  calls.length = 0;
  await dashboard.save();
  expect([calls, cells()]).toEqual([
    [],
    [
      [0, 1],
      [1, 2],
    ],
  ]);
});

test('a tile that is not shown while others are arranged makes room for them', async () => {
  const { dashboard, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  dashboard.startEditing();
  await dashboard.removeTile(dashboard.tiles[0]!.id);
  await add(1);
  expect(cells()).toEqual([[0, 0]]);
  await dashboard.save();
  expect(cells()).toEqual([
    [0, 0],
    [0, 1],
  ]);
});

test('a tile that replaces the last one ends edit mode, which would hide it', async () => {
  const { dashboard, cabinet, add, cells } = await start();
  dashboard.startEditing();
  await dashboard.removeTile(dashboard.tiles[0]!.id);
  // Takes the removed tile's id, which the stand-in cloud would give to the next one.
  await cabinet.v3Call('widgets/one', 'POST', {
    workspace_id: 1,
    column: 0,
    row: 90,
    size: 1,
    object_id: 33,
    settings: { preset: 1 },
  });
  await add(1);
  expect([dashboard.isEditing, cells()]).toEqual([false, [[0, 0]]]);
});

test('a new tile or workspace is in doubt if only its answer got lost; the tile shows even if edit mode began before', async () => {
  const { dashboard, cabinet, add } = await start();
  const { v3Call } = cabinet;
  await dashboard.createWorkspace('Attic');
  dashboard.startEditing();
  cabinet.v3Call = async (...call) => {
    await v3Call(...call);
    throw new TimeoutFailure(0);
  };
  await expect(add(1)).rejects.toThrow(DoubtFailure);
  await settle();
  expect(dashboard.tiles).toHaveLength(1);
  await expect(dashboard.createWorkspace('Garden')).rejects.toThrow(DoubtFailure);
});

test('a tile that was moved and then removed leaves its place to one that has come meanwhile', async () => {
  const { dashboard, add, cells } = await start();
  dashboard.showAsList(false);
  await add(1);
  await add(1);
  dashboard.startEditing();
  const { id } = dashboard.tiles[1]!;
  dashboard.setLayout(moveTile(dashboard.layout, id, 1, 1));
  await dashboard.removeTile(id);
  await add(1);
  await dashboard.save();
  expect(cells()).toEqual([
    [0, 0],
    [0, 1],
    [1, 1],
  ]);
});

test('workspaces are renamed and deleted', async () => {
  const { dashboard, calls } = await start();
  calls.length = 0;
  await dashboard.renameWorkspace(3, ' Cellar ');
  await expect(dashboard.renameWorkspace(3, ' ')).rejects.toThrow(RangeError);
  expect(calls).toEqual([]);
  await dashboard.renameWorkspace(3, 'Attic');
  expect(dashboard.workspace).toEqual({ id: 3, name: 'Attic', order: 2 });
  await dashboard.deleteWorkspace(3);
  expect([dashboard.workspace?.id, dashboard.board.tiles.some(({ workspaceId }) => workspaceId === 3)]).toEqual([
    1,
    false,
  ]);
  expect(calls.map(([method, path]) => `${method} ${path}`)).toEqual([
    'PATCH widgets/workspaces/3/',
    'DELETE widgets/workspaces',
  ]);

  const renaming = dashboard.renameWorkspace(1, 'Hall');
  dashboard.board.apply('remove', { workspaces: [1] });
  await renaming;
  expect(dashboard.board.workspaces.some(({ id }) => id === 1)).toBe(false);
});
