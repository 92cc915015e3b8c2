import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { newDevice } from '../src/core/lists/testLists';
import { lineOf, startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const visible = (page: Page, id: string | RegExp) => page.getByTestId(id).filter({ visible: true });

async function openDevices(): Promise<Page> {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('tabs.devices').click();
  return page;
}

test('a dragged system stays where it is dropped, and goes back if the cloud refuses', async () => {
  const { home } = app.cloud.accounts[0]!;
  for (const id of [1004, 1005]) {
    home.objects.set(id, { id, type: 0x1001006, name: `S${id}`, system_id: id, parent_id: null });
    home.objects.set(id + 10, { ...newDevice(id + 10), system_id: id, parent_id: id });
  }
  [412, 97, 230, 1004, 1005].forEach((id, at) => home.set(id, 'order', at + 1));
  const page = await openDevices();
  await visible(page, 'lists.reorder').click();
  const names = () =>
    page.getByTestId(/^grip\./).evaluateAll((grips) => grips.map((grip) => grip.dataset.testid!.slice(5)));
  const finger = await page.context().newCDPSession(page);
  const drag = async (id: number, below: number) => {
    const from = (await page.getByTestId(`grip.${id}`).boundingBox())!;
    const to = (await page.getByTestId(`grip.${below}`).boundingBox())!;
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...heights: number[]) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints: heights.map((y) => ({ x: from.x + 20, y })) });
    await touch('touchStart', from.y + 20);
    for (let step = 1; step <= 5; step++) await touch('touchMove', from.y + 20 + ((to.y + 10 - from.y) * step) / 5);
    // The finger moves the row, and doesn't pull the page.
    expect(await page.locator('[data-held]').count()).toBe(0);
    await touch('touchEnd');
  };
  const sentOrders = () =>
    app.cloud.calls.filter(({ path }) => path.endsWith('devices/order')).map(({ params }) => params);

  await drag(97, 230);
  await expect.poll(names).toEqual(['412', '230', '97', '1004', '1005']);
  await expect.poll(sentOrders).toEqual([{ object_id: 97, order: 3 }]);

  app.cloud.fail('devices/order', { status: 502 });
  await drag(1005, 412);
  await page.getByText('Could not save the order').waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  expect(await names()).toEqual(['412', '230', '97', '1004', '1005']);

  await visible(page, 'lists.reorder.done').click();
  await visible(page, 'lists.search.field').fill('beds');
  await visible(page, 'lists.search.field').press('Enter');
  await expect.poll(() => visible(page, 'lists.reorder').isDisabled()).toBe(true);
});

test('unfolded systems are unfolded after a restart, and a tap opens the device', async () => {
  const page = await openDevices();
  await visible(page, lineOf(97, 'expand')).dblclick();
  await visible(page, lineOf(97, 'expand')).click();
  await visible(page, lineOf(91)).waitFor();
  await page.reload();
  await page.getByTestId('tabs.devices').click();
  await visible(page, lineOf(91)).click();
  await page.getByRole('heading', { name: 'Beds' }).first().waitFor();
  expect(app.cloud.missed).toEqual([]);
});

test('a pull that begins on a row opens nothing, and a long one reloads', async () => {
  const page = await openDevices();
  const { x, y } = (await visible(page, lineOf(97)).boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const loadCount = () => app.cloud.calls.filter(({ path }) => path.endsWith('/tree')).length;
  const before = loadCount();
  const pull = async (down: number, aside = 0) => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...way: number[]) =>
      finger.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: way.map((part) => ({ x: x + 60 + aside * part, y: y + 20 + down * part })),
      });
    await touch('touchStart', 0);
    for (let step = 1; step <= 5; step++) await touch('touchMove', step / 5);
    await touch('touchEnd');
    await page.waitForTimeout(500);
    expect(await page.getByRole('heading', { level: 1 }).filter({ visible: true }).allInnerTexts()).toEqual([
      'Devices',
    ]);
  };
  await pull(25, 150);
  await pull(50);
  expect(loadCount()).toBe(before);
  // The threshold is 100, which rounding can miss.
  await pull(110);
  await expect.poll(loadCount).toBeGreaterThan(before);
});

