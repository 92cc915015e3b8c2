import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const visible = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const goBack = (page: Page) => visible(page, 'nav.back').last().click();

test('changes of theme, time zone and tabs apply at once, and a sign-out outlasts a reload', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('tabs.more').click();
  await visible(page, 'settings.section.appearance').click();
  await page.getByText('Dark', { exact: true }).click();
  await expect.poll(() => page.evaluate(() => document.documentElement.dataset.brightness)).toBe('dark');

  const zone = visible(page, 'settings.timezone').locator('..');
  const choose = async (hours: number) => {
    await visible(page, 'settings.timezone').click();
    await page.getByTestId(`settings.option.${hours}`).click();
  };
  await choose(5);
  await expect.poll(() => zone.textContent()).toContain('UTC+5');
  await expect.poll(() => app.cloud.calls.at(-1)!.params).toEqual({ appearance: { timezone: 5 } });
  app.cloud.fail('users/settings', { status: 502 });
  await choose(8);
  await page.getByText('Unable to connect to the server').waitFor();
  await expect.poll(() => zone.textContent()).toContain('UTC+5');

  await visible(page, 'settings.hide-cameras').locator('..').locator('label').last().click();
  await goBack(page);
  await page.getByTestId('tabs.cameras').waitFor();
  await visible(page, 'settings.tab.cameras').click();
  await goBack(page);

  await visible(page, 'settings.exit-account').click();
  await page.getByTestId('exit').click();
  await page.getByTestId('login.email').waitFor();
  await page.reload();
  await page.getByTestId('login.email').waitFor();
});

test('the tenth tap on the version shows the developer tools', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('tabs.more').click();
  const version = visible(page, 'settings.app-version');
  for (let tap = 0; tap < 9; tap++) await version.click();
  expect(await visible(page, 'settings.widget-catalog').count()).toBe(0);
  await version.click();
  await visible(page, 'settings.widget-catalog').click();
  await goBack(page);
  await visible(page, 'settings.control-catalog').waitFor();
});
