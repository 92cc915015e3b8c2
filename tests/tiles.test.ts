import type { Locator } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { openShowcase } from './showcase/openShowcase';

const showcase = await openShowcase();
afterAll(showcase.close);

test('numbers are as large as they fit, without measuring the page', async () => {
  const page = await showcase.show('tiles.Cases', { type: '0x100C001', phoneScale: 2 });
  await page.getByTestId('tile.sensor.reading').first().waitFor();
  await page.evaluate(() => document.fonts.ready);
  const readings = await page.getByTestId('tile.sensor.reading').evaluateAll((blocks) =>
    blocks.map((block) => {
      const [value, unit] = block.querySelectorAll('span > span > *');
      const line = value!.parentElement!;
      const isCut = value!.scrollWidth > value!.clientWidth;
      const free = line.parentElement!.getBoundingClientRect().right - (unit ?? value)!.getBoundingClientRect().right;
      return { text: value!.textContent, isCut, size: Number.parseFloat(getComputedStyle(line).fontSize), free };
    }),
  );
  expect(readings.filter(({ isCut }) => isCut)).toEqual([]);
  const [usual, long] = ['22,4', '123\u{a0}456,8'].map((text) => readings.find((reading) => reading.text === text)!);
  expect([usual!.size, long!.size < 42]).toEqual([42, true]);
  expect(long!.free).toBeLessThan(1.5);
});

test.each([1, 2])('at text size %d a small tile shows its state and both buttons whole', async (phoneScale) => {
  const page = await showcase.show('tiles.Presets', { type: '0x2004001', case: 'status-53', alarm: 1, phoneScale });
  const withStrip = page.getByRole('article').filter({ has: page.getByTestId('tile.preset-chart') });
  const endOf = async (part: Locator) => {
    const { x, width } = (await part.boundingBox())!;
    return x + width;
  };
  const [tile, reset] = [withStrip.first(), withStrip.first().getByRole('button', { name: 'Сбросить' })];
  expect((await endOf(tile)) - (await endOf(reset))).toBeGreaterThan(13);
  const isCut = (line: Element) => line.scrollWidth > line.clientWidth;
  expect(await tile.getByTestId('tile.status').evaluate(isCut)).toBe(false);
});

test('at text size 2 the tiles of a circuit show the mode, and the target as large as the temperatures', async () => {
  const page = await showcase.show('tiles.Presets', { type: '0x2009001', phoneScale: 2 });
  const mode = page.getByTestId('tile.status').first().locator('span');
  expect(await mode.evaluate((text) => text.scrollHeight - text.clientHeight)).toBeLessThan(3);
  const tiles = page.getByRole('article').filter({ has: page.getByTestId('tile.circuit.coolant') });
  const sizeOf = (value: Locator) => value.evaluate((text) => Number.parseFloat(getComputedStyle(text).fontSize));
  const [target, water] = [tiles.getByRole('textbox'), tiles.getByText('41,5', { exact: true })];
  expect((await sizeOf(target.first())) / (await sizeOf(water.first()))).toBeGreaterThan(0.8);
});

test('a double tap beside the controls of a tile turns it over, its button does not', async () => {
  const page = await showcase.show('tiles.Board');
  const tile = page.getByRole('article', { name: 'Насос' });
  await tile.getByRole('button', { name: 'Выключить' }).click();
  await tile.getByText('Выключено').waitFor();
  expect(await page.getByTestId('tile.back').count()).toBe(0);
  const box = (await tile.boundingBox())!;
  await page.mouse.dblclick(box.x + 60, box.y + 90);
  await tile.getByText('Подключение').waitFor();
});
