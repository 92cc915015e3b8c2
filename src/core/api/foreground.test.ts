import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Foreground } from './foreground';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the pause waits for every task that keeps the app active', () => {
  const lifecycle = observable({ isActive: true });
  const foreground = new Foreground(lifecycle);
  const send = vi.fn();
  foreground.beforePause(send);
  const ends = [foreground.keepActive(), foreground.keepActive()];
  runInAction(() => (lifecycle.isActive = false));
  ends[0]!();
  vi.advanceTimersByTime(10_000);
  expect([foreground.isActive, send.mock.calls.length]).toEqual([true, 0]);
  ends[1]!();
  // A prompt ends before the phone has brought the app back.
  expect(foreground.isActive).toBe(true);
  vi.advanceTimersByTime(10_000);
  expect([foreground.isActive, send.mock.calls.length]).toEqual([false, 1]);
});

test('polls at intervals, and at once when the app or the connection is back', () => {
  const lifecycle = observable({ isActive: true });
  const connection = observable({ isLost: false });
  const ask = vi.fn();
  const stop = new Foreground(lifecycle, connection).poll(10_000, ask);
  const countAfter = (change: () => void, ms = 0) => {
    runInAction(change);
    vi.advanceTimersByTime(ms);
    return ask.mock.calls.length;
  };
  expect(countAfter(() => {})).toBe(1);
  expect(countAfter(() => {}, 20_000)).toBe(3);
  expect(countAfter(() => (lifecycle.isActive = false), 65_000)).toBe(3);
  expect(vi.getTimerCount()).toBe(0);
  expect(countAfter(() => (lifecycle.isActive = true), 9_999)).toBe(4);
  expect(countAfter(() => (connection.isLost = true), 10_000)).toBe(5);
  expect(countAfter(() => (connection.isLost = false))).toBe(6);
  stop();
  expect(countAfter(() => (lifecycle.isActive = false))).toBe(6);
  expect(countAfter(() => (lifecycle.isActive = true), 60_000)).toBe(6);
});

test('no time limit ends in the background, not even one that starts as the app leaves', () => {
  const lifecycle = observable({ isActive: true });
  const foreground = new Foreground(lifecycle);
  const late = vi.fn();
  foreground.beforePause(() => void foreground.limit(10_000, late));
  const lateAfter = (isActive: boolean, ms: number) => {
    runInAction(() => (lifecycle.isActive = isActive));
    vi.advanceTimersByTime(ms);
    return late.mock.calls.length;
  };
  expect([lateAfter(false, 60_000), lateAfter(true, 9_999), lateAfter(true, 1)]).toEqual([0, 0, 1]);
});
