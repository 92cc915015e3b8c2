import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from '../startApp';

const app = await startApp(undefined, ['shared']);
afterAll(app.close);

async function signOut(page: Page) {
  await page.getByTestId('settings.exit-account').click();
  await page.getByTestId('exit').click();
  await page.getByTestId('login.email').waitFor();
}

const openCameras = async (page: Page) => {
  await page.goto(`${app.address}/cameras`);
  await page.getByTestId('cameras.add').waitFor();
  return page.getByTestId('camera.gate-1');
};

test('a sign-out leaves nothing to the next user, and the same user finds everything again', async () => {
  const { cloud, address } = app;
  const vera = cloud.account('vera@home.test', 'new')!;
  const page = await app.newPhone();
  await app.signIn(page, vera.email, vera.password);
  const camera = await openCameras(page);
  await page.getByTestId('cameras.add').click();
  await page.getByTestId('camera.uid').fill('gate-1');
  await page.getByTestId('camera.password').fill('p1');
  await page.getByTestId('camera.save').click();
  await camera.waitFor();
  const phone = () =>
    page.evaluate(() => Object.entries(sessionStorage).find(([key]) => key.endsWith('firebase'))?.[1]);
  await expect.poll(async () => cloud.pushes.isRegistered(String(await phone()), vera)).toBe(true);
  const id = String(await phone());
  await expect.poll(() => page.evaluate(() => localStorage.getItem('widget.refreshBegin'))).toBe('false');

  await page.goto(`${address}/more`);
  await signOut(page);
  await expect.poll(() => cloud.pushes.isRegistered(id, vera)).toBe(false);
  expect(await page.evaluate(() => localStorage.getItem('widget.names'))).toBe('');

  await app.signIn(page);
  await openCameras(page);
  expect(await camera.count()).toBe(0);
  await page.goto(`${address}/more`);
  await signOut(page);
  await app.signIn(page, vera.email, vera.password);
  await (await openCameras(page)).waitFor();
  expect(cloud.missed).toEqual([]);
});

test('the first sign-out works without a network', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('tabs.more').click();
  await page.getByTestId('settings.exit-account').waitFor();
  await page.context().setOffline(true);
  await signOut(page);
  expect(new URL(page.url()).pathname).toBe('/login');
});
