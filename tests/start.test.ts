import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

test('an announcement precedes the sign-in until there was time to read it, and is gone once it is over', async () => {
  const headers = { 'cache-control': 'max-age=600' };
  app.cloud.announcement = () => Response.json({ header: 'Works', message: 'Until noon' }, { headers });
  const page = await app.newPhone();
  await page.getByRole('heading', { name: 'Works' }).waitFor();
  const close = page.getByTestId('maintenance.close');
  expect(await close.isDisabled()).toBe(true);
  await close.click();
  await page.getByTestId('login.email').waitFor();
  app.cloud.announcement = undefined;
  await page.reload();
  await page.getByTestId('login.email').waitFor();
});

test('each refusal of a form can be seen on a phone in landscape', async () => {
  const page = await app.newPhone('/', { viewport: { width: 740, height: 300 } });
  await page.getByTestId('login.to_registration').click();
  const top = () => page.getByTestId('login.error').evaluate((card) => card.getBoundingClientRect().top);
  for (const email of ['', 'new@home.test']) {
    await page.getByTestId('registration.email').fill(email);
    await page.getByTestId('registration.submit').click();
    await expect.poll(top).toBeGreaterThan(0);
  }
});

test('a failed start shows the reason, and logs one error', async () => {
  const page = await app.newPhone();
  await page.getByTestId('login.email').waitFor();
  await page.route(/en-US.*\.json/, (route) => route.fulfill({ status: 404 }));
  await page.reload();
  await page.getByText(/^Не удалось запустить приложение\.\s+Error: No file at/).waitFor();
  const records = () =>
    page.evaluate(async () => {
      const folder = await navigator.storage.getDirectory();
      const file = await (await folder.getFileHandle('errors.txt')).getFile();
      return (await file.text()).split('\r\n\r\n').length - 1;
    });
  await expect.poll(records).toBe(1);
});

test('a phone whose browser is too old is told to update', async () => {
  const page = await app.newPhone('/widget', { locale: 'ru-RU' });
  await page.route(/index-.*\.js/, (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'const a = /(?<!/;' }),
  );
  const advice = () => page.locator('#splash').textContent();
  await page.goto(app.address);
  await expect.poll(advice).toContain('обновите систему телефона или браузер');

  // Older iPhones report it like a file that failed to load.
  await page.addInitScript(() => Reflect.deleteProperty(Document.prototype, 'adoptedStyleSheets'));
  await page.route(/index-.*\.js/, (route) => route.abort());
  await page.reload();
  await expect.poll(advice).toContain('обновите систему телефона или браузер');
});

test('a start with missing files offers a retry', async () => {
  const page = await app.newPhone('/widget');
  await page.route(/libraries-.*\.js/, (route) => route.abort());
  await page.goto(app.address);
  const retry = page.getByRole('button', { name: 'Retry' });
  await retry.waitFor();
  await page.unrouteAll();
  await retry.click();
  await expect.poll(() => page.getByTestId('login.email').count()).toBe(1);
});

