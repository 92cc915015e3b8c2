import { expect, it } from 'vitest';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { pickNumber } from './pickNumber';

it('begins with the keyboard, and hands over what was typed last', async () => {
  const navigator = await drawNavigator();
  const answer = pickNumber(navigator, { title: 'Delay', value: 5, min: 0, max: 60, step: 1 });
  await step(() => undefined);
  const field = document.activeElement as HTMLInputElement;
  expect(field.dataset.testid).toBe('editor.value');
  await type(field, '90');
  await press('editor.done');
  expect(await answer).toBe(60);
});
