import type { BrowserContextOptions, Locator, Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { oldPeopleOf } from '../cloud/oldPeople';
import { lineOf, startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const house = 412;
const greenhouse = 97;

async function open(path: string, options: BrowserContextOptions = {}): Promise<Page> {
  const page = await app.newPhone('/', options);
  await app.signIn(page);
  await page.goto(app.address + path);
  return page;
}

/** Draws a finger across an element. Returns whether the browser took over the gesture. */
async function strokeOver(page: Page, place: Locator, distance: number, down = 0): Promise<boolean> {
  await place.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await place.boundingBox())!;
  const [from, middle] = [x + width / 2 - distance / 2, y + height / 2];
  const isTakenOver = page.evaluate(
    () =>
      new Promise<boolean>((resolve) => {
        addEventListener('pointercancel', ({ isTrusted }) => isTrusted && resolve(true), true);
        addEventListener('touchend', () => resolve(false));
      }),
  );
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...parts: number[]) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: parts.map((part) => ({ x: from + distance * part, y: middle + down * part })),
    });
  await touch('touchStart', 0);
  for (let step = 1; step <= 10; step++) await touch('touchMove', step / 10);
  await touch('touchEnd');
  return isTakenOver;
}

/**
 * Taps twice, so quickly that the second tap hits whatever the first one has opened.
 * @param down where to tap, from 0 for the upper edge to 1
 */
async function tapTwice(page: Page, place: Locator, down = 0.5): Promise<void> {
  const { x, y, width, height } = (await place.boundingBox())!;
  // Otherwise the second tap can come too late on a busy machine.
  const clock = await page.context().newCDPSession(page);
  await clock.send('Animation.setPlaybackRate', { playbackRate: 0.1 });
  for (const _ of [1, 2]) await page.touchscreen.tap(x + width / 2, y + height * down);
  await clock.send('Animation.setPlaybackRate', { playbackRate: 1 });
}

test('a swipe to the right neither leaves the page nor presses anything, and tab strips still scroll', async () => {
  const page = await open('/devices');
  expect(await strokeOver(page, page.getByTestId(lineOf(house)).first(), 250)).toBe(false);
  // The list still reacts.
  await page.getByTestId('lists.add').click();
  await page.getByTestId('decision.page').waitFor();

  await page.goto(`${app.address}/object/${house}?tab=scheme`);
  const strip = page.getByTestId('object.tab.scheme').locator('..');
  const scrolled = () => strip.evaluate((box) => box.scrollLeft);
  const tab = page.getByTestId('object.tab.ports');
  expect([await strokeOver(page, tab, 80), await scrolled()]).toEqual([false, 0]);
  expect(await strokeOver(page, tab, -80)).toBe(true);
  await expect.poll(scrolled).toBeGreaterThan(20);
});

test('the second of two taps neither closes the sheet that has opened nor answers its next question', async () => {
  const page = await open('/more', { reducedMotion: 'reduce', viewport: { width: 390, height: 600 } });
  const exit = page.getByTestId('settings.exit-account');
  const cancel = page.getByTestId('cancel');
  // The second time, the sheet opens at once.
  await exit.tap();
  await cancel.tap();
  await tapTwice(page, exit);
  await cancel.tap();

  // A double click is over before anything is painted. The tabs of the new page then appear at this place.
  await page.goto(`${app.address}/devices`);
  await page.getByTestId(lineOf(greenhouse)).dblclick();
  const pressed = page.getByTestId(/^object\.tab\./).and(page.locator('[aria-pressed=true]'));
  expect(await pressed.getAttribute('data-testid')).toBe('object.tab.settings');

  await page.goto(`${app.address}/programs`);
  await page.getByTestId('lists.add').tap();
  const sheet = page.getByTestId('decision.page');
  await tapTwice(page, sheet.getByTestId(lineOf(house)));
  await sheet
    .getByTestId(/^add.programme/)
    .first()
    .waitFor();
  expect(app.cloud.calls.filter(({ path }) => path.includes(`commands/${house}`))).toEqual([]);
});

