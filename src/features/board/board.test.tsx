import { observable, runInAction } from 'mobx';
import { type ComponentProps, type ReactNode, useRef } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import english from '../../../assets/translations/source/features.board.json';
import { SampleHome } from '../../../tests/showcase/sampleHome';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { Dashboard } from '../../core/board/dashboard';
import type { TileRecord, Workspace } from '../../core/board/layout';
import type { Hub } from '../../core/hub';
import type { DashboardBoard } from '../../core/lists/dashboardBoard';
import { Notices } from '../../core/notices';
import { setTexts } from '../../core/texts/translate';
import { StaleAnswer } from '../../core/turns';
import { AppContext, HubContext } from '../../ui/appContext';
import { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorContext } from '../../ui/navigation/page';
import { draw, drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import { DashboardBar } from './DashboardBar';
import { TileGrid } from './TileGrid';
import WorkspaceNamePage from './WorkspaceNamePage';

const notices = new Notices();
const app = {
  notices,
  access: { failureText: (failure: Error) => failure.message },
  theme: { isDark: false },
  settings: { current: { fixedTileScale: false } },
  platform: { screen: { width: 400, height: 800, textScale: 1 } },
  foreground: new Foreground({ isActive: true }),
} as unknown as App;

beforeEach(() => setTexts('en', Object.fromEntries(Object.entries(english).map(([key, { en }]) => [key, en]))));

/** A dashboard over a fake board without a connection. */
function makeDashboard(workspaces: Workspace[], tiles: TileRecord[] = []) {
  const board = observable({ workspaces, tiles, selectedWorkspace: 1, isLoaded: true }, {}, { deep: false });
  const v3Call = vi.fn(async () => ({}));
  const state = { state: 'loaded' as const, isEmpty: false, error: undefined };
  const settings = { ...state, get: () => undefined, set: async () => undefined, load: async () => undefined };
  const cabinet = { version: 'v4' as const, v3Call };
  return { board, dashboard: new Dashboard(board as unknown as DashboardBoard, cabinet, settings) };
}

function Stage({ dashboard, children }: { dashboard: Dashboard; children: ReactNode }) {
  return (
    <AppContext value={app}>
      <HubContext value={{ dashboard } as Hub}>
        <NavigatorContext value={new AppNavigator()}>{children}</NavigatorContext>
      </HubContext>
    </AppContext>
  );
}

function Grid() {
  const scroller = useRef<HTMLDivElement>(null);
  return (
    <div ref={scroller}>
      <TileGrid scroller={scroller} />
    </div>
  );
}

test('an update of an object does not redraw the grid', async () => {
  const home = new SampleHome(notices);
  const tiles = Array.from({ length: 60 }, (_, at): TileRecord => {
    const object = home.open(0x100c001, { id: at + 1 });
    return { id: at, workspaceId: 1, objectId: at + 1, object, size: 1, row: at, column: 0, preset: 1 };
  });
  const { board, dashboard } = makeDashboard([{ id: 1, name: '', order: 0 }], tiles);
  const drawn = vi.spyOn(dashboard, 'presetOf');
  await draw(
    <Stage dashboard={dashboard}>
      <Grid />
    </Stage>,
  );
  expect(document.querySelectorAll('article').length).toBe(60);
  drawn.mockClear();
  for (let value = 0; value < 100; value++)
    await step(() => tiles[7]!.object!.patch([{ jsonpath: '$.state.value', operation: 'update', value }]));
  expect(drawn).not.toHaveBeenCalled();
  await step(() => runInAction(() => (board.tiles = tiles.slice(1))));
  expect(drawn).toHaveBeenCalledTimes(59);
});

test('a new tile is scrolled into view and framed for a moment', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const scrolledTiles: string[] = [];
  Element.prototype.scrollIntoView = function (this: HTMLElement) {
    scrolledTiles.push(this.style.getPropertyValue('--at'));
  };
  const home = new SampleHome(notices);
  const tiles = [1, 2].map((id): TileRecord => {
    const object = home.open(0x100c001, { id });
    return { id, workspaceId: 1, objectId: id, object, size: 1, row: 7 * id, column: 0, preset: 1 };
  });
  const { board, dashboard } = makeDashboard([{ id: 1, name: '', order: 0 }], tiles.slice(0, 1));
  dashboard.showAsList(false);
  await draw(
    <Stage dashboard={dashboard}>
      <Grid />
    </Stage>,
  );
  const corners = () =>
    [...document.querySelectorAll<HTMLElement>('[style*="--at"]')].map((one) => one.style.getPropertyValue('--at'));
  const [first] = corners();
  // Nothing is framed until the tile itself arrives.
  await step(() => dashboard.highlightTile(2));
  expect([corners(), scrolledTiles]).toEqual([[first], []]);
  await step(() => runInAction(() => (board.tiles = tiles)));
  const [, second] = corners();
  expect([corners(), scrolledTiles]).toEqual([[first, second, second], [second]]);
  await step(() => vi.advanceTimersByTime(3000));
  expect(corners()).toEqual([first, second]);
});

test('a long press starts edit mode, except in a field, where it pastes', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const object = new SampleHome(notices).open(0x2007001, { id: 5 });
  const tile: TileRecord = { id: 1, workspaceId: 1, objectId: 5, object, size: 6, row: 0, column: 0, preset: 2 };
  const { dashboard } = makeDashboard([{ id: 1, name: '', order: 0 }], [tile]);
  await draw(
    <Stage dashboard={dashboard}>
      <Grid />
    </Stage>,
  );
  const isEditingAfter = async (selector: string) => {
    const press = new PointerEvent('pointerdown', { bubbles: true, button: 0 });
    await step(() => document.querySelector(`article ${selector}`)!.dispatchEvent(press));
    await step(() => vi.advanceTimersByTime(600));
    return dashboard.isEditing;
  };
  expect([await isEditingAfter('input'), await isEditingAfter('h2 button')]).toEqual([false, true]);
});

