import { expect, test, vi } from 'vitest';
import { TaskRunner } from './taskRunner';

test('a second task does not begin, and a failure stands until the next one', async () => {
  const work = new TaskRunner();
  let refuse = () => {};
  const second = vi.fn(async () => undefined);
  const first = work.run(() => new Promise((_, reject) => (refuse = () => reject(new Error('refused')))));
  expect(await work.run(second)).toBe(false);
  expect([second.mock.calls.length, work.isRunning]).toEqual([0, true]);

  refuse();
  expect(await first).toBe(false);
  expect([String(work.failure), work.isRunning]).toEqual(['Error: refused', false]);
  expect(await work.run(second)).toBe(true);
  expect(work.failure).toBeUndefined();
});
