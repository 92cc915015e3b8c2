import { afterEach, expect, it, vi } from 'vitest';
import { setTimezone } from '../../core/texts/displayTime';
import { drawNavigator, press, step } from '../navigation/testStage';
import { pickPeriod } from './pickPeriod';

afterEach(() => {
  setTimezone(undefined);
  vi.useRealTimers();
});

it.each([
  ['feed.period.apply', { from: new Date('2026-03-05T05:15:00Z'), to: new Date('2026-03-05T06:40:59Z') }],
  ['feed.period.today', { from: new Date('2026-03-04T19:00:00Z'), to: new Date('2026-03-05T19:00:00Z') }],
  ['feed.period.reset', {}],
  ['feed.period.back', undefined],
])('"%s" returns absolute times, whatever time zone the app shows', async (button, expected) => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 2, 5, 12) });
  setTimezone(5);
  const navigator = await drawNavigator({});
  const period = { from: new Date('2026-03-05T05:15:30Z'), to: new Date('2026-03-05T06:40:10Z') };
  const picked = pickPeriod(navigator, period);
  await step(() => undefined);
  await press(button);
  expect(await picked).toEqual(expected);
});
