import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { lineOf, startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

async function openBoiler(page: Page) {
  await app.signIn(page);
  await page.getByTestId('tabs.devices').click();
  await page.getByTestId(lineOf(412, 'expand')).click();
  await page.getByRole('button', { name: /^Boiler/ }).click();
  await page.getByTestId('object.tab.settings').click();
}
const heating = (page: Page) => page.getByRole('switch', { name: 'Heat the house' });
const setpoint = (page: Page, value: number) =>
  page.getByRole('button', { name: new RegExp(`^Target temperature ${value}`) });

test('a change in one window reaches the controller and shows in another window', async () => {
  const [here, there] = await Promise.all([app.newPhone(), app.newPhone()]);
  await Promise.all([openBoiler(here), openBoiler(there)]);
  await expect.poll(() => heating(there).isChecked()).toBe(true);

  await heating(here).click({ force: true });
  await expect.poll(() => heating(there).isChecked()).toBe(false);
  expect(app.cloud.calls.findLast(({ path }) => path.endsWith('/command'))?.params).toEqual({
    command: 0,
    payload: { settings: { global: { coolant: false } } },
    timeout: 60,
  });

  await setpoint(here, 60).click();
  await here.getByTestId('editor.value').fill('52');
  await here.getByTestId('nav.back').last().click();
  await setpoint(there, 52).waitFor();
  expect(app.cloud.missed).toEqual([]);
});

test('after a restart of the cloud the values are live again without a reload', async () => {
  const page = await app.newPhone();
  await openBoiler(page);
  if (await heating(page).isChecked()) await heating(page).click({ force: true });
  await expect.poll(() => heating(page).isChecked()).toBe(false);
  await app.restart();
  const began = Date.now();
  // In the new cloud the boiler heats.
  await expect.poll(() => heating(page).isChecked(), { timeout: 20_000 }).toBe(true);
  expect(Date.now() - began).toBeLessThan(9_000);
});
