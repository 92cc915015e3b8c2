import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

test('objects that need attention are counted and listed, and hidden ones disappear on every device', async () => {
  const { home } = app.cloud.account('ann@home.test', 'new')!;
  for (const id of [97, 231]) home.set(id, 'state.status', 3);
  const page = await app.newPhone();
  await app.signIn(page);
  const other = await app.newPhone();
  await app.signIn(other);
  const count = (phone = page) => phone.getByTestId('tabs.attention').textContent();
  await expect.poll(() => count()).toMatch(/^1/);
  home.set(33, 'state.status', 8);
  await expect.poll(() => count()).toMatch(/^2/);

  await page.getByTestId('tabs.attention').click();
  await page.getByTestId('attention.object.33').waitFor();
  // The boiler's flame is animated at home, and stops behind the sheet.
  const moving = (phone: Page) =>
    phone.evaluate(() => document.getAnimations().filter(({ playState }) => playState === 'running').length);
  await expect.poll(() => Promise.all([other, page].map(moving))).toEqual([1, 0]);
  await page.getByTestId('attention.choose').click();
  await page.getByTestId('attention.object.91').click();
  await page.getByTestId('attention.choose').click();
  await expect.poll(() => page.getByTestId('attention.object.91').count()).toBe(0);
  await expect.poll(() => count(other)).toMatch(/^1/);
  await page.getByTestId('attention.hidden').click();
  await page.getByTestId('attention.object.91').waitFor();

  await page.getByTestId('attention.object.33').click();
  await page.getByTestId('nav.back').filter({ visible: true }).last().click();
  await expect.poll(() => count()).toMatch(/^1/);
  home.set(33, 'state.status', 7);
  await expect.poll(() => page.getByTestId('tabs.attention').count()).toBe(0);
});
