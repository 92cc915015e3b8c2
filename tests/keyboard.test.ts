import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const lights = 602;

const focused = (page: Page) => page.evaluate(() => (document.activeElement as HTMLElement).dataset.testid);

test('the focus stays on a button that has opened a menu, or is busy', async () => {
  const page = await app.newPhone('/', { isMobile: false, hasTouch: false });
  await app.signIn(page);
  const view = page.getByTestId('dashboard.view');
  await expect.poll(() => view.isEnabled()).toBe(true);
  await view.press('Enter');
  await page.getByRole('menuitemradio').first().waitFor();
  await page.keyboard.press('Escape');
  await expect.poll(() => focused(page)).toBe('dashboard.view');

  await page.goto(`${app.address}/object/${lights}`);
  const power = page.getByTestId('object.power');
  await power.focus();
  await page.keyboard.press('Enter');
  for (const isAtWork of ['true', null]) await expect.poll(() => power.getAttribute('aria-disabled')).toBe(isAtWork);
  expect(await focused(page)).toBe('object.power');
});

test('in edit mode, arrow keys move the focused tile, and a mouse drags a tile at once', async () => {
  const page = await app.newPhone('/', { isMobile: false, hasTouch: false });
  await app.signIn(page);
  await page.getByTestId('dashboard.actions').click();
  await page.getByTestId('dashboard.actions.move').click();
  const tile = page
    .getByRole('group')
    .filter({ has: page.getByRole('article') })
    .first();
  const id = await tile.getAttribute('data-testid');
  const topOf = async () => (await page.getByTestId(id!).boundingBox())!.y;
  await tile.focus();
  const before = await topOf();
  await page.keyboard.press('ArrowDown');
  await expect.poll(topOf).toBeGreaterThan(before);
  await page.getByText(/^Living room: place [2-6] of 6$/).waitFor();
  await page.keyboard.press('ArrowUp');
  await expect.poll(topOf).toBe(before);
  expect(await focused(page)).toBe(id);

  const { x, y, height } = (await page.getByTestId(id!).boundingBox())!;
  await page.mouse.move(x + 60, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 60, y + 20 + 2 * height, { steps: 4 });
  await page.mouse.up();
  await expect.poll(topOf).toBeGreaterThan(before);
});
