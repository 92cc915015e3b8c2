import { beforeEach, expect, test, vi } from 'vitest';
import { Stepping, type SteppingRule } from './stepping';
import { stepSetpoint } from './stepSetpoint';

beforeEach(() => void vi.useFakeTimers());

const range = { min: 5, max: 80, step: 0.1, precision: 1 };

function start(value: number | undefined, rule: Partial<SteppingRule> = {}, accountStep = 0.1) {
  const sent: number[] = [];
  const bound = {
    value,
    isBusy: false,
    isEnabled: true,
    set(next: number) {
      sent.push(next);
      bound.value = next;
    },
  };
  const refuse = vi.fn();
  const account = { epoch: 1 };
  const services = { accountStep: () => accountStep, epoch: () => account.epoch, refuse };
  const stepping = new Stepping(bound, { range, step: 'account', pause: 700, ...rule }, services);
  return { stepping, bound, sent, refuse, account };
}

test('steps show at once and are sent as one command after the pause, or when the view closes', () => {
  const { stepping, sent } = start(20, {}, 0.5);
  stepping.step(1);
  vi.advanceTimersByTime(600);
  stepping.step(1);
  expect([stepping.shownValue, sent]).toEqual([21, []]);
  vi.advanceTimersByTime(699);
  expect(sent).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(sent).toEqual([21]);

  stepping.step(-1);
  stepping.flush();
  vi.runAllTimers();
  expect(sent).toEqual([21, 20.5]);
});

test('a fixed step is added to the value, which need not be on a grid', () => {
  const { stepping, sent } = start(60, { step: 1, pause: 3000 });
  for (let taps = 0; taps < 4; taps++) stepping.step(1);
  vi.advanceTimersByTime(2999);
  expect([stepping.shownValue, sent]).toEqual([64, []]);
  vi.advanceTimersByTime(1);
  expect(sent).toEqual([64]);
  const other = start(60.3, { step: 0.5 }).stepping;
  // A fixed step doesn't grow while the button is held.
  for (const times of [1, 10, 100]) other.step(times);
  expect(other.shownValue).toBe(61.8);
});

test.each([
  [21.3, 0.5, 1, 21.5],
  [21.3, 0.5, -1, 21],
  [21.5, 0.5, 1, 22],
  [21.3, 0.1, 1, 21.4],
  // While the button is held, only the smallest step grows.
  [21.3, 0.1, 10, 22.3],
  [21.3, 0.1, -100, 11.3],
  [21, 1, 100, 22],
  [79.9, 1, 1, 80],
  [5, 0.1, -1, 5],
  // Steps start from the rounded value on the screen, 21.3 or 21.5.
  [21.34, 0.1, -1, 21.2],
  [21.46, 0.5, 1, 22],
  // Beyond a limit, the value can only be moved back.
  [95, 1, 1, 95],
  [95, 1, -1, 80],
])('from %d on a grid of %d, %d steps lead to %d', (from, grid, times, to) => {
  const { stepping } = start(from, {}, grid);
  stepping.step(times);
  expect(stepping.shownValue).toBe(to);
});

test.each([
  [21.3, 1, 0.5, 0.1, 21.5],
  [21.3, -1, 0.5, 0.1, 21],
  [21.3, 3, 0.5, 0.1, 22.5],
  [20, 1, 0.1, 0.5, 20.5],
])('from %d, %d steps of %d, but at least of %d, lead to %d', (value, times, step, least, to) => {
  expect(stepSetpoint(value, times, step, { ...range, step: least })).toBe(to);
});

test('a typed number replaces pending steps and is sent at once; other texts do nothing', () => {
  const { stepping, sent } = start(20);
  stepping.step(1);
  for (const text of ['warm', '21,55', '100']) stepping.type(text);
  vi.runAllTimers();
  expect(sent).toEqual([21.6, 80]);
});

test('a step needs a value and the right to change it, and a change that can no longer be sent is reported', () => {
  expect(start(undefined).stepping.step(1)).toBe(false);
  const mayStep = vi.fn(() => false);
  const busy = start(20, { mayStep });
  busy.bound.isBusy = true;
  expect([busy.stepping.step(1), mayStep.mock.calls.length]).toEqual([false, 1]);
  const { stepping, bound, sent, refuse } = start(20);
  stepping.step(1);
  bound.isEnabled = false;
  vi.advanceTimersByTime(700);
  expect([sent, refuse.mock.calls.length, stepping.shownValue, stepping.step(1)]).toEqual([[], 1, 20, false]);
});

test('a pending change is dropped without a notice when the account changes', () => {
  const mayStep = vi.fn(() => true);
  const { stepping, bound, sent, refuse, account } = start(20, { mayStep });
  stepping.step(1);
  account.epoch++;
  bound.isEnabled = false;
  stepping.flush();
  expect([sent, refuse.mock.calls.length, mayStep.mock.calls.length]).toEqual([[], 0, 1]);
  bound.isEnabled = true;
  stepping.step(1);
  stepping.flush();
  expect(sent).toEqual([20.1]);
});

test("only the user's own changes are announced", () => {
  const { stepping, bound } = start(20, {}, 0.5);
  expect(stepping.announcement).toBeUndefined();
  stepping.step(1);
  expect(stepping.announcement).toBe(20.5);
  stepping.flush();
  expect(stepping.announcement).toBe(20.5);
  bound.value = 23;
  expect(stepping.announcement).toBeUndefined();
  stepping.type('99');
  expect(stepping.announcement).toBe(80);
});