test('a menu stays open after a double tap, and a double tap on its entry opens nothing below', async () => {
  const page = await open('/more');
  await page.getByTestId('settings.trusted-users').tap();
  await page.getByTestId('access.friend.1').waitFor();
  const menu = page.getByTestId('access.friends.display.trigger');
  for (const order of ['asc', 'desc']) {
    await menu.click({ trial: true });
    await tapTwice(page, menu);
    const entry = page.getByTestId(`access.friends.sort.${order}`);
    await entry.click({ trial: true });
    await tapTwice(page, entry);
  }
  // A mouse opens the menu on press.
  await menu.dblclick({ delay: 30 });
  await page.waitForTimeout(500);
  expect(await page.getByTestId('access.friends.select').isVisible()).toBe(true);
});

test('a menu that is open when a tablet is turned follows its button, and the page keeps its size', async () => {
  const page = await open('/', { viewport: { width: 1180, height: 820 } });
  await page.getByTestId('dashboard.view').tap();
  const entry = page.getByTestId('dashboard.view.list');
  await entry.click({ trial: true });
  await page.setViewportSize({ width: 820, height: 1180 });
  const end = () => entry.evaluate((element) => element.getBoundingClientRect().right);
  await expect.poll(end).toBeLessThan(820);
  expect(await page.evaluate(() => innerWidth)).toBe(820);
});

test('a menu stays out of a notch at the side of the screen', async () => {
  const page = await open('/', { viewport: { width: 740, height: 360 } });
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setSafeAreaInsetsOverride', { insets: { left: 47 } });
  await page.getByTestId('dashboard.actions').tap();
  expect((await page.getByRole('menu').boundingBox())!.x).toBeGreaterThanOrEqual(47);
});

test('repeated taps on a person with access don’t extend the access', async () => {
  const { home } = app.cloud.account('ann@home.test', 'new')!;
  for (const friend of [502, 501]) home.share(house, friend, 1);
  const page = await open(`/object/${house}?tab=access`, { viewport: { width: 390, height: 664 } });
  // The sheet then shows its questions at this place.
  const person = page.getByTestId('access.user.501.permission');
  await person.click({ trial: true });
  const { x, y, width, height } = (await person.boundingBox())!;
  for (const _ of [1, 2, 3, 4]) {
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    await page.waitForTimeout(700);
  }
  expect(home.shares.get(house)!.get(501)).toBe(1);
});

test('a double tap on the cross of a tile doesn’t remove the next tile, which has moved up', async () => {
  const page = await open('/main', { reducedMotion: 'reduce' });
  const tiles = page.getByRole('article');
  await page.getByTestId('dashboard.actions').tap();
  await page.getByTestId('dashboard.actions.move').tap();
  const cross = page.getByTestId(/^dashboard\.tile\.\d+\.remove$/).first();
  const tileCount = await tiles.count();
  const place = (await cross.boundingBox())!;
  // Waits for the end of the guard over the tapped menu item, which lies on the cross.
  await cross.tap({ trial: true });
  // Otherwise the second tap can come too late on a busy machine.
  const clock = await page.context().newCDPSession(page);
  await clock.send('Animation.setPlaybackRate', { playbackRate: 0.01 });
  await cross.tap();
  await expect.poll(() => tiles.count()).toBe(tileCount - 1);
  await expect.poll(() => cross.boundingBox()).toEqual(place);
  await page.touchscreen.tap(place.x + 10, place.y + 10);
  await page.getByTestId('dashboard.actions').tap();
  await cross.waitFor({ state: 'detached' });
  await page.reload();
  await expect.poll(() => tiles.count()).toBe(tileCount - 1);
});

