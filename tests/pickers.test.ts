import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { openShowcase } from './showcase/openShowcase';

const showcase = await openShowcase();
afterAll(showcase.close);

/** The text of a row, once no sheet covers it. */
async function rowText(page: Page, id: string): Promise<string> {
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  return page.getByTestId(id).locator('..').innerText();
}

const wheel = (page: Page, part: string) => page.getByTestId(`picker.${part}`);
const wheelText = (page: Page, part: string) => wheel(page, part).getAttribute('aria-valuetext');

test('an option is chosen by a tap, also the current one, and by the keyboard', async () => {
  const page = await showcase.show('choices.Options');
  await page.getByTestId('step').click();
  await page.getByRole('option', { name: '0,5 °C', selected: true }).click();
  expect(await rowText(page, 'step')).toContain('0,5 °C');

  await page.getByTestId('step').press('Enter');
  await page.getByRole('option', { name: '0,5 °C' }).press('ArrowUp');
  await page.keyboard.press('Enter');
  expect(await rowText(page, 'step')).toContain('0,1 °C');

  await page.getByTestId('step').click();
  await page.getByRole('option').first().waitFor();
  await page.keyboard.press('Escape');
  expect(await rowText(page, 'step')).toContain('0,1 °C');
  await page.getByText('Выбрано: 0.5 0.1', { exact: true }).waitFor();
});

test('two thousand options and cases draw as many rows as a hundred', async () => {
  const page = await showcase.show('choices.Long');
  const counts: number[] = [];
  for (const [id, chosen] of [
    ['few', 'Система 90'],
    ['many', 'Система 1500'],
  ] as const) {
    await page.getByTestId(id).click();
    const option = page.getByRole('option', { name: chosen, exact: true });
    await option.waitFor();
    await page.waitForTimeout(500);
    counts.push(await page.getByRole('option').count());
    await option.click();
    await rowText(page, id);
  }
  expect(counts[1]).toBe(counts[0]);
  expect(counts[0]).toBeLessThan(60);

  const filters = await showcase.show('choices.Filters');
  await filters.getByRole('button', { name: 'Системы' }).click();
  const systems = filters.getByRole('checkbox', { name: /^Система/ });
  await systems.first().waitFor();
  expect(await systems.count()).toBeLessThan(150);
  await filters.getByRole('searchbox').or(filters.getByRole('textbox')).fill('тема 1999');
  await expect.poll(() => systems.count()).toBe(1);
});

test('a menu can be used with the keyboard', async () => {
  const page = await showcase.show('choices.Popup');
  const button = page.getByRole('button', { name: 'Вид' });
  await button.press('Enter');
  await page.getByRole('menuitemradio', { name: 'Дом у озера', checked: true }).press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByRole('menu').waitFor({ state: 'detached' });
  await button.press('Enter');
  expect(await page.getByRole('menuitemradio', { checked: true }).innerText()).toBe('Мастерская');
  await page.keyboard.press('Escape');
  await page.getByRole('menu').waitFor({ state: 'detached' });
});

test('one hint is open at a time', async () => {
  const page = await showcase.show('choices.Hints');
  await page.getByRole('button', { name: 'Реле замыкает' }).click();
  await page.getByText('Реле замыкает').waitFor();
  await page.getByRole('button', { name: 'Не получилось' }).click();
  await page.getByText('Проверьте питание').waitFor();
  await expect.poll(() => page.getByRole('dialog').allInnerTexts()).toEqual([expect.stringContaining('Проверьте')]);
});

test('wheels are turned by keys, by typing, by scrolling and by a tap', async () => {
  const page = await showcase.show('dates.Times');
  expect(await rowText(page, 'clock')).toContain('31.03.2024  09:07');
  await page.getByTestId('moment').click();
  await wheel(page, 'month').press('ArrowDown');
  expect(await wheelText(page, 'day')).toBe('29');
  await wheel(page, 'minute').pressSequentially('58');

  // Waits until the sheet has stopped moving.
  await wheel(page, 'hour').hover();
  const hours = (await wheel(page, 'hour').boundingBox())!;
  await page.mouse.wheel(0, 2 * (hours.height / 5));
  await expect.poll(() => wheelText(page, 'hour')).toBe('11');
  await page.waitForTimeout(300);
  await page.mouse.click(hours.x + 20, hours.y + hours.height - 10);
  await expect.poll(() => wheelText(page, 'hour')).toBe('13');

  // Two wheels that still roll can reach a row in the same frame.
  await page.evaluate(() => {
    for (const name of ['hour', 'minute']) {
      const rolling = document.querySelector(`[data-testid="picker.${name}"]`)!;
      rolling.scrollTop -= rolling.clientHeight / 5;
    }
  });
  await expect.poll(() => wheelText(page, 'minute')).toBe('57');

  await page.mouse.click(200, 100);
  expect(await rowText(page, 'moment')).toContain('29.02.2024  12:57');

  await page.getByTestId('time').click();
  await wheel(page, 'hour').press('Home');
  await page.getByRole('button', { name: 'Отмена' }).click();
  expect(await rowText(page, 'time')).toContain('09:07');
});

