import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { buildSettings } from '../../src/platform/buildSettings';
import { startApp } from '../startApp';

const app = await startApp();
afterAll(app.close);

async function typeCode(page: Page, code: string) {
  for (const digit of code) await page.getByTestId(`passcode.${digit}`).click();
}

async function logIn(page: Page, password = 'warm-house-1') {
  // Phone keyboards add a space after a suggestion.
  await page.getByTestId('login.email').fill('ann@home.test ');
  await page.getByTestId('login.password').fill(password);
  await page.getByTestId('login.submit').click();
}

const path = (page: Page) => new URL(page.url()).pathname;

test('a first sign-in sets the access code that guards the next start', async () => {
  const page = await app.newPhone();
  const scripts: string[] = [];
  page.on('request', (request) => request.resourceType() === 'script' && scripts.push(request.url()));
  await page.reload();
  await logIn(page, 'warm-house-9');
  await page.getByText('Wrong login or password').waitFor();
  expect(scripts.filter((name) => /Home|Devices|Dashboard|Chart|shapes/.test(name))).toEqual([]);

  await logIn(page);
  await page.getByTestId('passcode.cancel').click();
  expect(await page.getByTestId('login.email').inputValue()).toBe('ann@home.test');
  await page.reload();
  await logIn(page);

  await typeCode(page, '12341235');
  await page.getByText('Entered access codes are different').waitFor();
  await page.getByText('Set access code').waitFor();
  await typeCode(page, '12341234');
  await page.getByTestId('tabs').waitFor();
  expect(await page.evaluate(() => localStorage.getItem('qelvo_user_v1'))).not.toContain('token');

  await page.getByTestId('tabs.devices').click();
  await page.waitForURL('**/devices?*');
  await page.reload();
  await page.getByText('Enter access code').waitFor();
  expect(path(page)).toBe('/lock');
  await typeCode(page, '0000');
  await page.getByText('Wrong access code').waitFor();
  await page.getByText('Enter access code').waitFor();
  await typeCode(page, '1234');
  await page.getByTestId('tabs').waitFor();
  expect(path(page)).toBe('/main');
});

test('digits typed at once all count and redraw no key; the exit works without the cloud', async () => {
  const page = await app.newPhone();
  await logIn(page);
  await typeCode(page, '12341234');
  await page.getByTestId('tabs').waitFor();
  await page.reload();
  await page.getByTestId('passcode.1').click();
  await page.getByTestId('passcode.erase').waitFor();
  const redrawn = await page.evaluate(async () => {
    const key = (id: string) => document.querySelector<HTMLElement>(`[data-testid="passcode.${id}"]`)!;
    let count = 0;
    const watch = new MutationObserver((records) => (count += records.length));
    watch.observe(key('1').parentElement!, { subtree: true, childList: true, characterData: true });
    for (const id of ['1', '1', '1']) key(id).click();
    await new Promise((resolve) => setTimeout(resolve, 100));
    return count;
  });
  expect(redrawn).toBe(0);
  await page.getByText('Wrong access code').waitFor();

  await page.context().setOffline(true);
  await page.getByTestId('passcode.forgotten').click();
  await page.getByTestId('exit').click();
  await page.getByTestId('login.email').waitFor();
  await page.context().setOffline(false);
  await page.reload();
  await page.getByTestId('login.email').waitFor();
  expect(await page.evaluate(() => localStorage.getItem('qelvo_user_v1'))).toBeNull();
});

test('a link from an e-mail leads to a new password', async () => {
  const { cloud, address } = app;
  cloud.mails.push({ to: 'ann@home.test', about: 'password', code: 'T-100' });
  const page = await app.newPhone();
  await page.goto(`${address}/reset-password?reset_password=T-100`);
  const save = page.getByTestId('reset.submit');
  for (const [password, answer] of [
    ['seven-7', 'The password does not meet the requirements:'],
    ['eight-88', 'Password changed'],
  ] as const) {
    await page.getByTestId('reset.password').fill(password);
    await page.getByTestId('reset.password_again').fill(password);
    await save.dblclick();
    await page.getByText(answer).waitFor();
  }
  const changes = cloud.calls.filter(({ path, params }) => path.endsWith('auth/password') && params.password);
  expect(changes.length).toBe(1);
  expect(page.url()).not.toContain('T-100');
  cloud.account('ann@home.test', 'new')!.password = 'warm-house-1';
});

test('an account that has moved is signed in there without typing the password again', async () => {
  const { cloud } = app;
  const port = new URL(app.address).port;
  const develop = buildSettings.newCabinet.develop.replace(/\d+$/, port);
  cloud.account('ann@home.test', 'old')!.movedTo = develop;
  cloud.fail('auth/login/email', { error: 3004 });
  const page = await app.newPhone();
  await logIn(page);
  const button = page.getByTestId('server_message.button');
  await button.waitFor();
  expect(await page.getByTestId('server_message.close').count()).toBe(0);
  await page.keyboard.press('Escape');
  await button.click();
  const callsBefore = cloud.calls.length;
  await page.getByTestId('passcode.setup_later').click();
  await page.getByTestId('tabs').waitFor();
  const sessions = () => cloud.calls.slice(callsBefore).filter((call) => call.path.endsWith('sse/session'));
  await expect.poll(() => sessions().length).toBe(1);
  const settings = await page.evaluate(() => localStorage.getItem('qelvo_setup_v1'));
  expect(JSON.parse(settings!)).toMatchObject({ app_version: 2, serverUrl: develop });
});

test('a sign-in in one window of the browser opens the home in the others', async () => {
  const page = await app.newPhone();
  const other = await page.context().newPage();
  await other.goto(app.address);
  await other.getByTestId('login.email').waitFor();
  await app.signIn(page);
  await other.getByTestId('tabs').waitFor();
  expect(path(other)).toBe('/main');
});
