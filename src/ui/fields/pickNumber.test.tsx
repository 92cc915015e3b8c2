import { expect, it } from 'vitest';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { pickNumber } from './pickNumber';

const pressKey = (key: string) =>
  step(() => document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })));

it.each([
  [undefined, 5, 5],
  [0, 5, undefined],
  [7, 5, undefined],
  [-15, -10, undefined],
])('value %s, minimum %d: "Done" and Enter return %s, "Back" nothing', async (value, min, doneResult) => {
  const navigator = await drawNavigator();
  const question = { value, min, max: 60, step: 1 };
  for (const [leave, expected] of [
    [() => press('editor.done'), doneResult],
    [() => pressKey('Enter'), doneResult],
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

it('returns the typed number on "Back" and Enter, and nothing on Escape', async () => {
  const navigator = await drawNavigator();
  for (const [leave, expected] of [
    [() => step(() => navigator.back()), 7],
    [() => pressKey('Enter'), 7],
    [() => pressKey('Escape'), undefined],
  ] as const) {
    const answer = pickNumber(navigator, { value: 5, min: 0, max: 60, step: 1 });
    await step(() => undefined);
    await type(document.activeElement as HTMLInputElement, '7');
    await leave();
    expect(await answer).toBe(expected);
  }
});
