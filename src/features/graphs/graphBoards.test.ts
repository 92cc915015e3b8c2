import { when } from 'mobx';
import { expect, onTestFinished, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { pointerOf } from '../../core/catalog/pointer';
import { Hub } from '../../core/hub';
import type { Json, JsonMap } from '../../core/json/json';
import type { BoardObject } from './boardLines';
import { canHave } from './choice';
import { GraphBoards } from './graphBoards';

const room = { id: 33, name: 'Living room', type: 16826369 };
const pressure = { id: 304, name: 'Heating pressure', type: 0x100b001 };

/** Ann's boards, with what her account holds. `restart` gives those of a later visit. */
async function visit(stored?: Json, onPhone?: Json) {
  const device = makeDevice();
  const { cloud, platform } = device;
  if (onPhone) await platform.preferences.write('graphs.combined', JSON.stringify(onPhone));
  const app = await device.start();
  await app.catalogs.start(pointerOf('stable'));
  await device.signIn(app);
  app.login.finish();
  const hub = new Hub(app);
  onTestFinished(() => hub.close());
  if (stored) await hub.userSettings.set('appearance.frontend.mobile.graphs.boards', stored);
  const open = async () => {
    const boards = new GraphBoards({ ...services, chartChoices: app.chartChoices });
    onTestFinished(() => boards.close());
    await boards.answer.load();
    await when(() => !boards.isMeeting);
    return boards;
  };
  const { userSettings, objects, charts } = hub;
  const services = { userSettings, objects, charts };
  const saved = () => hub.userSettings.get('appearance.frontend.mobile.graphs.boards') as { saved: JsonMap }[];
  return { app, cloud, hub, services, open, saved, boards: await open() };
}

async function put(boards: GraphBoards, object: BoardObject, lines: number[]) {
  await boards.meet(object);
  await boards.setLines(object, lines);
}

test('values of two objects have an axis each, and come back after a restart', async () => {
  const { boards, open, saved } = await visit();
  expect([boards.shown.objects, boards.chart]).toEqual([[], undefined]);
  await put(boards, room, [2]);
  await put(boards, pressure, [2]);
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
  expect(later.lines.map(({ object, line }) => [object.name, line.line])).toEqual([
    ['Living room', 2],
    ['Heating pressure', 2],
  ]);
});

test('a refused save leaves the board as it is, and can be sent again', async () => {
  const { cloud, boards, saved, open } = await visit();
  await boards.meet(room);
  cloud.fail('PATCH users/settings', { status: 500 });
  await boards.setLines(room, [2]);
  expect([boards.hasSaveFailed, boards.lines.length, saved()]).toEqual([true, 1, undefined]);
  await boards.save();
  expect([boards.hasSaveFailed, (await open()).lines.length]).toEqual([false, 1]);
});

test('what is stored of an object that has not come stays as it was, like members of other apps', async () => {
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
  expect([boards.gone.map(({ id }) => id), boards.lines.length, boards.chart!.period!.name]).toEqual([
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
  await boards.meet(room);
  const others = Array.from({ length: 7 }, (_, at) => ({ ...room, id: 1000 + at }));
  for (const other of others) {
    boards.known.set(other.id, services.objects.copyObject(boards.known.get(33)!));
    await boards.setLines(other, [2]);
  }
  await boards.setLines(room, [2]);
  expect([canHave(boards.shown, room, [2, 1], boards.known), boards.lines.length]).toEqual([true, 8]);
  await boards.setLines({ ...room, id: 2000 }, [2]);
  expect([boards.lines.length, boards.shown.objects.length]).toEqual([8, 9]);
});

test('the board of an old version is offered until it has been brought over', async () => {
  const onPhone = { objects: [room, { id: 5, type: 7 }], chosen: [[33, [2, 1]]], period: '3 days' };
  const { boards, open, saved } = await visit(undefined, onPhone);
  expect(boards.oldBoard!.objects).toEqual([room]);
  await boards.importOld();
  expect([boards.oldBoard, boards.boards.length, boards.lines.length]).toEqual([undefined, 1, 2]);
  expect(saved()[0]!.saved).toMatchObject({ chosen: [[33, [2]]], bands: [[33, [1]]], period: '72h' });
  expect((await open()).oldBoard).toBeUndefined();
});

test('there are one to four boards, and another takes the place of the one removed', async () => {
  const { boards, open } = await visit([{ id: 'a' }, { id: 'a' }, 5, { id: 'b' }, { id: 'c' }]);
  expect(boards.boards.map(({ id }) => id)).toEqual(['a', 'b', 'c']);
  await boards.show('c');
  await boards.remove(boards.shown);
  expect(boards.shownId).toBe('b');
  await boards.add();
  await boards.add();
  await boards.add();
  expect([boards.boards.length, (await open()).boards.length]).toEqual([4, 4]);
  for (const board of boards.boards) await boards.remove(board);
  expect([boards.boards.length, boards.shown.saved]).toEqual([1, undefined]);
});

test('what another phone does to other boards stays, and shows after the next change here', async () => {
  const saved: JsonMap = { extra: [room], chosen: [[33, [2]]], bands: [[33, []]], period: '24h' };
  const { app, boards, saved: stored } = await visit([{ id: 'a', saved }, { id: 'b' }, { id: 'c' }]);
  const elsewhere: JsonMap[] = [{ id: 'a', saved }, { id: 'b', saved }, { id: 'new' }];
  const patch = { appearance: { frontend: { _t: 1, mobile: { graphs: { boards: elsewhere } } } } };
  await app.newCabinet.v3Call('users/settings', 'PATCH', patch);
  await boards.setPeriod({ name: '7 days', duration: 7 * 24 * 3_600_000 });
  expect(stored()).toEqual([{ id: 'a', saved: { ...saved, period: '7d' } }, ...elsewhere.slice(1)]);
  expect(boards.boards.map(({ id, objects }) => [id, objects.length])).toEqual([
    ['a', 1],
    ['b', 1],
    ['new', 0],
  ]);
});
