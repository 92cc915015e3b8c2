import type { Locator, Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const relay = 7041;
type Place = readonly [x: number, y: number];

/** Opens Otto's favourites: relays named A, B and so on, with ids from 501. */
async function openFavourites(count = 4) {
  const home = app.cloud.account('otto@home.test', 'old')!.oldHome;
  for (const id of home.objects.keys()) home.set(id, 'lk.favorite', 0);
  home.favouriteOrder = Array.from({ length: count }, (_, at) => 501 + at);
  for (const id of home.favouriteOrder) {
    // The previous test can have left it.
    home.objects.delete(id);
    home.put(id, relay, String.fromCharCode(65 + id - 501), 3012, { 'lk.favorite': 1, 'state.state.val': 30 });
  }
  const page = await app.newPhone();
  await page.getByTestId('login.email').fill('otto@home.test');
  await page.getByTestId('login.password').fill('warm-house-2');
  await page.getByTestId('login.submit').click();
  await page.getByTestId('passcode.setup_later').click();
  // Touches don't reach the home until the prompt has slid away.
  await page.getByTestId('board.tab.3012').tap({ trial: true });

  const devTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: Place[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints: places.map(([x, y]) => ({ x, y })) });
  const move = async ([x, y]: Place, [toX, toY]: Place) => {
    for (let step = 1; step <= 12; step++)
      await touch('touchMove', [x + ((toX - x) * step) / 12, y + ((toY - y) * step) / 12]);
  };
  const swipe = async (from: Place, to: Place) => {
    await touch('touchStart', from);
    await move(from, to);
    // Without this pause, Chromium sometimes ignores `scroll-snap-stop`, and skips a page.
    await page.waitForTimeout(100);
    await touch('touchEnd');
  };
  const middleOf = async (id: number): Promise<Place> => {
    const { x, y, width, height } = (await board(page).getByTestId(`favourite.${id}`).boundingBox())!;
    return [x + width / 2, y + height / 2];
  };
  return { home, page, touch, move, swipe, middleOf };
}

const board = (page: Page) => page.getByTestId('board.page.all');
const names = (page: Page) =>
  board(page)
    .getByRole('article')
    .evaluateAll((tiles) => tiles.map((tile) => tile.getAttribute('aria-label')).join(''));
const sentParams = (path: string) =>
  app.cloud.calls.filter((call) => call.path.endsWith(path)).map(({ params }) => params);

test('a swipe turns the page, a pull reloads it, and a relay is switched on its tile', async () => {
  const { home, page, swipe } = await openFavourites();
  const current = page.getByTestId('board.tabs').locator('[aria-current]');
  await swipe([330, 600], [60, 630]);
  await expect.poll(() => current.textContent()).toBe('Cottage');
  await swipe([60, 600], [330, 630]);
  await expect.poll(() => current.textContent()).toBe('All controllers');

  home.set(501, 'config.name', 'E');
  await swipe([200, 200], [205, 330]);
  await expect.poll(() => names(page)).toBe('EBCD');

  await board(page).getByTestId('output.502.state').tap();
  await expect.poll(() => sentParams('send_device_state')).toMatchObject([{ id_object: 502, state: true }]);
  await board(page).getByRole('button', { name: 'B' }).tap();
  await page.getByRole('switch', { name: 'State', checked: true }).waitFor();
});

test('holding a tile starts sort mode, and a dragged tile changes places with those that it passes', async () => {
  const { page, touch, move, middleOf } = await openFavourites();
  const [a, b, c] = [await middleOf(501), await middleOf(502), await middleOf(503)];
  await touch('touchStart', a);
  await page.getByTestId('board.sort.save').waitFor();
  await touch('touchEnd');

  // The bar of sort mode has moved them down.
  const shift = (await middleOf(501))[1] - a[1];
  const [from, ...stops] = [a, b, c].map(([x, y]): Place => [x, y + shift]);
  await touch('touchStart', from!);
  await board(page).locator('[data-held]').first().waitFor();
  await move(from!, stops[0]!);
  await move(stops[0]!, stops[1]!);
  await touch('touchEnd');
  expect(await names(page)).toBe('BCAD');
  await board(page).getByTestId('favourite.504.remove').tap();
  await page.getByTestId('board.sort.save').tap();
  await expect
    .poll(() => sentParams('change_sort_number_favorite_object'))
    .toMatchObject([{ new_sort_order: [502, 503, 501] }]);
  expect(sentParams('delete_favorite_objects')).toMatchObject([{ id_objects: ['504'] }]);
  await page.getByTestId('board.add').waitFor();
});

