import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { openShowcase } from './showcase/openShowcase';

const showcase = await openShowcase();
afterAll(showcase.close);

/** Waits for the result of the last editor. */
async function resultText(page: Page): Promise<string> {
  await page.getByTestId('answer').filter({ hasText: /./ }).waitFor();
  return page.getByTestId('answer').innerText();
}

test('the stepper returns a changed value also when it is closed by a tap outside', async () => {
  const page = await showcase.show('fields.Editors');
  const open = () => page.getByTestId('pick').click();
  await open();
  await page.keyboard.press('Escape');
  expect(await resultText(page)).toBe('nothing');

  await open();
  await page.getByTestId('editor.plus').click();
  await page.getByTestId('editor.minus').click();
  await page.mouse.click(195, 60);
  await expect.poll(() => resultText(page)).toBe('45');

  await open();
  // Waits until the sheet has stopped moving.
  await page.getByTestId('editor.value').click();
  await page.getByTestId('editor.value').fill('170');
  await page.mouse.click(195, 60);
  await expect.poll(() => resultText(page)).toBe('100');
});

test('a pair of limits refuses what is too near, and a thumb moves alone', async () => {
  const page = await showcase.show('fields.Editors');
  await page.getByTestId('limits').click();
  const low = page.getByRole('textbox', { name: 'Нижний порог' });
  const high = page.getByRole('textbox', { name: 'Верхний порог' });
  await low.click();
  const thumb = page.getByRole('slider', { name: 'Верхний порог' }).locator('xpath=ancestor::*[@data-rac][1]');
  const { x, y } = (await thumb.boundingBox())!;
  await page.mouse.move(x + 14, y + 14);
  await page.mouse.down();
  await page.mouse.move(x + 60, y + 14, { steps: 5 });
  await page.mouse.up();
  expect(Number(await high.inputValue())).toBeGreaterThan(55);
  expect(await high.inputValue()).toMatch(/\.0$/);
  // Dragging the mouse from one field to the other must not carry the number along.
  await low.dragTo(high);
  expect(await low.inputValue()).toBe('21.5');

  await high.fill('50');
  await low.click();
  await page.keyboard.type('48,5');
  expect(await low.inputValue()).toBe('48,5');
  await page.getByTestId('nav.back').click();
  expect(await page.getByRole('alert').innerText()).toMatch(/47\.9$/);
  await low.fill('47.9');
  await page.getByTestId('nav.back').click();
  // The upper limit has its former value again.
  expect(await resultText(page)).toBe('{"low":47.9,"high":50}');
});

test('a committed field saves its text once, when it is left, and restores the old text if the new one is invalid', async () => {
  const page = await showcase.show('fields.Texts');
  const room = page.getByTestId('room');
  const savedText = page.getByTestId('room.taken');
  await room.fill('Подвал');
  expect(await savedText.innerText()).toBe('Котельная');
  await room.press('Enter');
  expect(await savedText.innerText()).toBe('Подвал');
  await room.fill('');
  await page.getByTestId('name').focus();
  expect(await room.inputValue()).toBe('Подвал');
});

test('text that is still being composed is filtered when it is complete', async () => {
  const page = await showcase.show('fields.Texts');
  const password = page.getByTestId('password');
  await password.focus();
  const keyboard = await page.context().newCDPSession(page);
  await keyboard.send('Input.imeSetComposition', { text: 'при', selectionStart: 3, selectionEnd: 3 });
  expect(await password.inputValue()).toBe('warm-house-1при');
  await keyboard.send('Input.insertText', { text: 'привет' });
  expect(await password.inputValue()).toBe('warm-house-1');
});

test('the focused field is above the phone’s keyboard when it opens, but can be scrolled away before it closes', async () => {
  const page = await showcase.show('fields.Texts');
  const fields = page.getByRole('textbox');
  const boxOfLast = async () => (await fields.last().boundingBox())!;
  const resizeView = (newHeight: number) =>
    page.evaluate((value) => {
      Object.defineProperty(visualViewport, 'height', { value, configurable: true });
      visualViewport!.dispatchEvent(new Event('resize'));
    }, newHeight);
  await fields.last().click();
  const { y: bottom } = await boxOfLast();
  await resizeView(bottom);
  const { y, height } = await boxOfLast();
  expect(y + height).toBeLessThanOrEqual(bottom);
  await fields.first().evaluate((field) => field.scrollIntoView({ block: 'end' }));
  await resizeView(bottom + 1);
  expect((await boxOfLast()).y).toBe(bottom);
});

test('every editor can be used with the keyboard alone', async () => {
  const page = await showcase.show('fields.Editors');
  const { keyboard } = page;
  const tab = async (times: number) => {
    for (let at = 0; at < times; at++) await keyboard.press('Tab');
  };
  await page.getByTestId('number').focus();
  await keyboard.press('Enter');
  await page.getByTestId('editor.plus').waitFor();
  await tab(4);
  await keyboard.press('Space');
  expect(await page.getByTestId('editor.value').inputValue()).toBe('2.1');
  await tab(1);
  await keyboard.press('ArrowRight');
  await keyboard.press('ArrowRight');
  expect(await page.getByTestId('editor.value').inputValue()).toBe('2.3');
  await page.getByTestId('nav.back').focus();
  await keyboard.press('Enter');
  expect(await resultText(page)).toBe('2.3');
});
