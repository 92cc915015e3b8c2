import { autorun } from 'mobx';
import { expect, test, vi } from 'vitest';
import { OperationLog } from './operationLog';

test('keeps the last 1000 records, and notifies once per tick', async () => {
  const operations = new OperationLog();
  const encode = vi.spyOn(JSON, 'stringify');
  const seen: number[] = [];
  const stop = autorun(() => seen.push(operations.records.length));
  for (let i = 0; i < 1001; i++) operations.record('http', 'requestStarted');
  const encodings = encode.mock.calls.length;
  encode.mockRestore();
  await Promise.resolve();
  stop();
  expect(encodings).toBe(1001);
  expect(seen).toEqual([0, 1000]);
  expect([operations.dropped, operations.records[0]?.sequence]).toEqual([1, 2]);
});

test('keeps allowed details only, shortened and without identifiers', () => {
  const operations = new OperationLog();
  const details = {
    path: '/api/v3/sse/devices/123/state?x=1',
    cause: 'x'.repeat(161),
    method: 'y'.repeat(160),
    status: 200,
    duration_ms: 1.5,
    foreign: true,
    code: null,
    command: ['a'],
    token: 'abc',
  };
  operations.record('http', 'requestFinished', details, { level: 'warning' });
  for (const path of ['http://[', '', `https://my.home/${'api/'.repeat(20)}`]) operations.record('sse', 'x', { path });
  const [first, ...others] = operations.records;
  expect(first).toMatchObject({ scope: 'http', event: 'requestFinished', level: 'warning' });
  expect(first?.details).toEqual({
    path: '/api/v3/sse/devices/:id/state',
    cause: `${'x'.repeat(159)}…`,
    method: 'y'.repeat(160),
    status: 200,
    foreign: true,
  });
  expect(others.map((record) => record.details.path)).toEqual(['/', '/', '/api'.repeat(16)]);
});

test('an operation that began under an older account leaves no trace', () => {
  const operations = new OperationLog();
  const { session } = operations;
  operations.record('command', 'commandStarted', {}, { session });
  operations.startSession();
  operations.record('command', 'commandResult', {}, { session });
  expect(operations.records).toEqual([]);
});

test('a full log takes new records as fast after 100,000 as at first', () => {
  const operations = new OperationLog();
  const fastestOf10000 = () => {
    const times = Array.from({ length: 20 }, () => {
      const start = performance.now();
      for (let i = 0; i < 500; i++) operations.record('http', 'requestStarted', { path: '/api/v3/users', status: i });
      return performance.now() - start;
    });
    return Math.min(...times);
  };
  fastestOf10000();
  const [first = 0, ...others] = Array.from({ length: 9 }, fastestOf10000);
  expect(others.at(-1)).toBeLessThan(3 * first);
});
