import { when } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeDevice } from '../../../tests/device';
import type { App } from '../../core/app';
import { pointerOf } from '../../core/catalog/pointer';
import { Hub } from '../../core/hub';
import type { Json, JsonMap } from '../../core/json/json';
import { CombinedBoard } from '../../core/settings/combinedBoard';
import type { BoardObject } from './boardLines';
import { hasRoomFor } from './editBoard';
import { GraphBoards } from './graphBoards';
import { parseBoard } from './savedBoard';

const room = { id: 33, name: 'Living room', type: 16826369 };
const pressure = { id: 304, name: 'Heating pressure', type: 0x100b001 };

/** Opens Ann's boards, stored in her account or on her phone. `open` opens them once more. */
async function visit(stored?: Json, onPhone?: Json) {
  const device = makeDevice();
  const { cloud, platform } = device;
  if (onPhone) await platform.preferences.write('graphs.combined', JSON.stringify(onPhone));
  const app = await device.start();
  await app.catalogs.start(pointerOf('stable'));
  await device.signIn(app);
  app.login.openHome();
  const hub = new Hub(app);
  hub.open();
  onTestFinished(() => hub.close());
  if (stored) await hub.userSettings.set('appearance.frontend.mobile.graphs.boards', stored);
  const combinedBoard = new CombinedBoard(platform.preferences);
  const open = async (owner = 'ann@home.test') => {
    const boards = new GraphBoards({ ...services, combinedBoard, owner });
    onTestFinished(() => boards.close());
    await boards.loading.load();
    await when(() => !boards.isLoadingObjects);
    return boards;
  };
  const { userSettings, objects, charts, lists } = hub;
  const services = { userSettings, objects, charts, lists };
  const saved = () =>
    hub.userSettings.get('appearance.frontend.mobile.graphs.boards') as { id: string; saved: JsonMap }[];
  return { app, cloud, hub, services, open, saved, boards: await open() };
}

async function addLines(boards: GraphBoards, object: BoardObject, lines: number[]) {
  await boards.loadObject(object);
  await boards.setLines(object, lines);
}

test('values of two objects have an axis each, and are restored after a restart', async () => {
  const { boards, open, saved } = await visit();
  expect([boards.selectedBoard.objects, boards.chart]).toEqual([[], undefined]);
  await addLines(boards, room, [2]);
  await addLines(boards, pressure, [2]);
  const { graph } = boards.chart!;
  expect([...graph.axes.values()].map(({ unit }) => unit)).toHaveLength(2);
  expect(graph.series.get(2)).toMatchObject({ kind: 'line', color: '#2F80D1' });
  expect(saved()[0]!.saved).toMatchObject({
    chosen: [
      [33, [2]],
      [304, [2]],
    ],
    bands: [
      [33, []],
      [304, []],
    ],
    period: '24h',
  });
  const later = await open();
  expect(later.lines.map(({ object, line }) => [object.name, line])).toEqual([
    ['Living room', 2],
    ['Heating pressure', 2],
  ]);
});

test('a failed save leaves the board as it is, and can be retried; if reopened meanwhile, it waits for the result', async () => {
  const { cloud, boards, saved, open } = await visit();
  await boards.loadObject(room);
  cloud.fail('PATCH users/settings', { status: 500 });
  await boards.setLines(room, [2]);
  expect([boards.hasSaveFailed, boards.lines.length, saved()]).toEqual([true, 1, undefined]);
  await boards.save();
  expect([boards.hasSaveFailed, (await open()).lines.length]).toEqual([false, 1]);

  cloud.fail('PATCH users/settings', { error: 5022, late: 50 });
  void boards.removeObject(room);
  expect((await open()).lines.length).toBe(1);
});