test('the bar names the workspace once there are two, and numbers one without a name', async () => {
  const first = { id: 1, name: 'Home', order: 0 };
  const { board, dashboard } = makeDashboard([first]);
  await draw(
    <Stage dashboard={dashboard}>
      <DashboardBar />
    </Stage>,
  );
  expect(texts('h1')).toEqual(['']);
  await step(() =>
    runInAction(() =>
      Object.assign(board, { workspaces: [first, { id: 8, name: '', order: 1 }], selectedWorkspace: 8 }),
    ),
  );
  expect(texts('h1')).toEqual(['Workspace 2']);
});

test('"Back" leaves edit mode, then the page', async () => {
  const { dashboard } = makeDashboard([{ id: 1, name: 'Home', order: 0 }]);
  const navigator = await drawNavigator();
  const Page = () => (
    <Stage dashboard={dashboard}>
      <DashboardBar />
    </Stage>
  );
  await step(() => void navigator.push(Page, {}));
  await step(() => dashboard.startEditing());
  await step(() => navigator.back());
  expect([dashboard.isEditing, navigator.entries.length]).toEqual([false, 1]);
  await step(() => navigator.back());
  expect(navigator.entries.length).toBe(0);
});

async function askForName(name?: string) {
  const navigator = await drawNavigator();
  const onSave = vi.fn(async (_name: string) => {});
  const Page = (props: ComponentProps<typeof WorkspaceNamePage>) => (
    <AppContext value={app}>
      <WorkspaceNamePage {...props} />
    </AppContext>
  );
  await step(() => void navigator.push(Page, { name, onSave }));
  const type = (text: string) =>
    step(() => {
      const input = document.querySelector('input')!;
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, text);
      input.dispatchEvent(new Event('input', { bubbles: true }));
    });
  const isOpen = () => navigator.entries.length > 0;
  return { navigator, onSave, type, isOpen };
}
const said = () => texts('[role=alert]').join();

test('a new workspace needs a name, and the page stays open for a retry if it could not be created', async () => {
  const { onSave, type, isOpen } = await askForName();
  const create = () => press('workspace.create.confirm');
  await type('  ');
  await create();
  expect([said(), onSave.mock.calls]).toEqual(['Enter a name', []]);
  await type(' Kitchen ');
  expect(said()).toBe('');
  onSave.mockRejectedValueOnce(new Error('Too many'));
  await create();
  expect([said(), isOpen()]).toEqual(['The workspace could not be created\nToo many', true]);
  await create();
  expect([onSave.mock.calls, isOpen()]).toEqual([[['Kitchen'], ['Kitchen']], false]);

  const second = await askForName();
  await second.type('Hall');
  await step(() => second.navigator.back());
  expect([second.onSave.mock.calls, second.isOpen()]).toEqual([[], false]);
});

test.each([
  ['  Home ', [], false],
  [' Cellar ', [['Cellar']], false],
  ['', [], true],
])('leaving the name "%s" in place of "Home"', async (text, saved, stays) => {
  const { navigator, onSave, type, isOpen } = await askForName('Home');
  await type(text);
  await step(() => navigator.back());
  expect([onSave.mock.calls, isOpen()]).toEqual([saved, stays]);
});

test.each([
  ['Home', [['Cellar']]],
  [undefined, []],
])('a tapped push that replaces the page saves the new name of "%s"', async (oldName, saved) => {
  const { navigator, onSave, type } = await askForName(oldName);
  await type('Cellar');
  vi.spyOn(navigator, 'go').mockReturnValue();
  await step(() => navigator.leaveFor('/object/602'));
  expect(onSave.mock.calls).toEqual(saved);
});

test('a second "Back" drops a name that could not be saved', async () => {
  const { navigator, onSave, type, isOpen } = await askForName('Home');
  onSave.mockRejectedValue(new Error('Away'));
  await type('Cellar');
  await step(() => navigator.back());
  expect([said(), isOpen()]).toEqual(['The workspace could not be renamed\nAway', true]);
  await step(() => navigator.back());
  expect([onSave.mock.calls, isOpen()]).toEqual([[['Cellar']], false]);
});

test('Escape leaves the name page like "Back"', async () => {
  const { onSave, type, isOpen } = await askForName('Home');
  await type('Cellar');
  await step(() => dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })));
  expect([onSave.mock.calls, isOpen()]).toEqual([[['Cellar']], false]);
});

test('a failure to save the board is shown, unless the user has signed out', async () => {
  const { dashboard } = makeDashboard([{ id: 1, name: 'Home', order: 0 }]);
  await draw(
    <Stage dashboard={dashboard}>
      <DashboardBar />
    </Stage>,
  );
  await step(() => dashboard.startEditing());
  const save = vi.spyOn(dashboard, 'save');
  for (const [failure, expectedTitle] of [
    [new StaleAnswer(), undefined],
    [new Error('Too many'), 'Too many'],
  ] as const) {
    notices.hide();
    save.mockRejectedValueOnce(failure);
    await press('dashboard.actions');
    expect(notices.current?.title).toBe(expectedTitle);
  }
});
