import { expect, it } from 'vitest';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { pickNumber } from './pickNumber';

it.each([
  [undefined, 5, 5],
  [0, 5, 5],
  [7, 5, undefined],
  [-15, -10, -10],
])('with the value %s and the minimum %d, "Done" returns %s and "Back" nothing', async (value, min, doneResult) => {
  const navigator = await drawNavigator();
  const question = { value, min, max: 60, step: 1 };
  for (const [leave, expected] of [
    [() => press('editor.done'), doneResult],
    [() => step(() => navigator.back()), undefined],
  ] as const) {
    const picked = pickNumber(navigator, question);
    await step(() => undefined);
    expect(document.querySelector<HTMLInputElement>('[data-testid="editor.value"]')!.value).toBe(
      String(doneResult ?? value),
    );
    await leave();
    expect(await picked).toBe(expected);
  }
});

it('starts with the number selected, so that typing replaces it, and returns what was typed last', async () => {
  const navigator = await drawNavigator();
  const answer = pickNumber(navigator, { title: 'Delay', value: 5, min: 0, max: 60, step: 1 });
  await step(() => undefined);
  const field = document.activeElement as HTMLInputElement;
  expect(field.dataset.testid).toBe('editor.value');
  for (const shownNumber of ['5', '6']) {
    expect([field.value, field.selectionStart, field.selectionEnd]).toEqual([shownNumber, 0, 1]);
    await press('editor.plus');
  }
  await type(field, '90');
  await press('editor.done');
  expect(await answer).toBe(60);
});

it('returns the typed number on "Back" too, and nothing on Escape', async () => {
  const navigator = await drawNavigator();
  const escape = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true });
  for (const [leave, expected] of [
    [() => navigator.back(), 7],
    [() => document.activeElement!.dispatchEvent(escape), undefined],
  ] as const) {
    const answer = pickNumber(navigator, { value: 5, min: 0, max: 60, step: 1 });
    await step(() => undefined);
    await type(document.activeElement as HTMLInputElement, '7');
    await step(leave);
    expect(await answer).toBe(expected);
  }
});