test.each<[string, RegExp, () => Promise<Page>]>([
  [
    'accepts only one invitation',
    /^invitation\.\d+\.accept$/,
    async () => {
      const { invitations } = oldPeopleOf(app.cloud.account('otto@home.test', 'old')!);
      for (const id of [705, 706]) invitations.push({ ...invitations[0]!, id });
      const page = await app.newPhone();
      await app.signIn(page, 'otto@home.test', 'warm-house-2');
      await page.getByTestId('tabs.more').tap();
      await page.getByTestId('more.old-notifications').click({ position: { x: 20, y: 20 } });
      await page.getByTestId('notifications.tab.invitations').tap();
      return page;
    },
  ],
  [
    'ends only one session',
    /^sessions\.end\.\d+$/,
    async () => {
      for (const _ of [1, 2, 3]) app.cloud.signIn('ann@home.test', 'new');
      const page = await open('/more');
      await page.getByTestId('settings.sessions').tap();
      // From now on there is a notice above the list, which has moved it.
      await page
        .getByTestId(/^sessions\.end\.\d+$/)
        .nth(1)
        .tap();
      await page.getByTestId('sessions.notice').waitFor();
      return page;
    },
  ],
  [
    'removes only one sensor from a programme',
    /^objects\.remove\.\d+$/,
    () => {
      const { home } = app.cloud.account('ann@home.test', 'new')!;
      home.put(9001, 0x2001001, 'Alarms', house, { 'settings.sensors': [1, 2, 3] });
      return open('/object/9001?tab=settings');
    },
  ],
  [
    'removes only one point from a heating curve',
    /^pza\.remove\.\d+$/,
    async () => {
      const { home } = app.cloud.account('ann@home.test', 'new')!;
      const points = [-20, -10, 0, 10].map((outside) => ({ outside, setpoint: 40 - outside }));
      home.set(641, 'otc', { enabled: true, number: 0, offset: 0, points });
      const page = await open('/object/641?tab=settings');
      await page.getByTestId('control.curve').getByRole('button').click();
      await page.getByTestId('pza.setUp').click();
      return page;
    },
  ],
])('a double tap %s', async (_, buttonId, openList) => {
  const page = await openList();
  const buttons = page.getByTestId(buttonId);
  // The first session is that of this phone.
  const button = buttons.nth(1);
  await button.click({ trial: true });
  const count = await buttons.count();
  const { x, y, width, height } = (await button.boundingBox())!;
  // Otherwise the second tap can come too late on a busy machine.
  const clock = await page.context().newCDPSession(page);
  await clock.send('Animation.setPlaybackRate', { playbackRate: 0.01 });
  await button.tap();
  await expect.poll(() => buttons.count()).toBe(count - 1);
  await page.touchscreen.tap(x + width / 2, y + height / 2);
  await page.waitForTimeout(300);
  expect(await buttons.count()).toBe(count - 1);
});

test('a double tap on the cross of a setting removes its device, and opens no list to choose another', async () => {
  const page = await open('/object/641?tab=settings');
  const cross = page.getByTestId('objects.remove.620');
  await cross.click({ trial: true });
  await tapTwice(page, cross, 0.2);
  await cross.waitFor({ state: 'detached' });
  await page.waitForTimeout(300);
  expect(await page.getByTestId('picker.search').count()).toBe(0);
});

test('quick taps on one control, and on its neighbour right beside, all count', async () => {
  const page = await open('/devices');
  await page.getByTestId('lists.filters.trigger').tap();
  const filters = page.getByRole('menuitemcheckbox');
  await filters.first().click({ trial: true });
  const { x, y, height } = (await filters.first().boundingBox())!;
  const lowerEdge = y + height - 2;
  const neighbour = (await filters.nth(1).boundingBox())!.y + 2;
  // All taps come within the time of a double tap.
  const clock = await page.context().newCDPSession(page);
  await clock.send('Animation.setPlaybackRate', { playbackRate: 0.01 });
  for (const place of [lowerEdge, lowerEdge, lowerEdge, neighbour]) await page.touchscreen.tap(x + 20, place);
  await expect.poll(() => filters.and(page.locator('[aria-checked=true]')).count()).toBe(2);
});

test.each(['finger', 'mouse'])(
  'a tap also counts if another phone removes a tile while the %s is down',
  async (pointer) => {
    const page = await open('/main');
    const tiles = page.getByRole('article');
    const { x, y } = (await page.getByTestId('tabs.devices').boundingBox())!;
    await tiles.first().waitFor();
    const tileCount = await tiles.count();
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Animation.setPlaybackRate', { playbackRate: 0.1 });
    const touch = (type: 'touchStart' | 'touchEnd', touchPoints: { x: number; y: number }[] = []) =>
      devTools.send('Input.dispatchTouchEvent', { type, touchPoints });
    await page.mouse.move(x + 20, y + 20);
    await (pointer === 'mouse' ? page.mouse.down() : touch('touchStart', [{ x: x + 20, y: y + 20 }]));
    const token = app.cloud.signIn('ann@home.test', 'new');
    const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' };
    const request = { method: 'DELETE', headers, body: JSON.stringify({ ids: [pointer === 'mouse' ? 4 : 5] }) };
    await app.cloud.fetch(new Request('http://my.home.localhost/api/v4/widgets', request));
    await expect.poll(() => tiles.count()).toBe(tileCount - 1);
    await (pointer === 'mouse' ? page.mouse.up() : touch('touchEnd'));
    await page.waitForURL('**/devices?*');
  },
);