test('of a system with 500 devices only those near the screen are drawn, and the last one opens', async () => {
  const { home } = app.cloud.accounts[0]!;
  home.objects.set(2000, { id: 2000, type: 0x1001006, name: 'Plant', system_id: 2000, parent_id: null, order: 1 });
  for (let id = 2001; id <= 2500; id++)
    home.objects.set(id, { ...newDevice(id), name: `D${id}`, system_id: 2000, parent_id: 2000, order: id });
  // One long name makes all rows higher than the list estimates before it draws them.
  home.set(2499, 'name', 'A pump with a name that has no room beside its state');
  const page = await openDevices();
  const rows = () => page.getByTestId(/^object\.\d+\.2\d+\.D\d+$/).count();
  await visible(page, lineOf(2000, 'expand')).click();
  await visible(page, lineOf(2001)).waitFor();
  expect(await rows()).toBeLessThan(100);
  const list = page.locator('main').filter({ has: visible(page, lineOf(2001)) });
  // The list unfolds, and then grows a little while its last rows are drawn.
  await page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'));
  const toEnd = () => list.evaluate((box) => box.scrollTo(0, 2 ** 20));
  await toEnd();
  await visible(page, lineOf(2500)).waitFor();
  await page.waitForTimeout(300);
  await toEnd();
  expect(await rows()).toBeLessThan(200);
  // Screen readers announce the full number of rows.
  const placeOf = (id: number) =>
    page
      .getByRole('listitem')
      .filter({ has: visible(page, lineOf(id)) })
      .last()
      .evaluate((row) => `${row.ariaPosInSet} of ${row.ariaSetSize}`);
  expect(await placeOf(2500)).toBe('500 of 500');

  // On the way back from a device, the list has its former scroll position.
  for (const id of [2500, 2010]) {
    if (id < 2500) await list.evaluate((box) => box.scrollTo(0, 500));
    const line = visible(page, lineOf(id));
    const place = await line.boundingBox();
    await line.click();
    await page
      .getByRole('heading', { name: `D${id}` })
      .first()
      .waitFor();
    await page.goBack();
    await expect.poll(() => line.boundingBox()).toEqual(place);
  }

  await list.evaluate((box) => box.scrollTo(0, 0));
  await visible(page, 'lists.reorder').click();
  await page.getByTestId('grip.2001').press('ArrowDown');
  const orders = () => app.cloud.calls.filter(({ path }) => path.endsWith('devices/order')).at(-1)?.params;
  await expect.poll(orders).toMatchObject({ object_id: 2001 });
  expect(await page.getByTestId('grip.2001').evaluate((grip) => grip === document.activeElement)).toBe(true);

  // A row that is dragged far beyond the rows drawn at first is dropped where the user sees it.
  const { x, y } = (await page.getByTestId('grip.2003').boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...heights: number[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: heights.map((at) => ({ x: x + 20, y: at })) });
  const rowAbove = () =>
    page.getByTestId(/^grip\.2\d+$/).evaluateAll((grips) => {
      const heightOf = (grip: Element) => grip.getBoundingClientRect().top;
      const sorted = grips.toSorted((one, other) => heightOf(one) - heightOf(other));
      return sorted[sorted.findIndex((grip) => grip.dataset.testid === 'grip.2003') - 1]?.dataset.testid;
    });
  await touch('touchStart', y + 20);
  await touch('touchMove', y + 40);
  await list.evaluate((box) => box.scrollTo(0, 15_000));
  await page.getByTestId('grip.2210').waitFor();
  await touch('touchMove', 400);
  await touch('touchMove', 405);
  await page.waitForTimeout(300);
  const dropPlace = await rowAbove();
  expect(Number(dropPlace?.slice(5))).toBeGreaterThan(2100);
  await touch('touchEnd');
  await expect.poll(rowAbove).toBe(dropPlace);
});

