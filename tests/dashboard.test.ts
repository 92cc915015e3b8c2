import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { lineOf, startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

/** Sends a request from another device of the user. */
async function sendRequest(method: string, path: string, body: JsonMap): Promise<JsonMap> {
  const token = app.cloud.signIn('ann@home.test', 'new');
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' };
  const request = { method, headers, body: JSON.stringify(body) };
  const response = await app.cloud.fetch(new Request(`http://my.home.localhost/api/v4/${path}`, request));
  return response.json();
}
const sentParams = (method: string, path: string) =>
  app.cloud.calls.filter((call) => call.method === method && call.path.endsWith(path)).map(({ params }) => params);

const tileOf = (page: Page, id: number) => page.locator(`[data-testid^="dashboard.tile.${id}."]:has(article)`);
const boxOf = async (page: Page, id: number) => (await tileOf(page, id).boundingBox())!;

/** The ids of the tiles in the order of their places, row by row. */
async function shownTiles(page: Page): Promise<number[]> {
  const tiles = await page.locator('[data-testid^="dashboard.tile."]:has(article)').all();
  const boxes = await Promise.all(
    tiles.map(async (tile) => {
      const [, , id] = (await tile.getAttribute('data-testid'))!.split('.');
      return { id: Number(id), ...(await tile.boundingBox())! };
    }),
  );
  return boxes.toSorted((one, other) => one.y - other.y || one.x - other.x).map(({ id }) => id);
}

/** Touches the screen by input events of the browser itself. */
async function touchOf(page: Page) {
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: [x: number, y: number][]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints: places.map(([x, y], id) => ({ x, y, id })) });
  const middleOf = async (tile: number): Promise<[number, number]> => {
    const { x, y, width, height } = await boxOf(page, tile);
    return [x + width / 2, y + height / 2];
  };
  return {
    async pinch(from: number, to: number) {
      const at = (distance: number): [number, number][] => [
        [195 - distance / 2, 300],
        [195 + distance / 2, 300],
      ];
      await touch('touchStart', ...at(from));
      for (let step = 1; step <= 10; step++) await touch('touchMove', ...at(from + ((to - from) * step) / 10));
      await touch('touchEnd');
    },
    /** Holds a tile until edit mode begins. */
    async hold(tile: number) {
      await touch('touchStart', await middleOf(tile));
      await page.getByTestId('dashboard.actions').getByText('Save').waitFor();
      await touch('touchEnd');
    },
    /** Drags a tile to the place of another one. */
    async drag(tile: number, to: number) {
      const [[x, y], [toX, toY]] = [await middleOf(tile), await middleOf(to)];
      await touch('touchStart', [x, y]);
      await page.locator('[data-testid^="dashboard.tile."][data-held]').waitFor();
      for (let step = 1; step <= 20; step++)
        await touch('touchMove', [x + ((toX - x) * step) / 20, y + ((toY - y) * step) / 20]);
      await touch('touchEnd');
    },
  };
}

test('a new account creates its first workspace and adds a tile', async () => {
  await sendRequest('DELETE', 'widgets/workspaces', { ids: [1, 2, 3] });
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('dashboard.empty.createWorkspace').click();
  await page.getByTestId('workspace.create.name').fill('Cellar');
  await page.getByTestId('workspace.create.confirm').click();
  await page.getByTestId('dashboard.empty.addWidget').click();
  expect(sentParams('POST', 'widgets/workspaces')).toEqual([{ name: 'Cellar', order: 1 }]);

  await page.getByTestId('picker.category.device').click();
  await page.getByTestId(lineOf(518)).click();
  await page.getByTestId('widget_preset.1').click();
  await page.locator('[data-testid^="dashboard.tile."][data-testid$=".518.1"]').getByText(/^19/).waitFor();
  expect(app.cloud.missed).toEqual([]);
});

test('each step of a choice begins at its top, and an earlier one stays where it was left', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  for (const id of ['dashboard.actions', 'dashboard.actions.add_widget', 'picker.category.device'])
    await page.getByTestId(id).click();
  const meter = page.getByTestId(lineOf(615));
  await meter.scrollIntoViewIfNeeded();
  const { y } = (await meter.boundingBox())!;
  await meter.click();
  const topOf = async (id: string | RegExp) => (await page.getByTestId(id).boundingBox())?.y;
  await expect.poll(() => topOf('widget_preset.1')).toBeGreaterThan(0);
  await page.getByTestId('decision.back').click();
  await expect.poll(() => topOf(lineOf(615))).toBe(y);
});

test('tiles are dragged by touch, and a refused arrangement can be saved again', async () => {
  const { id: workspace } = await sendRequest('POST', 'widgets/workspaces', { name: 'Upstairs', order: 5 });
  const ids: number[] = [];
  for (const [at, object_id] of [33, 518, 27, 301, 44, 45].entries()) {
    const place = { workspace_id: workspace!, column: at % 2, row: Math.floor(at / 2), size: 1 };
    ids.push(Number((await sendRequest('POST', 'widgets/one', { ...place, object_id, settings: { preset: 1 } })).id));
  }
  const [living, bedroom, outdoors, humidity, leak, door] = ids;
  const page = await app.newPhone();
  await app.signIn(page);
  const choose = async (item: string) => {
    await page.getByTestId('dashboard.view').click();
    await page.getByTestId(`dashboard.view.${item}`).click();
    await page.getByRole('menu').waitFor({ state: 'detached' });
  };
  await choose(`workspace.${workspace}`);
  await choose('grid');
  const touch = await touchOf(page);
  const save = page.getByTestId('dashboard.actions');

  await touch.hold(living!);
  await touch.drag(leak!, bedroom!);
  const arranged = [living, leak, bedroom, outdoors, humidity, door];
  await expect.poll(() => shownTiles(page)).toEqual(arranged);
  app.cloud.fail('PATCH widgets/positions', { error: 6002 });
  await save.click();
  const notice = page.getByRole('status').filter({ hasText: /./ });
  await notice.waitFor();
  expect(await shownTiles(page)).toEqual(arranged);
  await save.getByText('Save').click();
  await page.getByTestId('dashboard.view').waitFor();
  const items = [
    { id: bedroom, column: 0, row: 1 },
    { id: outdoors, column: 1, row: 1 },
    { id: humidity, column: 0, row: 2 },
    { id: leak, column: 1, row: 0 },
  ];
  // The cloud doesn't read the parameters of a call that fails on order.
  expect(sentParams('PATCH', 'widgets/positions')).toEqual([{}, { workspace_id: workspace, items }]);

  await touch.pinch(60, 120);
  await expect.poll(async () => (await boxOf(page, living!)).width).toBe(382);
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1);

  await choose('list');
  await notice.waitFor({ state: 'detached' });
  await touch.hold(living!);
  await touch.drag(living!, leak!);
  await save.click();
  await page.getByTestId('dashboard.view').waitFor();
  const cells = { [leak!]: [0, 0], [living!]: [1, 0], [bedroom!]: [0, 1], [outdoors!]: [1, 1], [humidity!]: [0, 2] };
  const value = { columns: 2, cells: { ...cells, [door!]: [1, 2] } };
  expect(sentParams('PATCH', 'users/settings').at(-1)).toMatchObject({
    appearance: { frontend: { mobile: { dashboard: { compact: { [String(workspace)]: value } } } } },
  });
  expect(app.cloud.missed).toEqual([]);
});
