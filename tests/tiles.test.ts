import { afterAll, expect, test } from 'vitest';
import { openBench } from './bench/openBench';

const bench = await openBench();
afterAll(bench.close);

test('numbers are as large as they fit, though nothing is measured on the page', async () => {
  const page = await bench.show('tiles.Cases', { type: '0x100C001', phoneScale: 2 });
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
  const [usual, long] = ['22,4', '123456,8'].map((text) => readings.find((reading) => reading.text === text)!);
  expect([usual!.size, long!.size < 42]).toEqual([42, true]);
  expect(long!.free).toBeLessThan(1.5);
});

test('two taps beside the controls of a tile turn it, its button does not', async () => {
  const page = await bench.show('tiles.Board');
  const tile = page.getByRole('article', { name: 'Насос' });
  await tile.getByRole('button', { name: 'Выключить' }).click();
  await tile.getByText('Выключено').waitFor();
  expect(await page.getByTestId('tile.back').count()).toBe(0);
  const box = (await tile.boundingBox())!;
  await page.mouse.dblclick(box.x + 60, box.y + 90);
  await tile.getByText('Подключение').waitFor();
});
