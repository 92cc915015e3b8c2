import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { readJsonPath } from '../src/core/json/read';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

const radiators = 652;
const floor = 641;

async function open(path: string): Promise<Page> {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}${path}`);
  return page;
}
const mode = (page: Page, number: number) => page.getByTestId(`control.working-mode.${number}`);
const isOn = (page: Page, number: number) => mode(page, number).getAttribute('aria-checked');
const target = (page: Page) => page.getByRole('textbox', { name: 'Target temperature' });

test('a change in one window shows on the tile and the page of another', async () => {
  const [here, there] = await Promise.all([open(`/object/${radiators}`), open('/main')]);
  const state = there
    .locator(`[data-testid^="dashboard.tile."][data-testid*=".${radiators}."]`)
    .getByTestId('tile.status');
  await state.getByText('Standard').waitFor();
  await here.getByTestId('object.tab.modes').click();
  await mode(here, 3).click();
  await state.getByText('Comfort').waitFor();

  await there.getByRole('button', { name: 'Radiators' }).click();
  await there.getByTestId('object.tab.modes').click();
  await expect.poll(() => isOn(there, 3)).toBe('true');
  // A pending step is sent when the page is left.
  await here.getByTestId('control.setpoint.increase').click();
  await here.getByTestId('nav.back').click();
  await expect.poll(() => target(there).inputValue()).toBe('23.5');
  expect(app.cloud.missed).toEqual([]);
});

test('an old link to a section opens it, and leads back to the object, which can be renamed', async () => {
  const page = await open('/object/412/section/portsD1D5');
  await page.getByRole('heading', { name: 'Inputs Д1–Д5' }).waitFor();
  await page.getByRole('button', { name: 'Input Д1' }).waitFor();
  await page.getByTestId('nav.back').click();
  await page.getByRole('heading', { name: 'House' }).waitFor();

  await page.getByTestId('object.rename').click();
  await page.getByTestId('object.rename.name').fill('Cottage');
  await page.getByTestId('editor.save').click();
  await page.getByRole('heading', { name: 'Cottage' }).waitFor();
  const command = app.cloud.calls.findLast(({ path }) => path.endsWith('412/command'));
  expect(command?.params).toMatchObject({ payload: { name: 'Cottage' } });
});

test('the bar names the object either wholly or not at all, wherever its page comes to rest', async () => {
  const page = await open(`/object/${radiators}`);
  const name = page.getByRole('heading', { name: 'Radiators' });
  const opacity = () => name.evaluate((title) => getComputedStyle(title).opacity);
  await mode(page, 2).hover();
  await page.mouse.wheel(0, 60);
  await expect.poll(opacity).toBe('1');
  await page.mouse.wheel(0, -45);
  await expect.poll(opacity).toBe('0');
});

test('tabs low on the screen move to its top once one is chosen, even if its content is short', async () => {
  const page = await open(`/object/${radiators}`);
  const tab = page.getByTestId('object.tab.access');
  const top = async () => (await tab.boundingBox())!.y;
  await tab.scrollIntoViewIfNeeded();
  expect(await top()).toBeGreaterThan(560);
  await tab.click();
  await expect.poll(top).toBeLessThan(100);
});

test('objects of a type open on the tab that the user has chosen', async () => {
  const [page, other] = await Promise.all([open(`/object/${floor}`), open(`/object/${floor}`)]);
  await other.getByTestId('object.tab.graph').waitFor();
  const stored = () => {
    const changes = app.cloud.calls.filter(({ method, path }) => method === 'PATCH' && path.endsWith('users/settings'));
    return readJsonPath(['appearance', 'frontend', 'pages', 'firstTabs'], changes.at(-1)?.params, 'map');
  };
  const choose = async (tab: string) => {
    await page.getByTestId('object.firstTab.menu').click();
    await page.getByTestId(`object.firstTab.${tab}`).click();
  };
  const shown = (tab: string, on = page) => on.getByTestId(`object.tab.${tab}`).getAttribute('aria-pressed');

  await choose('settings');
  await expect.poll(stored).toEqual({ '0x02009001': 'settings' });
  expect(await shown('graph')).toBe('true');
  // Another open page gets the change, and keeps its open tab.
  await other.getByTestId('object.firstTab.menu').click();
  await expect.poll(() => other.getByTestId('object.firstTab.settings').getAttribute('aria-checked')).toBe('true');
  expect(await shown('graph', other)).toBe('true');
  // A reload keeps the tab that is open.
  await page.reload();
  await expect.poll(() => shown('graph')).toBe('true');
  await page.goto(`${app.address}/object/${floor}`);
  await expect.poll(() => shown('settings')).toBe('true');

  await choose('graph');
  await expect.poll(stored).toEqual({});
});

test('every measurement stands on one line with its name, also in Russian', async () => {
  const page = await app.newPhone('/', { locale: 'ru-RU' });
  await app.signIn(page);
  await page.goto(`${app.address}/object/${floor}?tab=telemetry`);
  const names = page.getByTestId('telemetry.list').getByRole('listitem');
  await names.filter({ hasText: 'Заданная температура' }).first().waitFor();
  const lineCounts = await names.evaluateAll((items) =>
    items.map(
      (item) => new Set([...item.querySelectorAll('span, b')].map((part) => part.getBoundingClientRect().top)).size,
    ),
  );
  expect(new Set(lineCounts)).toEqual(new Set([1]));
});