test('the stored data of an object that could not be loaded are kept, and so are unknown members', async () => {
  const gone = { id: 999_999, name: 'Old boiler', type: room.type };
  const stored = {
    extra: [{ ...gone, place: 'cellar' }, room],
    chosen: [
      [gone.id, [2, 77]],
      [33, [2, 77]],
    ],
    bands: [[33, []]],
    period: '12h',
    theme: 'own',
  };
  const { boards, saved, cloud } = await visit([{ id: 'a', saved: stored }]);
  expect([boards.deletedObjects.map(({ id }) => id), boards.lines.length, boards.chart!.period!.name]).toEqual([
    [gone.id],
    1,
    '12 hours',
  ]);
  await boards.setPeriod({ name: '7 days', duration: 7 * 24 * 3_600_000 });
  expect(saved()[0]!.saved).toEqual({
    ...stored,
    chosen: [
      [gone.id, [2, 77]],
      [33, [2]],
    ],
    period: '7d',
  });
  expect(cloud.missed).toEqual([]);
});

test('eight values fill a board; states still fit', async () => {
  const { boards, services } = await visit();
  await boards.loadObject(room);
  const others = Array.from({ length: 7 }, (_, at) => ({ ...room, id: 1000 + at }));
  for (const other of others) {
    boards.loadedObjects.set(other.id, services.objects.copyObject(boards.loadedObjects.get(33)!));
    await boards.setLines(other, [2]);
  }
  await boards.setLines(room, [2]);
  expect([hasRoomFor(boards.selectedBoard, room, [2, 1], boards.loadedObjects), boards.lines.length]).toEqual([
    true,
    8,
  ]);
  await boards.setLines({ ...room, id: 2000 }, [2]);
  expect([boards.lines.length, boards.selectedBoard.objects.length]).toEqual([8, 9]);
});

test('the board of an old version is offered to a single account until it has been imported', async () => {
  const onPhone = { objects: [room, { id: 5, type: 7 }], chosen: [[33, [2, 1]]], period: '3 days' };
  const { cloud, boards, open, saved } = await visit(undefined, onPhone);
  expect([boards.oldBoard!.objects, (await open('bea@home.test')).oldBoard]).toEqual([[room], undefined]);
  cloud.fail('PATCH users/settings', { status: 500 });
  await boards.importOld();
  expect((await open()).oldBoard).toBeDefined();
  await boards.save();
  expect([boards.oldBoard, boards.boards.length, boards.lines.length]).toEqual([undefined, 1, 2]);
  expect(saved()[0]!.saved).toMatchObject({ chosen: [[33, [2]]], bands: [[33, [1]]], period: '72h' });
  await boards.setPeriod({ name: '7 days', duration: 7 * 24 * 3_600_000 });
  expect((await open()).oldBoard).toBeUndefined();
});

test.each([
  ['7d', '7 days'],
  ['168h', '7 days'],
  ['72h', '3 days'],
  ['5h', '1 day'],
])('a stored period of %s is "%s"', (period, name) => {
  expect(parseBoard('a', { period }, new Map()).period.name).toBe(name);
});

test('if the period changes several times during a save, the last one is saved', async () => {
  const { cloud, boards, open, saved } = await visit();
  await addLines(boards, room, [2]);
  cloud.delay = 20;
  const hours = (count: number) => boards.setPeriod({ name: `${count}`, duration: count * 3_600_000 });
  await Promise.all([hours(12), hours(72), hours(168)]);
  expect([boards.hasSaveFailed, saved()[0]!.saved.period]).toEqual([false, '7d']);
  await hours(336);
  expect([saved()[0]!.saved.period, (await open()).selectedBoard.period.name]).toEqual(['14d', '14 days']);
});

test('if the settings of an object do not arrive, all its chosen lines are drawn and kept', async () => {
  const { services, open, saved } = await visit();
  const floor = { id: 641, name: 'Warm floor', type: 33591297 };
  const board = { extra: [floor], chosen: [[641, [2, 4]]], bands: [[641, []]], period: '24h' };
  await services.userSettings.set('appearance.frontend.mobile.graphs.boards', [{ id: 'a', saved: board }]);
  vi.spyOn(services.objects, 'openObject').mockReturnValue();
  vi.useFakeTimers();
  const opening = open();
  await vi.advanceTimersByTimeAsync(31_000);
  vi.useRealTimers();
  const boards = await opening;
  await boards.setPeriod({ name: '7 days', duration: 7 * 24 * 3_600_000 });
  expect([boards.missingObjects, boards.lines.length, saved()[0]!.saved]).toEqual([[], 2, { ...board, period: '7d' }]);
});

