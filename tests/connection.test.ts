import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const visibleText = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).first();

/** The opacity at which a text is displayed. */
const opacityOf = (page: Page, text: string) =>
  visibleText(page, text).evaluate((element) => {
    let opacity = 1;
    for (let at: Element | null = element; at; at = at.parentElement) opacity *= Number(getComputedStyle(at).opacity);
    return opacity;
  });

/** Chromium tells a page too early: what it then requests still succeeds, or still fails. Here the event comes last. */
async function setOffline(page: Page, isOffline: boolean): Promise<void> {
  const announce = (isOnline: boolean) =>
    page.evaluate((value) => {
      Object.defineProperty(navigator, 'onLine', { value, configurable: true });
      dispatchEvent(new Event(value ? 'online' : 'offline'));
    }, isOnline);
  await announce(isOffline);
  await page.context().setOffline(isOffline);
  await page.waitForTimeout(100);
  await announce(!isOffline);
}

// Shorter than the app's retry intervals, which are 5 s in the new cabinet, and 10 or 15 s in the old one.
const atOnce = { timeout: 3_000 };

/** Takes the network away and back, and renames the object in the meantime. */
async function loseNetwork(page: Page, value: string, name: string, rename: (name: string) => void) {
  const offlineNote = page.getByTestId('server.connection.offline').filter({ visible: true });
  await visibleText(page, value).waitFor();
  expect([await offlineNote.count(), await opacityOf(page, value)]).toEqual([0, 1]);
  await setOffline(page, true);
  await expect.poll(() => offlineNote.textContent(), atOnce).toMatch(/^No server connection · as of \d\d:\d\d$/);
  await expect.poll(() => opacityOf(page, value), atOnce).toBeLessThan(0.75);
  rename(`${name} 2`);
  await setOffline(page, false);
  await expect.poll(() => visibleText(page, `${name} 2`).count(), atOnce).toBe(1);
  await expect.poll(async () => [await offlineNote.count(), await opacityOf(page, value)], atOnce).toEqual([0, 1]);
  rename(name);
}

test('the home, lists and objects show a lost network at once, and are up to date as soon as it is back', async () => {
  const { home } = app.cloud.account('ann@home.test', 'new')!;
  const page = await app.newPhone();
  await app.signIn(page);
  await loseNetwork(page, 'Normal', 'Living room', (name) => home.set(33, 'name', name));
  await page.getByTestId('tabs.devices').click();
  await loseNetwork(page, 'Online', 'House', (name) => home.set(412, 'name', name));
  await visibleText(page, 'House').click();
  await loseNetwork(page, 'Online', 'House', (name) => home.set(412, 'name', name));
  expect(app.cloud.missed).toEqual([]);
});

test('the same holds for the old cabinet', async () => {
  const { oldHome } = app.cloud.account('otto@home.test', 'old')!;
  oldHome.set(3012, 'state_name', 'Online');
  const page = await app.newPhone();
  await app.signIn(page, 'otto@home.test', 'warm-house-2');
  await loseNetwork(page, '--...--', 'Hall', (name) => oldHome.set(3101, 'config.name', name));
  await page.getByTestId('tabs.devices').click();
  const rename = (name: string) => oldHome.set(3012, 'config.name', name);
  await loseNetwork(page, 'Online', 'Cottage', rename);
  await page.getByTestId('object.3012').click();
  await loseNetwork(page, 'Online', 'Cottage', rename);
  expect(app.cloud.missed).toEqual([]);
});

test('a first tap that needs code reports a lost network in the words of the app', async () => {
  const page = await app.newPhone();
  await app.signIn(page, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('tabs.devices').click();
  await page.getByTestId('lists.add').filter({ visible: true }).click();
  await page.route(/addToSystem-.*/, (route) => route.abort());
  await page.getByTestId('add.device').click();
  await expect.poll(() => visibleText(page, 'Unable to connect to the server. Try again.').count()).toBe(1);
});