test('a phone in landscape shows the rows on both sides of the chosen one', async () => {
  const page = await showcase.show('dates.Times');
  await page.setViewportSize({ width: 740, height: 360 });
  await page.getByTestId('clock').click();
  // Waits until the sheet has stopped moving.
  const save = page.getByTestId('picker.save');
  await save.hover();
  const { y, height } = (await wheel(page, 'hour').boundingBox())!;
  expect(y + height).toBeLessThanOrEqual((await save.boundingBox())!.y);
});

test('a day is also chosen from the month', async () => {
  const page = await showcase.show('dates.Times', { english: '' });
  await page.getByTestId('clock').click();
  await page.getByRole('button', { name: 'Calendar' }).click();
  await page
    .getByRole('button', { name: /5 March 2024/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Save' }).click();
  expect(await rowText(page, 'clock')).toContain('05.03.2024  09:07');
});

test('a duration out of range shows a warning and can’t be saved', async () => {
  const page = await showcase.show('dates.Delays');
  await page.getByTestId('delay').click();
  const warning = page.getByRole('alert');
  expect(await warning.innerText()).toMatch(/02 часа 46 минут 39 секунд$/);
  await page.getByRole('button', { name: 'Сохранить' }).click();
  await wheel(page, 's').press('ArrowDown');
  await warning.waitFor({ state: 'detached' });
  await page.mouse.click(200, 100);
  expect(await rowText(page, 'delay')).toContain('9999 с');
});

test('a colour is taken by a tap, or marked and saved', async () => {
  const page = await showcase.show('colours.Rows');
  await page.getByTestId('open').click();
  await page.getByRole('radio', { name: 'Янтарный' }).click();
  expect(await rowText(page, 'open')).not.toContain('по умолчанию');

  await page.getByTestId('closed').press('Enter');
  await page.getByRole('radio', { name: 'Синий', checked: true }).press('ArrowRight');
  await page.keyboard.press('Space');
  await page.getByRole('button', { name: 'Сохранить' }).click();
  await rowText(page, 'closed');
  await page.getByTestId('closed').click();
  await page.getByRole('radio', { name: 'Бирюзовый', checked: true }).waitFor();
});

test('rows are put in order and removed by finger and by keyboard', async () => {
  const page = await showcase.show('lists.Cascade');
  const order = () => page.locator('section > p').innerText();
  const grip = (id: number) => page.getByTestId(`grip.${id}`);
  const [first, third] = [(await grip(7).boundingBox())!, (await grip(9).boundingBox())!];
  await page.mouse.move(first.x + 20, first.y + 20);
  await page.mouse.down();
  await page.mouse.move(first.x + 10, third.y + 20, { steps: 8 });
  await page.mouse.up();
  expect(await order()).toBe('8 9 7 12');

  await grip(7).press('ArrowDown');
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('ArrowUp');
  expect(await order()).toBe('8 7 9 12');

  await grip(7).press('Tab');
  await page.keyboard.press('Enter');
  expect(await order()).toBe('8 9 12');
});

test('a row slides aside without being pressed, and back with its action', async () => {
  const page = await showcase.show('lists.Swiped');
  const row = (await page.getByTestId('project').boundingBox())!;
  await page.mouse.move(row.x + 250, row.y + 20);
  await page.mouse.down();
  await page.mouse.move(row.x + 60, row.y + 20, { steps: 8 });
  await page.mouse.up();
  await page.mouse.click(row.x + row.width - 40, row.y + 20);
  await page.getByText('Открыт: 0, удалён: 1').waitFor();
  await expect.poll(async () => (await page.getByTestId('project').boundingBox())!.x).toBe(row.x);
});

test('nothing moves with reduced motion', async () => {
  for (const piece of ['states.Lines', 'states.Placeholders', 'states.Reports']) {
    const page = await showcase.show(piece);
    const moving = () => page.evaluate(() => document.getAnimations().length);
    await expect.poll(moving).toBeGreaterThan(0);
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await expect.poll(moving).toBe(0);
  }
});