test('the last of many tiles is carried to the top in one go', async () => {
  const { page, touch, move, middleOf } = await openFavourites(16);
  const last = board(page).getByTestId('favourite.516');
  await last.scrollIntoViewIfNeeded();
  await touch('touchStart', await middleOf(516));
  await page.getByTestId('board.sort.save').waitFor();
  await touch('touchEnd');
  await last.scrollIntoViewIfNeeded();
  const from = await middleOf(516);
  await touch('touchStart', from);
  await board(page).locator('[data-held]').first().waitFor();
  const { x, y } = (await page.getByTestId('board.pages').boundingBox())!;
  await move(from, [x + 100, y + 40]);
  await expect.poll(() => names(page)).toMatch(/^P/);
  await touch('touchEnd');
});

test('on a phone in landscape, a tile can rest in the middle of the board', async () => {
  const { page, touch, move, middleOf } = await openFavourites(16);
  await page.setViewportSize({ width: 740, height: 360 });
  const [x] = await middleOf(501);
  await touch('touchStart', [x, 220]);
  await page.getByTestId('board.sort.save').waitFor();
  await touch('touchEnd');
  const pages = (await page.getByTestId('board.pages').boundingBox())!;
  const middle = pages.y + pages.height / 2;
  await touch('touchStart', [x, middle + 10]);
  await board(page).locator('[data-held]').first().waitFor();
  await move([x, middle + 10], [x, middle]);
  const place = await middleOf(516);
  await page.waitForTimeout(600);
  expect(await middleOf(516)).toEqual(place);
  await touch('touchEnd');
});

test('while a tile is held at the edge, the board scrolls row by row', async () => {
  const { page, touch, move, middleOf } = await openFavourites(40);
  const last = board(page).getByTestId('favourite.540');
  await last.scrollIntoViewIfNeeded();
  await touch('touchStart', await middleOf(540));
  await page.getByTestId('board.sort.save').waitFor();
  await touch('touchEnd');
  await last.scrollIntoViewIfNeeded();
  const from = await middleOf(540);
  await touch('touchStart', from);
  await board(page).locator('[data-held]').first().waitFor();
  const { x, y } = (await page.getByTestId('board.pages').boundingBox())!;
  await move(from, [x + 100, y + 40]);
  await page.waitForTimeout(1000);
  // The tile has passed a few rows of twenty.
  expect((await names(page)).indexOf(String.fromCharCode(65 + 39))).toBeGreaterThan(20);
  await touch('touchEnd');
});

test('in sort mode arrows move the tile that has the focus', async () => {
  const { page } = await openFavourites();
  await page.getByTestId('board.view').click();
  await page.getByTestId('board.sort').click();
  const tile = board(page).getByTestId('favourite.501');
  await tile.focus();
  const orders = [];
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowUp', 'ArrowLeft']) {
    await page.keyboard.press(key);
    orders.push(await names(page));
  }
  expect(orders).toEqual(['CBAD', 'CBDA', 'CADB', 'ACDB']);
  await page.getByText('A: place 1 of 4').waitFor({ state: 'attached' });
});

test('a double tap on a cross removes only that tile, and a button has no effect on what takes its place', async () => {
  const { home, page } = await openFavourites();
  home.projects.push({ id: 7, name: 'Cellar', project_type: 3, main_project: 0, project_data: {} });
  const clock = await page.context().newCDPSession(page);
  const tapTwice = async (button: Locator) => {
    const { x, y, width, height } = (await button.boundingBox())!;
    // Otherwise the second tap can come too late on a busy machine.
    await clock.send('Animation.setPlaybackRate', { playbackRate: 0.1 });
    for (const _ of [1, 2]) await page.touchscreen.tap(x + width / 2, y + height / 2);
    await clock.send('Animation.setPlaybackRate', { playbackRate: 1 });
  };
  await page.getByTestId('board.view').click();
  await page.getByTestId('board.sort').click();
  const cancel = page.getByTestId('board.sort.cancel');
  await cancel.click({ trial: true });
  await tapTwice(board(page).getByTestId('favourite.501.remove'));
  expect(await names(page)).toBe('BCD');
  await tapTwice(cancel);
  // A tile opens its page after the time for a second tap.
  await page.waitForTimeout(500);
  await page.getByTestId('board.add').click({ trial: true });

  // The button that returns to the list of projects then creates a new one.
  await page.getByTestId('main.view.1').click();
  await page.getByTestId('projects.row.7').click();
  const showList = page.getByRole('button', { name: 'All projects' });
  await showList.click({ trial: true });
  await tapTwice(showList);
  await page.waitForTimeout(500);
  await page.getByTestId('projects.add').click({ trial: true });
});