test('a journal without an end keeps only the events near the screen, and brings the others back', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}/journals`);
  const rows = page.getByTestId(/^journal\.record\.\d/).filter({ visible: true });
  await rows.first().waitFor();
  const first = await rows.first().textContent();
  const pageCount = () => app.cloud.calls.filter(({ path }) => path.endsWith('/journal')).length;
  await page.mouse.move(200, 500);
  while (pageCount() < 8) await page.mouse.wheel(0, 2000).then(() => page.waitForTimeout(50));
  await expect.poll(() => rows.count()).toBeLessThan(150);
  while ((await rows.first().textContent()) !== first)
    await page.mouse.wheel(0, -4000).then(() => page.waitForTimeout(50));
});

test('rows that another order moves show no actions', async () => {
  const page = await app.newPhone();
  await app.signIn(page, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('tabs.devices').click();
  const rows = visible(page, /^object\.\d+$/);
  const ids = () => rows.evaluateAll((all) => all.map((row) => row.dataset.testid));
  await rows.nth(2).waitFor();
  const before = await ids();
  await page.getByTestId('lists.sort').click();
  await page.getByRole('checkbox', { name: 'By type' }).press('Space');
  await expect.poll(ids).not.toEqual(before);
  const places = await rows.evaluateAll((all) => all.map((row) => Math.round(row.getBoundingClientRect().x)));
  expect(new Set(places).size).toBe(1);
});

test('while rows are being selected, a tap at the edge of a row counts too', async () => {
  const page = await openDevices();
  await visible(page, lineOf(412)).click({ button: 'right' });
  for (const [id, y] of [
    [97, 3],
    [230, 60],
  ] as const)
    await visible(page, lineOf(id)).click({ position: { x: 100, y } });
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(3);
});

test('a row that rests below the title while it is dragged scrolls the list up', async () => {
  const { home } = app.cloud.accounts[0]!;
  home.objects.set(3000, { id: 3000, type: 0x1001006, name: 'Barn', system_id: 3000, parent_id: null, order: 0 });
  for (let id = 3001; id <= 3030; id++)
    home.objects.set(id, { ...newDevice(id), name: `B${id}`, system_id: 3000, parent_id: 3000, order: id });
  const page = await openDevices();
  await visible(page, lineOf(3000, 'expand')).click();
  await visible(page, 'lists.reorder').click();
  await page.getByTestId('grip.3020').scrollIntoViewIfNeeded();
  const { x, y } = (await page.getByTestId('grip.3020').boundingBox())!;
  const list = page.locator('main').filter({ has: page.getByTestId('grip.3020') });
  const scrollTop = () => list.evaluate((box) => box.scrollTop);
  expect(await scrollTop()).toBeGreaterThan(0);
  await page.mouse.move(x + 20, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 20, 60, { steps: 5 });
  await expect.poll(scrollTop).toBe(0);
  await page.mouse.up();
});

test('scrolling through old programmes fetches the target of a reference once', async () => {
  const { oldHome } = app.cloud.account('otto@home.test', 'old')!;
  oldHome.put(79_998, 28501, 'Scenes', 3012, { local_id: 0x1000007 });
  oldHome.put(79_999, 28502, 'Scenes', 3012, { local_id: 0x5000007 });
  oldHome.unlist(79_999);
  for (let id = 80_000; id < 80_100; id++) oldHome.put(id, 32775, `Room ${id}`, 3012);
  const page = await app.newPhone();
  await app.signIn(page, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('tabs.programms').click();
  await page.getByTestId('object.3201').hover();
  const scroll = (distance: number) => page.mouse.wheel(0, distance).then(() => page.waitForTimeout(500));
  while (!(await page.getByTestId('object.80099').isVisible())) await scroll(2000);
  const fetches = () => app.cloud.calls.filter(({ path }) => path.endsWith('get_object_by_local_id')).length;
  expect(fetches()).toBe(1);
  for (const distance of [100_000, -100_000]) await scroll(distance);
  expect(fetches()).toBe(1);
});
