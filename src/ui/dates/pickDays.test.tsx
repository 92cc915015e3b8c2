import { afterEach, expect, test, vi } from 'vitest';
import { drawNavigator, press, step } from '../navigation/testStage';
import { pickDays } from './pickDays';

afterEach(() => void vi.useRealTimers());

test.each([
  ['the first and the last day', {}, ['5', '7']],
  ['only a new first day', { from: new Date(2026, 2, 3), to: new Date(2026, 2, 7, 23, 59, 59) }, ['5']],
])('after picking %s, the days include the whole last one', async (_name, earlierDays, taps) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 20, 12) });
  const navigator = await drawNavigator({});
  const picked = pickDays(navigator, { ...earlierDays, maxDaysAgo: 30 });
  await step(() => undefined);
  const cells = () => [...document.querySelectorAll<HTMLElement>('td [role=button]')];
  for (const day of taps)
    await step(() =>
      cells()
        .find((cell) => cell.textContent === day)!
        .click(),
    );
  await press('picker.save');
  expect(await picked).toEqual({ from: new Date(2026, 2, 5), to: new Date(2026, 2, 7, 23, 59, 59) });
});
