import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { App } from '../../core/app';
import type { Dashboard } from '../../core/board/dashboard';
import type { TileRecord, Workspace } from '../../core/board/layout';
import type { JsonMap } from '../../core/json/json';
import { Notices } from '../../core/notices';
import { setTexts } from '../../core/texts/translate';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { TileMove } from './tileMove';

beforeEach(() => {
  vi.useFakeTimers();
  setTexts('en', { 'widgetMigration.done': 'Done', 'widgetMigration.newBoard': 'To: {}' });
});
afterEach(() => void vi.useRealTimers());

/** A home with two workspaces: a selected one, with tiles unless `isEmpty`, and one with tiles. */
async function openHome({ isEmpty = true, isMoved = false, status = 'processing', awaitsTiles = false } = {}) {
  const tile = (workspaceId: number) => ({ id: workspaceId, workspaceId, object: {} }) as TileRecord;
  const workspace = (id: number): Workspace => ({ id, name: `Board ${id}`, order: id });
  const board = observable(
    {
      isLoaded: true,
      workspaces: [1, 2].map(workspace),
      tiles: [2, ...(isEmpty ? [] : [1])].map(tile),
      firstWorkspace: 1,
      shown: 1,
    },
    {},
    { deep: false },
  );
  const dashboard = {
    board,
    awaitsTiles,
    get workspace() {
      return board.workspaces.find(({ id }) => id === board.shown);
    },
    get isEmpty() {
      return !board.tiles.some(({ workspaceId }) => workspaceId === board.shown);
    },
    selectWorkspace: (id: number) => runInAction(() => (board.shown = id)),
  };
  const answers: Record<string, JsonMap> = {
    systems: { systems: [{ id: 7 }], widgets: isMoved },
    tasks: { content: [{ status }] },
    alerts: { content: [] },
  };
  const accountRequest = async (path: string) => answers[path.split('/')[2]!] ?? {};
  const notices = new Notices();
  const app = { newCabinet: { accountRequest }, foreground: { whenActive: async () => {} }, notices };
  const navigator = observable({ entries: ['home'] });
  const move = new TileMove(
    app as unknown as App,
    dashboard as unknown as Dashboard,
    navigator as unknown as AppNavigator,
  );
  move.open();
  onTestFinished(() => move.close());
  await vi.advanceTimersByTimeAsync(0);
  const endMove = () => {
    answers.tasks = { content: [{ status: 'completed' }] };
    return vi.advanceTimersByTimeAsync(3000);
  };
  const addTiles = (id: number) =>
    runInAction(() => {
      if (!board.workspaces.some((known) => known.id === id)) board.workspaces = [...board.workspaces, workspace(id)];
      board.tiles = [...board.tiles, tile(id)];
    });
  return { move, board, dashboard, navigator, endMove, addTiles, noticeTitle: () => notices.current?.title };
}

test('the new board replaces an empty one as soon as it arrives', async () => {
  const { move, board, dashboard, endMove, addTiles, noticeTitle } = await openHome();
  await move.migration.begin([7]);
  await endMove();
  expect([board.shown, move.phase, dashboard.awaitsTiles, noticeTitle()]).toEqual([1, 'running', true, undefined]);
  addTiles(3);
  await vi.advanceTimersByTimeAsync(0);
  expect([board.shown, move.phase, dashboard.awaitsTiles]).toEqual([3, undefined, false]);
  expect(noticeTitle()).toBe('Done\nTo: Board 3');
});

test('the new board opens neither in place of tiles nor while another page is open', async () => {
  const home = await openHome({ isEmpty: false });
  await home.move.migration.begin([7]);
  home.addTiles(3);
  await home.endMove();
  expect([home.board.shown, home.noticeTitle()]).toEqual([1, 'Done\nTo: Board 3']);

  for (const adds of [true, false]) {
    const { move, board, navigator, endMove, addTiles } = await openHome();
    await move.migration.begin([7]);
    addTiles(3);
    runInAction(() => navigator.entries.push('sheet'));
    await endMove();
    expect(board.shown).toBe(1);
    if (adds) addTiles(1);
    runInAction(() => navigator.entries.pop());
    await vi.advanceTimersByTimeAsync(0);
    expect(board.shown).toBe(adds ? 1 : 3);
  }
});

test('a move that was already running opens the last board with tiles; the wait for a new board has a timeout', async () => {
  const runningMove = await openHome({ isMoved: true });
  await runningMove.endMove();
  expect([runningMove.board.shown, runningMove.noticeTitle()]).toEqual([2, 'Done']);

  const { move, board, endMove, noticeTitle } = await openHome();
  await move.migration.begin([7]);
  await endMove();
  await vi.advanceTimersByTimeAsync(30_000);
  expect([board.shown, move.phase, noticeTitle()]).toEqual([1, undefined, 'Done']);
});

test.each([
  [{}, 2],
  [{ status: 'failed' }, 1],
  [{ isEmpty: false }, 1],
  [{ awaitsTiles: false }, 1],
])('a board that arrived while the app was closed opens once, in place of an empty one: %j', async (given, shown) => {
  const past = { isMoved: true, status: 'completed', awaitsTiles: true };
  const { board, dashboard, noticeTitle } = await openHome({ ...past, ...given });
  expect([board.shown, dashboard.awaitsTiles, noticeTitle()]).toEqual([shown, false, undefined]);
});
