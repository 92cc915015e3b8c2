import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Editing } from './editing';

let value: { low: number };
let isValid: boolean;
const validation = { endTyping: vi.fn(), isValid: () => isValid };
const close = vi.fn<(result?: { low: number }) => void>();
const onChange = vi.fn<(result: { low: number }) => void>();
const onBack = vi.fn<(result: { low: number }) => void>();
const read = () => ({ ...value });

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  value = { low: 20 };
  isValid = true;
});
afterEach(() => vi.useRealTimers());

test('"Back" reports a changed value, and only closes if nothing has changed', () => {
  const editing = new Editing({ read, ...validation, onBack, close });
  isValid = false;
  editing.back();
  expect(close.mock.calls).toEqual([[]]);

  isValid = true;
  value.low = 30;
  editing.back();
  expect(onBack.mock.calls).toEqual([[{ low: 30 }]]);
  expect(close.mock.calls).toEqual([[], []]);
});

test('"Back" keeps the editor open if the value is invalid, and discards it the second time', () => {
  const editing = new Editing({ read, ...validation, onBack, close });
  isValid = false;
  for (const low of [30, 31]) {
    value.low = low;
    editing.back();
  }
  expect([validation.endTyping.mock.calls.length, close.mock.calls.length]).toEqual([2, 0]);
  editing.back();
  expect(close.mock.calls).toEqual([[]]);
  editing.pause();
  expect(onBack).not.toHaveBeenCalled();
});

test('hiding the app reports a changed value once, unless it is invalid', () => {
  const editing = new Editing({ read, ...validation, onBack, close });
  value.low = 30;
  isValid = false;
  editing.pause();
  expect(onBack).not.toHaveBeenCalled();
  isValid = true;
  editing.pause();
  editing.pause();
  // The user can go on typing when the app is back.
  expect(validation.endTyping).not.toHaveBeenCalled();
  editing.back();
  expect(onBack.mock.calls).toEqual([[{ low: 30 }]]);
});

test('"Save" returns the value even if unchanged, but not if invalid; "Back" returns nothing', () => {
  const editing = new Editing({ read, ...validation, close });
  expect(editing.hasSaveButton).toBe(true);
  isValid = false;
  editing.save();
  expect(close).not.toHaveBeenCalled();
  isValid = true;
  editing.save();
  expect(close).toHaveBeenLastCalledWith({ low: 20 });
  value.low = 30;
  editing.back();
  expect(close.mock.lastCall).toEqual([]);
});

test('a live editor debounces its reports, and reports at once when it is left', () => {
  const editing = new Editing({ read, onChange, close });
  value.low = 21;
  editing.reportChange(true);
  vi.advanceTimersByTime(300);
  value.low = 22;
  editing.reportChange(true);
  vi.advanceTimersByTime(699);
  expect(onChange).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onChange.mock.calls).toEqual([[{ low: 22 }]]);

  editing.reportChange();
  expect(onChange).toHaveBeenCalledOnce();
  value.low = 23;
  editing.reportChange(true);
  vi.advanceTimersByTime(100);
  editing.back();
  expect(onChange).toHaveBeenLastCalledWith({ low: 23 });
  vi.runAllTimers();
  expect(onChange).toHaveBeenCalledTimes(2);
});
