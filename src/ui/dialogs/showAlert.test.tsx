import { expect, test } from 'vitest';
import { drawNavigator, press, step, texts } from '../navigation/testStage';
import { showAlert } from './showAlert';

test('a disabled action does not close the alert', async () => {
  const navigator = await drawNavigator();
  const actions = [
    { id: 'delete', label: 'Delete', isDisabled: true },
    { id: 'cancel', label: 'Cancel' },
  ];
  let answer: string | undefined;
  await step(() => void showAlert(navigator, { title: 'Delete?', actions }).then((id) => (answer = id)));
  await press('delete');
  expect([answer, texts('h2')]).toEqual([undefined, ['Delete?']]);
  await press('cancel');
  expect(answer).toBe('cancel');
});
