import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DoubtFailure, TimeoutFailure } from '../../../core/api/errors';
import type { JsonMap } from '../../../core/json/json';
import { MeterSearch } from './meterSearch';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** A search over a cloud that gives these answers one after another. */
function makeSearch(answers: (JsonMap | Error | Promise<JsonMap>)[]) {
  const requestedPaths: string[] = [];
  const legacyRequest = async (path: string) => {
    requestedPaths.push(path);
    const answer = answers.shift() ?? {};
    if (answer instanceof Error) throw answer;
    return answer;
  };
  const foreground = { isActive: true };
  return { requestedPaths, foreground, search: new MeterSearch({ legacyRequest }, foreground, 3012) };
}

test('the controller is asked until it names a port', async () => {
  const { search, requestedPaths } = makeSearch([
    {},
    { state: 1 },
    new Error('502'),
    { state: 2 },
    { state: 2, port: 2 },
  ]);
  await search.start();
  await vi.advanceTimersByTimeAsync(3000);
  expect([search.state, search.remaining]).toEqual(['searching', 117]);
  await vi.advanceTimersByTimeAsync(5000);
  expect([search.state, search.port, requestedPaths.length]).toEqual(['found', '2', 5]);
});

test('a meter that is found while the app is in the background is reported when it returns', async () => {
  const { search, foreground } = makeSearch([{}, { state: 2, port: 2 }]);
  await search.start();
  foreground.isActive = false;
  await vi.advanceTimersByTimeAsync(300_000);
  foreground.isActive = true;
  await vi.advanceTimersByTimeAsync(1000);
  expect(search.state).toBe('found');
});

test('a meter counts as found if the answer comes after the time is up', async () => {
  let answer: (found: JsonMap) => void = () => {};
  const { search } = makeSearch([{}, new Promise<JsonMap>((resolve) => (answer = resolve))]);
  await search.start();
  await vi.advanceTimersByTimeAsync(121_000);
  expect(search.state).toBe('timeout');
  answer({ state: 2, port: 2 });
  await vi.advanceTimersByTimeAsync(0);
  expect([search.state, search.port]).toEqual(['found', '2']);
});

test('a search ends after its time limit or with its page, and never begins if the cloud refuses it', async () => {
  const { search, requestedPaths } = makeSearch([new Error('refused'), new TimeoutFailure(0)]);
  await expect(search.start()).rejects.toThrow('refused');
  // The search may have begun, and another one could add the same meter twice.
  await expect(search.start()).rejects.toThrow(DoubtFailure);
  expect(search.state).toBe('idle');
  await search.start();
  await vi.advanceTimersByTimeAsync(121_000);
  expect([search.state, requestedPaths.length]).toEqual(['timeout', 123]);

  let answer: (found: JsonMap) => void = () => {};
  const late = makeSearch([{}, new Promise<JsonMap>((resolve) => (answer = resolve))]);
  await late.search.start();
  await vi.advanceTimersByTimeAsync(1000);
  late.search.close();
  answer({ state: 2, port: 2 });
  await vi.advanceTimersByTimeAsync(5000);
  expect([late.search.state, late.requestedPaths.length]).toEqual(['idle', 2]);
});
