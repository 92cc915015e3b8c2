import { afterAll, expect, test } from 'vitest';
import { openShowcase } from './showcase/openShowcase';

const showcase = await openShowcase();
afterAll(showcase.close);

test('rows keep their height, and one hairline separates two of them', async () => {
  const page = await showcase.show('rows.Tall', { phoneScale: 1.2 });
  const rows = await page.evaluate(() => {
    const all = [...document.querySelector('section > div')!.children];
    return all.map((row) => {
      const { content, left, right } = getComputedStyle(row, '::before');
      return {
        height: row.getBoundingClientRect().height,
        line: content !== 'none' && { left, right },
      };
    });
  });
  expect(rows).toEqual([
    { height: 216, line: false },
    { height: 54, line: { left: '15px', right: '0px' } },
  ]);
});

test('a row can be pressed anywhere, except on its buttons', async () => {
  const page = await showcase.show('rows.Plain');
  const row = (await page.getByTestId('name').boundingBox())!;
  await page.mouse.click(row.x + row.width / 2, row.y + 4);
  expect(await page.getByText('Нажатий').locator('xpath=../..').innerText()).toMatch(/1$/);

  await page.getByRole('button', { name: 'Пояснение: Система' }).click();
  await page.getByText('Контроллер, к которому подключены устройства.').waitFor();
  await page.getByRole('button', { name: 'Закрыть' }).click();
  await page.getByText('Контроллер, к которому').waitFor({ state: 'detached' });
});

test('a tap anywhere on its row toggles a switch, and one on its explanation does not', async () => {
  const page = await showcase.show('rows.Switches');
  const cold = page.getByRole('switch', { name: 'Низкая температура' });
  const wasOn = await cold.isChecked();
  const note = (await page.getByText('Когда в помещении становится холоднее порога').boundingBox())!;
  await page.mouse.click(note.x + 5, note.y + 5);
  await expect.poll(() => cold.isChecked()).toBe(!wasOn);
  await page.getByRole('button', { name: 'Пояснение: Низкая температура' }).click();
  await page.getByText('Ниже порога датчика.').waitFor();
  expect(await cold.isChecked()).toBe(!wasOn);
});

test('the keyboard alone reaches and changes everything', async () => {
  const page = await showcase.show('rows.Switches');
  const focused = () =>
    page.evaluate(() => document.activeElement!.closest('[data-testid]')?.getAttribute('data-testid'));
  await page.keyboard.press('Tab');
  expect(await focused()).toBe('power');
  await page.keyboard.press('Space');
  expect(await page.getByRole('switch', { name: 'Отключение питания' }).isChecked()).toBe(false);

  for (let steps = 0; (await focused()) !== 'held' && steps < 5; steps++) await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  expect(await page.getByRole('switch', { name: 'Защита от замерзания' }).isChecked()).toBe(true);
  expect(await page.locator('output').innerText()).toContain('Этим управляет программа');
});

test('a command that has ended outlines its row for a moment', async () => {
  const page = await showcase.show('rows.Commands');
  for (const [id, colour] of [
    ['taken', 'rgb(11, 196, 11)'],
    ['refused', 'rgb(255, 0, 0)'],
  ] as const) {
    await page.getByTestId(id).click();
    await page.waitForFunction(
      ([name, expected]) => {
        const row = document.querySelector(`[data-testid=${name}]`)!.closest('[data-outline]');
        return row && getComputedStyle(row.lastElementChild!).borderTopColor === expected;
      },
      [id, colour],
    );
  }
  expect(await page.getByRole('switch', { name: 'Не получается' }).isChecked()).toBe(false);
  await page.locator('[data-outline]').first().waitFor({ state: 'detached' });
});

test('nothing moves with reduced motion', async () => {
  for (const piece of ['icons', 'rows.Commands', 'basics.Buttons']) {
    const page = await showcase.show(piece);
    const moving = () => page.evaluate(() => document.getAnimations().length);
    if (piece === 'rows.Commands') await page.getByTestId('endless').click();
    if (piece === 'basics.Buttons') await page.getByRole('button', { name: 'Войти' }).click();
    await expect.poll(moving).toBeGreaterThan(0);
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await expect.poll(moving).toBe(0);
  }
});