test('a tap outside closes a hint, and still counts', async () => {
  const { home } = app.cloud.account('ann@home.test', 'new')!;
  home.set(house, 'dashboard.last_request', 1_700_000_000);
  const page = await open(`/object/${house}`, { reducedMotion: 'reduce' });
  await page.getByTestId('object.status.since').getByRole('button').tap();
  await page.getByRole('dialog').waitFor();
  await page.getByTestId('object.rename').tap();
  await expect.poll(() => page.getByTestId('object.rename.name').isVisible()).toBe(true);
});

test('a finger that scrolls past a slider, or stops there, moves no limit', async () => {
  const page = await open('/object/641?tab=settings');
  const thumb = page.getByRole('slider').last();
  const limit = () => thumb.inputValue();
  const track = page.locator('[data-rac]', { has: thumb }).filter({ hasNot: page.getByRole('group') });
  const initialLimit = await limit();
  await strokeOver(page, track.first(), 0);
  expect(await strokeOver(page, track.first(), 20, -150)).toBe(true);
  expect(await strokeOver(page, track.last(), 20, -150)).toBe(true);
  expect(await limit()).toBe(initialLimit);
  await strokeOver(page, track.last(), -40);
  expect(Number(await limit())).toBeLessThan(Number(initialLimit));

  // At the upper end only the lower limit can move, so its thumb must be on top.
  const lower = page.getByRole('slider').nth(-2);
  for (const one of [thumb, lower]) await one.press('End');
  expect([await lower.inputValue(), await limit()]).toEqual([initialLimit, initialLimit]);
  await strokeOver(page, track.last(), -40);
  expect(Number(await lower.inputValue())).toBeLessThan(Number(initialLimit));
});

test('a link to a tab far to the right shows it in the strip, with a bit of the next one', async () => {
  const page = await open(`/object/${house}?tab=backup`);
  const [tab, next] = [page.getByTestId('object.tab.backup'), page.getByTestId('object.tab.service')];
  const strip = tab.locator('..');
  const end = async () => {
    const { x, width } = (await strip.boundingBox())!;
    return x + width;
  };
  await expect.poll(async () => (await next.boundingBox())!.x).toBeLessThan(await end());
  expect(await tab.getAttribute('aria-pressed')).toBe('true');
});

test('on a tablet lists have a readable width, and the home and a week fill the screen', async () => {
  const page = await open('/devices', { viewport: { width: 1024, height: 768 } });
  const widthOf = async (id: string | RegExp) => (await page.getByTestId(id).first().boundingBox())!.width;
  expect(await widthOf(lineOf(house))).toBeLessThanOrEqual(720);
  await page.getByTestId('tabs.main').click();
  await expect.poll(() => widthOf('widgets.refresh')).toBe(1024);
  // What stands above a list is as wide as the list.
  await page.goto(`${app.address}/more`);
  await page.getByTestId('settings.trusted-users').click();
  expect(await widthOf('access.kind.friends')).toBeLessThanOrEqual(720 / 2);
  // The outermost caption of a controller's drawing isn't cut off.
  await page.goto(`${app.address}/object/${house}?tab=scheme`);
  const caption = page.locator('svg text').filter({ hasText: 'ДОП' });
  const frame = page.getByRole('img', { name: 'Controller' }).locator('../..');
  const endOf = (place: Locator) => place.evaluate((element) => element.getBoundingClientRect().right);
  expect(await endOf(caption)).toBeLessThan(await endOf(frame));
  // A week uses the height of an upright tablet.
  await page.setViewportSize({ width: 768, height: 1024 });
  await page.goto(`${app.address}/program/660?tab=schedule`);
  await page.getByRole('button', { name: 'Weekly schedule' }).click();
  const lastHour = page.getByTestId('schedule.cell.167');
  await expect.poll(() => lastHour.evaluate((element) => element.getBoundingClientRect().bottom)).toBeGreaterThan(960);
});