test('there are one to four boards, and removing the selected one selects another', async () => {
  const { boards, open } = await visit([{ id: 'a' }, { id: 'a' }, 5, { id: 'b' }, { id: 'c' }]);
  expect(boards.boards.map(({ id }) => id)).toEqual(['a', 'b', 'c']);
  await boards.show('c');
  await boards.remove(boards.selectedBoard);
  expect(boards.selectedId).toBe('b');
  await boards.add();
  await boards.add();
  await boards.add();
  expect([boards.boards.length, (await open()).boards.length]).toEqual([4, 4]);
  for (const board of boards.boards) await boards.remove(board);
  expect([boards.boards.length, boards.selectedBoard.saved]).toEqual([1, undefined]);
});

/** Saves boards as another phone would. */
const saveElsewhere = (app: App, boards: JsonMap[]) =>
  app.newCabinet.v3Call('users/settings', 'PATCH', {
    appearance: { frontend: { _t: 1, mobile: { graphs: { boards } } } },
  });

test('the changes of another phone to other boards are kept, and shown after the next change here', async () => {
  const saved: JsonMap = { extra: [room], chosen: [[33, [2]]], bands: [[33, []]], period: '24h' };
  const { app, boards, saved: stored } = await visit([{ id: 'a', saved }, { id: 'b' }, { id: 'c' }]);
  const other = {
    extra: [pressure, room],
    chosen: [
      [304, [2]],
      [33, [2]],
    ],
    bands: [
      [304, []],
      [33, []],
    ],
  };
  await saveElsewhere(app, [{ id: 'a', saved: { ...saved, ...other } }, { id: 'b', saved }, { id: 'new' }]);
  await boards.loadObject(room);
  await boards.setLines(room, [2, 1]);
  const bands = [
    [304, []],
    [33, [1]],
  ];
  expect(stored()).toEqual([{ id: 'a', saved: { ...saved, ...other, bands } }, { id: 'b', saved }, { id: 'new' }]);
  expect(boards.boards.map(({ id, objects }) => [id, objects.length])).toEqual([
    ['a', 2],
    ['b', 1],
    ['new', 0],
  ]);
});

test('a board that the account has no room for stays here until others are removed, and replaces none of them', async () => {
  const { app, boards, saved: stored, open } = await visit([{ id: 'a' }, { id: 'b' }, { id: 'c' }]);
  const ids = () => stored().map(({ id }) => id);
  await saveElsewhere(
    app,
    ['a', 'b', 'c', 'd', 'e'].map((id) => ({ id })),
  );
  await boards.add();
  await boards.loadObject(room);
  await boards.setLines(room, [2]);
  expect([ids(), boards.isOverfull, boards.lines.length]).toEqual([['a', 'b', 'c', 'd', 'e'], true, 1]);
  await boards.remove(boards.boards[0]!);
  expect([ids(), boards.isOverfull]).toEqual([['b', 'c', 'd', 'e'], true]);
  await boards.remove(boards.boards[0]!);
  expect([ids(), boards.isOverfull]).toEqual([['c', 'd', 'e', boards.selectedId], false]);
  expect((await open()).boards).toHaveLength(4);
});

test('objects with equal names are told apart by where they are connected, also on the chart', async () => {
  const { cloud, boards } = await visit();
  const { home } = cloud.account('ann@home.test', 'new')!;
  home.set(91, 'name', 'Living room');
  boards.open();
  await addLines(boards, pressure, [2]);
  await addLines(boards, room, [2]);
  expect(boards.placesOfNamesakes.size).toBe(0);
  await addLines(boards, { ...room, id: 91 }, [2]);
  const captions = () => Array.from(boards.chart!.graph.series.values(), ({ caption }) => caption);
  await expect
    .poll(captions)
    .toEqual([
      'Heating pressure · Давление, бар',
      'House · Д33.1 · Living room · Температура, °C',
      'Greenhouse · Д91.1 · Living room · Температура, °C',
    ]);
});
