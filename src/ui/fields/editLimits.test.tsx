import { expect, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { editLimits } from './editLimits';

test.each([
  ['a limit that the page shows rounded', { low: 12.5, high: 60 }, { max: 100, step: 1, gap: 5 }, 70],
  ['a gap wider than the scale', { low: 0, high: 5 }, { max: 5, step: 0.1, gap: 10 }, 4],
  ['a limit that was never set', { low: undefined, high: 5 }, { max: 5, step: 0.1, gap: 1 }, 4],
])('with %s, only the edited limit changes', async (_name, limits, range, high) => {
  const navigator = await drawNavigator({ foreground: new Foreground({ isActive: true }) });
  const save = vi.fn();
  await step(() => editLimits(navigator, { ...range, read: () => limits, min: 0 }, save));
  await type(document.querySelectorAll<HTMLInputElement>('input[inputmode]')[1]!, String(high));
  await press('nav.back');
  expect(save.mock.calls).toEqual([[{ ...limits, high }]]);
});

test('limits on a narrow scale keep their gap if there is room for it, and their thumbs show the unit', async () => {
  const navigator = await drawNavigator({ foreground: new Foreground({ isActive: true }) });
  const save = vi.fn();
  const read = () => ({ low: 0, high: 10 });
  await step(() => editLimits(navigator, { read, min: 0, max: 10, step: 0.1, gap: 2.1, unit: 'bar' }, save));
  const thumbs = document.querySelectorAll<HTMLElement>('[data-value]');
  expect(Array.from(thumbs, ({ dataset }) => dataset.value)).toEqual(['0.0 bar', '10.0 bar']);
  await type(document.querySelectorAll<HTMLInputElement>('input[inputmode]')[1]!, '2');
  await press('nav.back');
  expect(save).not.toHaveBeenCalled();
});

test('a page of limits that were both invalid from the start closes at once if nothing was edited', async () => {
  const navigator = await drawNavigator({ foreground: new Foreground({ isActive: true }) });
  const save = vi.fn();
  const read = () => ({ low: 0, high: 0 });
  await step(() => editLimits(navigator, { read, min: 0, max: 100, step: 1, gap: 1 }, save));
  expect(document.querySelectorAll('[role=alert]')).toHaveLength(2);
  await press('nav.back');
  expect([document.querySelector('input[inputmode]'), save.mock.calls]).toEqual([null, []]);
});
