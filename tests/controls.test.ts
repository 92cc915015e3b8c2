import type { Locator, Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { openShowcase } from './showcase/openShowcase';

const showcase = await openShowcase();
afterAll(showcase.close);

async function openSettings(type: string, look: Record<string, string | number> = {}): Promise<Page> {
  const page = await showcase.show('controls.Leaving', { type, ...look });
  await page.getByTestId('open').click();
  return page;
}

const leave = (page: Page) => page.getByTestId('nav.back').last().click();

/** The commands that the controller has received, with their data. */
const sentCommands = async (page: Page) =>
  (await page.getByTestId('sent').allTextContents()).map((text): unknown => JSON.parse(text));

test('a text that is still being typed survives updates, and is sent once when its page is left', async () => {
  const page = await openSettings('0x100F001');
  const unit = page.getByTestId('unit');
  await unit.fill('куб. м');
  await page.getByRole('button', { name: 'Новости' }).dispatchEvent('click');
  expect(await unit.inputValue()).toBe('куб. м');
  await leave(page);
  await expect.poll(() => sentCommands(page)).toEqual([[0, { customization: { unit: 'куб. м' } }]]);
});

test('of two modes tapped within a second only the last is sent; one tapped before leaving is sent at once', async () => {
  const page = await openSettings('0x200A001', { section: 'none', modes: 1 });
  const mode = (value: number) => page.getByTestId(`control.working-mode.${value}`);
  await mode(1).click();
  await mode(3).click();
  await page.locator('[data-outline=busy]').waitFor();
  await page.locator('[data-outline=busy]').waitFor({ state: 'detached' });
  await mode(0).click();
  await leave(page);
  await expect
    .poll(() => sentCommands(page))
    .toEqual([
      [34, { mode: 3 }],
      [34, { mode: 0 }],
    ]);
});

test('a limit outside the range is clamped, and an empty one is reported', async () => {
  const page = await openSettings('0x100D001');
  const high = page.getByRole('textbox', { name: 'Верхняя граница' });
  await high.fill('150');
  await high.blur();
  expect(await high.inputValue()).toBe('100');
  await high.fill('');
  await high.blur();
  await page.getByText('Введите число').waitFor();
  await leave(page);
  await expect.poll(() => sentCommands(page)).toEqual([[0, { settings: { notifications: { max: 100 } } }]]);
});

test('a mouse paints a rectangle of the week, and a click one cell', async () => {
  const page = await openSettings('0x2009001', { section: 'operatingModes' });
  await page.getByRole('button', { name: 'Расписание' }).click();
  // "Off" isn't preselected: a careless tap would switch the heating off.
  expect(await page.getByTestId('schedule.brush.0').getAttribute('aria-pressed')).toBe('false');
  await page.getByTestId('schedule.brush.3').click();
  const place = async (cell: number) => (await page.getByTestId(`schedule.cell.${cell}`).boundingBox())!;
  const [from, to] = [await place(2), await place(48 + 4)];
  await page.mouse.move(from.x + 5, from.y + 5);
  await page.mouse.down();
  await page.mouse.move(to.x + 5, to.y + 5, { steps: 5 });
  await page.mouse.up();
  await page.getByTestId('schedule.cell.100').click();
  // A quick stroke leaves the week before it has reached a second cell.
  const early = await place(146);
  await page.mouse.move(early.x + 5, early.y + 5);
  await page.mouse.down();
  await page.mouse.move(early.x + 5, early.y - 150);
  await page.mouse.up();
  await leave(page);
  await leave(page);
  const stroke = [2, 3, 4, 50, 51, 52];
  await expect.poll(() => paintedBy3(page)).toEqual([...stroke, 100, 144, 145, 146]);
  expect(await paintedBy3(page, 0)).toEqual(stroke);
});

/** The cells with brush 3 in a week that was sent, by default the last; evenings had it from the beginning. */
const paintedBy3 = async (page: Page, place = -1) => {
  const [, week] = ((await sentCommands(page)).at(place) ?? []) as [number?, { settings: { schedule: number[] } }?];
  return week?.settings.schedule.flatMap((value, cell) => (value === 3 && cell % 48 < 36 ? cell : []));
};

test.each([
  [360, 640],
  [390, 844],
  [740, 360],
])('a phone of %i × %i pixels shows all brushes of a week', async (width, height) => {
  const page = await openSettings('0x2009001', { section: 'operatingModes' });
  await page.setViewportSize({ width, height });
  await page.getByRole('button', { name: 'Расписание' }).click();
  const brushes = page.getByTestId('schedule.brush.0').locator('..');
  await expect.poll(() => brushes.evaluate((strip) => strip.scrollWidth - strip.clientWidth)).toBe(0);
});

test('a finger paints the week across its days, or once it has rested, and scrolls it by its hours', async () => {
  const page = await openSettings('0x2009001', { section: 'operatingModes' });
  await page.setViewportSize({ width: 390, height: 500 });
  await page.getByRole('button', { name: 'Расписание' }).click();
  await page.getByTestId('schedule.brush.3').click();
  const middleOf = async (cell: number) => {
    const { x, y, width, height } = (await page.getByTestId(`schedule.cell.${cell}`).boundingBox())!;
    return { x: x + width / 2, y: y + height / 2 };
  };
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints });
  const drag = async (from: { x: number; y: number }, to: { x: number; y: number }, rest = 0) => {
    await touch('touchStart', from);
    await page.waitForTimeout(rest);
    for (const part of [0.1, 0.3, 0.5, 0.8, 1])
      await touch('touchMove', { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
    await touch('touchEnd');
  };

  const [from, to] = [await middleOf(3), await middleOf(48 + 6)];
  await drag(from, to, 1000);
  await drag(await middleOf(8), await middleOf(4 * 48 + 8));
  // A quick stroke leaves the week before it has reached its edge, and may end beside another day.
  const early = await middleOf(5 * 48 + 2);
  await drag(early, { x: early.x + 40, y: early.y - 300 }, 1000);
  expect(await middleOf(3)).toEqual(from);
  await drag(to, { x: to.x + 100, y: to.y - 150 });
  await expect.poll(async () => (await middleOf(3)).y).toBeLessThan(from.y - 100);
  // In landscape it is painted up and down, and scrolls sideways.
  await page.setViewportSize({ width: 844, height: 390 });
  await drag(await middleOf(14), await middleOf(2 * 48 + 14));
  const first = await middleOf(6 * 48 + 2);
  await drag(first, { x: first.x - 400, y: first.y }, 1000);
  const morning = await middleOf(20);
  await drag(morning, { x: morning.x - 150, y: morning.y + 100 });
  await expect.poll(async () => (await middleOf(20)).x).toBeLessThan(morning.x - 100);
  await leave(page);
  await leave(page);
  const rested = [3, 4, 5, 6, 51, 52, 53, 54];
  const sideways = [8, 56, 104, 152, 200];
  const lying = [14, 62, 110];
  const upToTheEdge = [240, 241, 242, 288, 289, 290];
  const painted = [...rested, ...sideways, ...lying, ...upToTheEdge].toSorted((one, other) => one - other);
  await expect.poll(() => paintedBy3(page)).toEqual(painted);
});

test('the Tab key stops once in the week, and Shift with the arrows paints', async () => {
  const page = await openSettings('0x2009001', { section: 'operatingModes' });
  await page.getByRole('button', { name: 'Расписание' }).click();
  await page.getByTestId('schedule.brush.3').click();
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  await press('Tab', 'Tab', 'ArrowRight', 'ArrowDown', 'ArrowDown', 'Shift+ArrowDown', 'Shift+ArrowDown', 'Tab');
  expect(await page.locator('[data-cell]:focus').count()).toBe(0);
  await press('Shift+Tab');
  expect(await page.locator(':focus').getAttribute('data-cell')).toBe('52');
  await leave(page);
  await leave(page);
  await expect.poll(() => paintedBy3(page)).toEqual([50, 51, 52]);
});

test('the name of the chosen own curve and the labels of the scales stay within the chart', async () => {
  const page = await openSettings('0x2009001', { section: 'curve' });
  await page.setViewportSize({ width: 360, height: 640 });
  await page.getByTestId('control.curve').getByRole('button').first().click();
  await page.getByTestId('pza.curve.17').click();
  const chart = page.getByTestId('pza.selection');
  const sideOf = (place: Locator, side: 'left' | 'right') =>
    place.evaluate((element, name) => element.getBoundingClientRect()[name], side);
  expect(await sideOf(chart.getByText('Своя кривая'), 'right')).toBeLessThan(await sideOf(chart, 'right'));
  await chart.evaluate((element) => element.style.setProperty('--text-scale', '2'));
  expect(await sideOf(chart.getByText('100°'), 'left')).toBeGreaterThan(await sideOf(chart, 'left'));
});

test('a point’s field can be seen above the keyboard of a phone in landscape', async () => {
  const page = await openSettings('0x2009001', { section: 'curve' });
  await page.getByTestId('control.curve').getByRole('button').last().click();
  await page.setViewportSize({ width: 740, height: 170 });
  const field = page.getByRole('textbox').first();
  await field.evaluate((input) => input.scrollIntoView());
  const { y, height } = (await field.boundingBox())!;
  expect(y + height).toBeLessThan(170);
});

test('a dragged point of the own curve is saved with the curve', async () => {
  const page = await openSettings('0x2009001', { section: 'curve' });
  await page.getByTestId('control.curve').getByRole('button').last().click();
  // Waits until the page has slid in.
  await page.getByTestId('pza.editor').hover();
  const chart = (await page.getByTestId('pza.editor').locator('svg').boundingBox())!;
  const at = (outside: number, setpoint: number) =>
    [chart.x + ((20 - outside) / 65) * chart.width, chart.y + ((100 - setpoint) / 80) * chart.height] as const;
  await page.mouse.move(...at(0, 45));
  await page.mouse.down();
  await page.mouse.move(...at(-10, 60), { steps: 4 });
  await page.getByTestId('pza.loupe').waitFor();
  await page.mouse.up();
  await page.getByTestId('editor.save').click();
  await leave(page);
  await expect.poll(async () => (await sentCommands(page)).length).toBe(1);
  const [[, { otc }]] = (await sentCommands(page)) as [
    [number, { otc: { points: { outside: number; setpoint: number }[] } }],
  ];
  expect(otc.points[1]!.outside).toBeCloseTo(-10, 0);
  expect(otc.points[1]!.setpoint).toBeCloseTo(60, 0);
  expect(otc.points).toHaveLength(3);
});
