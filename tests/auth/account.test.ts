import type { Page } from 'playwright-core';
import decodeQR from 'qr/decode.js';
import { afterAll, expect, test } from 'vitest';
import { approveSignIn } from '../../src/core/auth/qrSignIn';
import { httpOver } from '../../src/platform/http';
import { makeDevice } from '../device';
import { startApp } from '../startApp';

const app = await startApp();
afterAll(app.close);

/** The sign-in form of the new cabinet, in developer mode. */
async function newCabinetForm(): Promise<Page> {
  const page = await app.newPhone();
  await page.getByTestId('login.logo').click({ clickCount: 10 });
  await page.getByText('New LK').click();
  return page;
}

const storedAccount = (page: Page) => page.evaluate(() => localStorage.getItem('qelvo_user_v1'));

/** Reads the QR code as a camera would. */
async function scan(page: Page): Promise<string> {
  const { pixels, size } = await page.getByTestId('login.qr.code').evaluate(async (code) => {
    const size = 300;
    const context = Object.assign(document.createElement('canvas'), { width: size, height: size }).getContext('2d')!;
    const picture = new Image(size, size);
    picture.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(code))}`;
    await picture.decode();
    context.fillStyle = 'white';
    context.fillRect(0, 0, size, size);
    context.drawImage(picture, 0, 0, size, size);
    return { pixels: [...context.getImageData(0, 0, size, size).data], size };
  });
  return decodeQR({ width: size, height: size, data: Uint8Array.from(pixels) });
}

test('a device is signed in by another one that scans its code', async () => {
  const other = makeDevice({ http: httpOver(app.cloud.fetch) });
  const signedIn = await other.start();
  await other.signIn(signedIn);

  const page = await newCabinetForm();
  app.cloud.fail('sse/auth/login/qr', { error: 3007 });
  await page.getByTestId('login.qr').click();
  await page.getByText('QR code expired. Request a new code.').waitFor();
  await page.getByTestId('login.qr.refresh').click();
  await approveSignIn(signedIn.newCabinet, await scan(page));
  await page.getByText('Set access code').waitFor();
  await page.getByTestId('passcode.setup_later').click();
  await page.getByTestId('tabs').waitFor();
  expect(await storedAccount(page)).toContain('ann@home.test');
});

test("an administrator opens a user's account and comes back to the console", async () => {
  const { cloud } = app;
  const page = await newCabinetForm();
  await page.getByTestId('login.email').fill('ada@home.test');
  await page.getByTestId('login.password').fill('warm-house-3');
  await page.getByTestId('login.admin').click();

  const { id } = cloud.account('ann@home.test', 'new')!;
  const search = page.getByTestId('admin.search');
  await search.fill('ann@home');
  await search.press('Enter');
  await page.getByTestId(`admin.user.${id}`).click();
  await page.getByTestId(`admin.enter.${id}`).click();
  await page.waitForURL('**/main');
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('button', { name: /^House/ }).waitFor();

  // Seven tabs don't fit, so an arrow appears. The last tab stays visible when another one comes before it.
  await page.locator('[data-testid=tabs][data-after=true]').waitFor();
  await page.getByTestId('tabs.admin').click();
  await page.reload();
  await page.getByTestId('tabs.attention').waitFor();
  const { x, width } = (await page.getByTestId('tabs.admin').boundingBox())!;
  expect(x + width).toBeLessThanOrEqual(390);
  await page.getByText('ann@home.test').waitFor();
  await page.getByTestId('admin.return').click();
  await page.getByTestId('admin.shell').waitFor();
  expect(await storedAccount(page)).toBeNull();

  cloud.fail('users/list', { error: 3009 });
  await search.fill('ann');
  await search.press('Enter');
  await page.waitForURL('**/login');
});
