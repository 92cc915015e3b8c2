import { expect, test, vi } from 'vitest';
import { draw, step } from '../navigation/testStage';
import { SortForm, type SortGroup } from './SortForm';

test('a checkbox toggles its own sort option only', async () => {
  const options = [
    { title: 'Name', isOn: false },
    { title: 'Address', isOn: true },
  ];
  const onChange = vi.fn<(groups: SortGroup[]) => void>();
  await draw(<SortForm groups={[{ options }]} onChange={onChange} />);
  const ticks = [...document.querySelectorAll<HTMLInputElement>('input')];
  expect(ticks.map(({ checked }) => checked)).toEqual([false, true]);
  for (const tick of ticks) await step(() => tick.click());
  const changedOptions = onChange.mock.calls.map(([[group]]) => group!.options.map(({ isOn }) => isOn));
  expect(changedOptions).toEqual([
    [true, true],
    [false, false],
  ]);
});
