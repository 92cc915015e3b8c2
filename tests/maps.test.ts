import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp(undefined, ['controllers']);
afterAll(app.close);

const house = 412;

test('a tap on the map puts a controller there, with both coordinates in one command', async () => {
  const page = await app.newPhone();
  const styles: string[] = [];
  page.on('request', (request) => {
    const [, style] = /styles\/(\w+)\.json/.exec(request.url()) ?? [];
    if (style) styles.push(style);
  });
  await app.signIn(page);
  await page.goto(`${app.address}/object/${house}`);
  await page.getByTestId('place.pick').tap();
  const map = page.getByTestId('map');
  await map.locator('[data-mark]').waitFor({ state: 'attached' });
  const field = page.getByTestId('place.coordinates');
  const before = await field.inputValue();
  await map.tap({ position: { x: 60, y: 80 } });
  await expect.poll(() => field.inputValue()).not.toBe(before);
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect.poll(() => styles).toEqual(['liberty', 'fiord']);

  const [latitude, longitude] = (await field.inputValue()).split(', ').map(Number);
  app.cloud.calls.length = 0;
  await page.getByTestId('place.choose').tap();
  const commands = () => app.cloud.calls.filter(({ path }) => path.endsWith('/command')).map(({ params }) => params);
  await expect.poll(commands).toHaveLength(1);
  expect(commands()[0]).toMatchObject({ payload: { settings: { location: { latitude, longitude } } } });
});

test('with view-only access, the map only shows the controller’s place', async () => {
  app.cloud.account('ann@home.test', 'new')!.home.set(house, 'access', { permission: 1 });
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}/object/${house}`);
  await page.getByTestId('place.pick').tap();
  await page.getByTestId('map').locator('[data-mark]').waitFor({ state: 'attached' });
  expect(await page.getByTestId('place.choose').count()).toBe(0);
  expect(await page.getByRole('alert').count()).toBe(0);
});
