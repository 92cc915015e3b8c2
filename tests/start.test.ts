import { afterAll, expect, test } from 'vitest';
import { openRoad } from './road';

const road = await openRoad();
afterAll(road.close);

test('an announcement stands before the sign-in until it has had time to be read', async () => {
  road.cloud.announcement = () => Response.json({ header: 'Works', message: 'Until noon' });
  const page = await road.newPhone();
  await page.getByRole('heading', { name: 'Works' }).waitFor();
  const close = page.getByTestId('maintenance.close');
  expect(await close.isDisabled()).toBe(true);
  await close.click();
  await page.getByTestId('login.email').waitFor();
  road.cloud.announcement = undefined;
});

test('a start that fails says why, and leaves one record', async () => {
  const page = await road.newPhone();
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

test('the next start shows the board by name at once, and its readings once the cloud has told them', async () => {
  const page = await road.newPhone();
  await road.signIn(page);
  const tiles = page.locator('[data-testid^="dashboard.tile."]:has(article)');
  const tile = page.getByRole('article', { name: 'Living room' });
  await tile.getByText('°C').waitFor();
  const places = async () => Promise.all((await tiles.all()).map((one) => one.boundingBox()));
  const before = await places();
  const stored = () => page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('last_board')));
  await expect.poll(stored).toHaveLength(1);

  let open = () => {};
  const gate = new Promise<void>((resolve) => (open = resolve));
  await page.route('**/api/v4/**', (route) => gate.then(() => route.continue()));
  await page.reload();
  await tile.waitFor();
  expect([await places(), await tile.textContent()]).toEqual([before, 'Living roomHouse']);
  expect(await page.getByTestId('dashboard.actions').isDisabled()).toBe(true);
  open();
  await tile.getByText('°C').waitFor();
  expect([await places(), await page.getByTestId('dashboard.actions').isDisabled()]).toEqual([before, false]);
  expect(road.cloud.missed).toEqual([]);
});
