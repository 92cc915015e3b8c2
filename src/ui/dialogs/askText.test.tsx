import { expect, test } from 'vitest';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { askText } from './askText';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test('the old name is selected to be replaced, but a half-typed one is not after an interruption', async () => {
  const navigator = await drawNavigator();
  await step(() => void askText(navigator, { title: 'Name', value: 'House', save: 'Save', id: 'name' }));
  const field = document.querySelector('input')!;
  const selected = () => field.value.slice(field.selectionStart!, field.selectionEnd!);
  expect(selected()).toBe('House');
  await type(field, 'Cott');
  await step(() => void navigator.push(Event, {}));
  await press('Seen');
  expect([document.activeElement, field.value, selected()]).toEqual([field, 'Cott', '']);
});
