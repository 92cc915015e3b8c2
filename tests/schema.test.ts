import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { schemasOf } from '../cloud/areas/schema';
import { startApp } from './startApp';

const app = await startApp('schema');
afterAll(app.close);

const row = (page: Page, id: string) => page.getByTestId(id);

test('a newer build waits for the restart', async () => {
  const page = await app.newPhone();
  schemasOf(app.cloud).publish('stable', (document) => Object.assign(document.revision!, { ref: 'next' }));
  await row(page, 'schema.update').click();
  await page.getByText('Schema applies after app restart').waitFor();
  expect(await row(page, 'schema.active').innerText()).not.toContain('next');
  await page.reload();
  await expect.poll(() => row(page, 'schema.active').innerText()).toContain('/next@');
  expect(await row(page, 'schema.pending').count()).toBe(0);
});

test('a document with a wrong checksum is refused', async () => {
  const page = await app.newPhone();
  schemasOf(app.cloud).publish('stable', undefined, { sha256: '00' });
  await row(page, 'schema.update').click();
  await page.getByText(/Catalog sha256 [0-9a-f]{64}, pointer says 00/).waitFor();
  await page.reload();
  await row(page, 'schema.choose').click();
  await page.getByText('Download and select').first().waitFor();
  expect(await page.getByLabel('Delete downloaded schema').count()).toBe(0);
});

test('the address determines which controls the gallery shows, and how', async () => {
  const page = await app.newPhone('/?control=Swings&state=busy&width=2000');
  const rows = page.getByTestId(/^control\./);
  await rows.locator('[data-outline=busy]').nth(2).waitFor();
  expect((await rows.first().boundingBox())!.width).toBe(800);
});

test('every control is drawn, also without its value or its related object', async () => {
  const page = await app.newPhone('/?control=Select');
  const failures: unknown[] = [];
  page.on('pageerror', (error) => failures.push(error));
  await page.getByTestId('gallery.state.ready').waitFor();
  const undrawn = await page.evaluate(async () => {
    const idsOf = (start: string) =>
      [...document.querySelectorAll<HTMLElement>(`[data-testid^="${start}"]`)].map(({ dataset }) => dataset.testid!);
    const press = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)!.click();
    const missing: string[] = [];
    // Painting everything would take most of the time.
    document.body.hidden = true;
    for (const state of ['ready', 'empty', 'unresolved']) {
      press(`gallery.state.${state}`);
      for (const control of idsOf('gallery.control.')) {
        press(control);
        await new Promise((resolve) => setTimeout(resolve));
        if (idsOf('control.').length + idsOf('service.').length < 3) missing.push(`${control} ${state}`);
      }
    }
    return missing;
  });
  expect([undrawn, failures]).toEqual([[], []]);
});

test('tiles can show any case, and the viewer answers their commands', async () => {
  const page = await app.newPhone('/?tiles=classic');
  const relay = 0x1014001;
  const tile = page.getByTestId(`gallery.preset.${relay}.1`);
  const shows = (text: string) => tile.getByTestId('tile.status').getByText(text, { exact: true }).waitFor();
  const answer = (name: string) => page.getByTestId(`gallery.command.${name}.${relay}`);
  // Waits until all tiles are drawn.
  await tile.waitFor();
  await page.getByTestId('gallery.controls').click();
  await tile.scrollIntoViewIfNeeded();
  await page.getByTestId(`dashboard.command.${relay}.1.toggle`).click();
  await answer('post').click();
  await answer('refuse').click();
  await shows('On');
  await page.getByTestId(`dashboard.command.${relay}.1.toggle`).click();
  for (const step of ['post', 'data', 'success']) await answer(step).click();
  await shows('Off');
  await page.getByTestId(`gallery.scenario.status-4.0x${relay.toString(16)}`).click();
  await shows('Malfunction');
  expect(await answer('post').count()).toBe(0);
});
