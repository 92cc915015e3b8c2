import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { accountKey } from '../src/core/settings/accountKey';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

test('when the cloud ends the session, the sign-in form appears and all streams are closed', async () => {
  const { cloud } = app;
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('button', { name: /^House/ }).waitFor();
  await expect.poll(() => cloud.streams.open.size).toBeGreaterThan(1);
  cloud.signOut([...cloud.sessions.keys()].at(-1)!);
  await page.getByTestId('login.email').waitFor();
  await expect.poll(() => cloud.streams.open.size).toBe(0);
  expect(cloud.missed).toEqual([]);
});

test('the browser asks before a reload discards unsaved changes, but not once another window has signed in', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}/device/412?tab=settings`);
  await page.getByTestId('contacts.0').click();
  await page.getByTestId('contact.name').fill('Eva');
  const dialogTypes: string[] = [];
  page.on('dialog', async (dialog) => {
    dialogTypes.push(dialog.type());
    await dialog.dismiss();
  });
  await page.evaluate(() => void setTimeout(() => location.reload()));
  await expect.poll(() => dialogTypes).toEqual(['beforeunload']);
  const other = await page.context().newPage();
  await other.goto(`${app.address}/widget`);
  await other.evaluate((key) => localStorage.setItem(key, `${localStorage.getItem(key)} `), accountKey);
  await page.waitForURL('**/main');
  expect(dialogTypes).toHaveLength(1);
});

const unsentChanges: [name: string, change: (page: Page) => Promise<void>][] = [
  [
    'a setting that still waits for an earlier one',
    async (page) => {
      app.cloud.account('ann@home.test', 'new')!.home.pace = 30_000;
      await page.goto(`${app.address}/object/641?tab=settings`);
      const limit = page.getByRole('slider').last();
      for (const key of ['ArrowLeft', 'ArrowRight']) await limit.press(key);
    },
  ],
  [
    'a comparison that is being saved',
    async (page) => {
      await page.goto(`${app.address}/graphs`);
      app.cloud.fail('PATCH users/settings', 'hang');
      await page.getByTestId('graphs.boards.add').click();
    },
  ],
];

test.each(unsentChanges)('the browser asks before a reload drops %s', async (_name, change) => {
  const page = await app.newPhone();
  await app.signIn(page);
  await change(page);
  const isAsked = () => page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })));
  // The warning begins a few seconds after the page.
  await expect.poll(isAsked).toBe(true);
});