test('the app includes the licence notices of its libraries, fonts and plug-ins', async () => {
  const notices = await (await fetch(`${app.address}/licenses.txt`)).text();
  expect(notices).toMatch(/^## react-dom - .*\s+MIT License\s+Copyright/m);
  expect(notices).toMatch(/^## @fontsource\/golos-text - .*\s+Copyright .* Golos/m);
  expect(notices).toMatch(/^## @capacitor\/network - .*\s+Copyright/m);
});

test('a script that gets into the page does not run', async () => {
  const page = await app.newPhone();
  await page.getByTestId('login.email').waitFor();
  const refused = await page.evaluate(
    async (foreign) => {
      const violations: string[] = [];
      document.addEventListener('securitypolicyviolation', ({ effectiveDirective }) =>
        violations.push(effectiveDirective),
      );
      const add = (more: Partial<HTMLScriptElement>) =>
        document.body.append(Object.assign(document.createElement('script'), more));
      add({ textContent: 'document.title = "Taken"' });
      add({ src: foreign });
      document.body.insertAdjacentHTML('beforeend', '<img src="data:," onerror="document.title = `Taken`">');
      await new Promise((resolve) => setTimeout(resolve, 200));
      return [...violations.toSorted(), document.title];
    },
    app.address.replace('localhost', 'files.home.localhost'),
  );
  expect(refused).toEqual(['script-src-attr', 'script-src-elem', 'script-src-elem', 'QelvoControl']);
});

test('the next start shows the board with names at once, and readings once the cloud has sent them', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  const tiles = page.locator('[data-testid^="dashboard.tile."]:has(article)');
  const tile = page.getByRole('article', { name: 'Living room' });
  await tile.getByText('°C').waitFor();
  const tileBoxes = async () => Promise.all((await tiles.all()).map((one) => one.boundingBox()));
  const before = await tileBoxes();
  const stored = () => page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('last_board')));
  await expect.poll(stored).toHaveLength(1);

  let openGate = () => {};
  const gate = new Promise<void>((resolve) => (openGate = resolve));
  await page.route('**/api/v4/**', (route) => gate.then(() => route.continue()));
  await page.reload();
  await tile.waitFor();
  expect([await tileBoxes(), await tile.textContent()]).toEqual([before, 'Living roomHouse']);
  expect(await page.getByTestId('dashboard.actions').isDisabled()).toBe(true);
  openGate();
  await tile.getByText('°C').waitFor();
  expect([await tileBoxes(), await page.getByTestId('dashboard.actions').isDisabled()]).toEqual([before, false]);
  expect(app.cloud.missed).toEqual([]);
});

test('if the cloud refuses the board, the home says why, and offers a retry if it has no tiles', async () => {
  const page = await app.newPhone();
  const living = page.getByRole('article', { name: 'Living room' });
  app.cloud.fail('GET widgets', { error: 5022 });
  await app.signIn(page);
  await page.getByText('The system is offline').waitFor();
  await page.getByRole('button', { name: 'Retry' }).click();
  await living.getByText('°C').waitFor();

  const stored = () => page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('last_board')));
  await expect.poll(stored).toHaveLength(1);
  app.cloud.fail('GET widgets', { error: 5022 });
  await page.reload();
  await page.getByText('The workspaces could not be loaded: The system is offline').waitFor();
  expect(await living.textContent()).toBe('Living roomHouse');
});

test('the home reports no failure of the cloud while the app repeats the request by itself', async () => {
  const page = await app.newPhone();
  app.cloud.fail('GET widgets', { status: 502 });
  await app.signIn(page);
  const message = page.getByText('The workspaces could not be loaded');
  await message.or(page.getByText('Garden lights')).first().waitFor();
  expect(await message.count()).toBe(0);
});

test('files that the home needs are requested once, while the app’s code is still loading', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByText('°C').first().waitFor();
  const requestedFiles: string[] = [];
  page.on('request', (request) => {
    const [name] = /(catalog-|en-US|ru-RU|home-.*(css|js)$)/.exec(request.url()) ?? [];
    if (name) requestedFiles.push(name.replace(/-[\w-]{8}\./, '.'));
  });
  let deliverCode = () => {};
  const code = new Promise<void>((resolve) => (deliverCode = resolve));
  await page.route(/\/start-.*\.js$/, (route) => code.then(() => route.continue()));
  await page.reload({ waitUntil: 'commit' });
  const earlyFiles = ['catalog-', 'en-US', 'home.css', 'home.js'];
  await expect.poll(() => requestedFiles.toSorted()).toEqual(earlyFiles);
  deliverCode();
  await page.getByText('°C').first().waitFor();
  expect(requestedFiles.toSorted()).toEqual(earlyFiles);
});

test('the code of the next pages is preloaded, so that a first tap needs no request', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  // The code of an object's page comes last.
  await page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => /\/ObjectPage-.*\.js/.test(name)),
  );
  const lateScripts: string[] = [];
  // On a slow machine, an entry in the error log loads a worker.
  const isCode = (url: string) => !url.includes('/filesWorker-');
  page.on('request', (request) => {
    if (request.resourceType() === 'script' && isCode(request.url())) lateScripts.push(request.url());
  });
  await page.getByTestId('tabs.devices').click();
  await page.getByTestId('lists.search.field').waitFor();
  expect(lateScripts).toEqual([]);
});
