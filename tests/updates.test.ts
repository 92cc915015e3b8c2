import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

test('a newer release is offered when a file of the old one is missing', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('tabs.more').click();
  await page.route(/changePassword-.*\.js/, (route) => route.fulfill({ status: 404 }));
  const server = `${app.address}/`;
  const change = page.getByTestId('settings.change-password');
  const offer = page.getByText('There is a new version of the app');
  const [same] = await Promise.all([page.waitForResponse(server), change.click()]);
  await same.finished();
  expect(await offer.count()).toBe(0);

  await page.route(server, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replace('/assets/index-', '$&newer-') });
  });
  await change.click();
  await offer.waitFor();
  await page.unrouteAll();
  // A notice ignores taps right after it appears: one may be the second of a double tap.
  await page.waitForTimeout(600);
  await Promise.all([page.waitForEvent('load'), offer.click()]);
  await change.click();
  await page.getByTestId('account.password.save').waitFor();
});

test('a newer version is offered once a day, and its closed banner returns after a restart', async () => {
  app.cloud.appVersion = '99.0.0';
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('app_update.sheet.later').click();
  await page.getByTestId('app_update.dismiss').click();
  await expect.poll(() => page.getByTestId('app_update.banner').count()).toBe(0);
  await page.getByTestId('tabs.more').click();
  const opened = page.context().waitForEvent('page');
  await page.getByTestId('app_update.version').click();
  expect((await opened).url()).toContain('/pages/store');

  await page.goto(`${app.address}/main`);
  await page.reload();
  await page.getByTestId('app_update.banner').waitFor();
  await page.waitForTimeout(1000);
  expect(await page.getByTestId('app_update.sheet').count()).toBe(0);
});
