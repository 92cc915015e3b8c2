import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const boiler = 610;
const humidity = 301;

test('a touch shows the values of a chart, and a hidden line stays hidden', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}/object/${boiler}`);
  const field = page.getByTestId(`graph.field.${boiler}`).last();
  await expect.poll(() => field.getAttribute('data-state')).toBe('data');
  await page.getByTestId('periodChart.periodButton').click();
  await page.getByTestId('periodChart.period.1 day').click();
  const lastRequest = () =>
    app.cloud.calls.findLast(({ method, path }) => method === 'GET' && path.endsWith('/graphs'));
  await expect.poll(() => lastRequest()?.params.graphs).toContain(`"object_id":${boiler}`);
  expect(Number(lastRequest()!.params.end) - Number(lastRequest()!.params.raraz)).toBe(86_400);
  await expect.poll(() => field.getAttribute('data-state')).toBe('data');

  await field.scrollIntoViewIfNeeded();
  const { x, y, width } = (await field.boundingBox())!;
  await page.getByText('Latest values').waitFor();
  await page.touchscreen.tap(x + width / 2, y + 60);
  await page.getByText(/^\d\d\.\d\d\.\d{4}\s+\d\d:\d\d:\d\d$/).waitFor();

  const line = page.getByTestId('periodChart.legend.2').last();
  await line.click();
  await page.getByTestId('periodChart.fullscreen').click();
  await page.getByTestId('periodChart.exitFullscreen').waitFor();
  expect(await line.getAttribute('aria-pressed')).toBe('false');
  await page.reload();
  await expect.poll(() => line.getAttribute('aria-pressed')).toBe('false');
  expect(app.cloud.missed).toEqual([]);
});

test('a chart keeps its place and height while it loads, and can show the range of its values', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  let release = () => {};
  const isHeld = new Promise<void>((resolve) => (release = resolve));
  await page.route('**/graphs/**', (route) => isHeld.then(() => route.continue()));
  await page.goto(`${app.address}/object/${humidity}`);
  const field = page.getByTestId(`graph.field.${humidity}`).last();
  const boxOf = () => field.boundingBox();
  await page.getByText('Loading data').waitFor();
  const first = await boxOf();
  release();
  await expect.poll(() => field.getAttribute('data-state')).toBe('data');
  expect(await boxOf()).toEqual(first);

  await page.getByTestId('periodChart.periodButton').click();
  await page.getByTestId('periodChart.period.1 hour').click();
  await page.getByTestId('periodChart.options.trigger').click();
  await page.getByTestId('periodChart.options.band').click();
});

test('a message about a lane of states lies on the lane', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}/object/92`);
  const message = (await page.getByText('No data').locator('..').boundingBox())!;
  const lane = (await page.getByTestId('periodChart.statusLane.1').boundingBox())!;
  expect(message.y + message.height).toBeLessThanOrEqual(lane.y + lane.height);
});
