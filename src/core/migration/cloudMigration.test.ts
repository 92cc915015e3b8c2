import { expect, test, vi } from 'vitest';
import { ConnectionFailure, SwallowedRequest } from '../api/errors';
import { makeClients } from '../api/testClients';
import type { Json, JsonMap } from '../json/json';
import { CloudMigration } from './cloudMigration';
import { readReports } from './migrationReports';

const setting = (id: string, code: string): JsonMap => ({ id, code, name: '' });

test('reads the worst settings of a report first, and leaves out entries without an id', () => {
  const codes = ['invalid_unit', 'scale_precision_reduced', 'x', 'existing_value_preserved'];
  const [report, ...others] = readReports([
    { system_id: 12.5 },
    { system_id: '12' },
    7,
    {
      system_id: 12,
      system_name: 'House &amp; sauna',
      status: 'waiting',
      report: [...codes.map((code) => setting(code, code)), { id: 5 }],
    },
  ]);
  expect(others).toEqual([]);
  expect(report).toMatchObject({ systemId: 12, name: 'House & sauna', isRunning: true });
  expect(report!.settings.map(({ id }) => id)).toEqual(['x', 'invalid_unit', 'scale_precision_reduced', codes[3]]);
  expect(readReports(null)).toEqual([]);
  expect(() => readReports({})).toThrow('Expected cloud migration list');
  expect(() => readReports(undefined)).toThrow('Missing cloud report');
});

/** A migration whose list comes from the test, and the number of ids in each request to hide some. */
function begin(answer: () => Json, refusedPart?: number) {
  const { access, foreground, newCabinet, lifecycle } = makeClients('new');
  const hidden: number[] = [];
  let asked = 0;
  const accountRequest = async (path: string, { params }: { params?: JsonMap } = {}): Promise<JsonMap> => {
    if (path.endsWith('/hide')) {
      if (hidden.push((params!.ids as Json[]).length) === refusedPart) throw new Error('refused');
      return {};
    }
    asked++;
    return { content: answer() };
  };
  const migration = new CloudMigration({
    access,
    foreground,
    newCabinet: { version: newCabinet.version, accountRequest },
  });
  return { migration, hidden, lifecycle, asked: () => asked };
}

test('polls every minute while the cloud is busy and the app in the foreground, until a request fails there', async () => {
  vi.useFakeTimers();
  let status: Json = 'processing';
  const { migration, asked, lifecycle } = begin(() => {
    if (status === 'lost') throw new ConnectionFailure(new SwallowedRequest());
    return status === 'broken' ? 5 : [{ system_id: 1, status }];
  });
  migration.start();
  await vi.advanceTimersByTimeAsync(59_000);
  expect(asked()).toBe(1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(asked()).toBe(2);
  lifecycle.isActive = false;
  await vi.advanceTimersByTimeAsync(300_000);
  expect(asked()).toBe(2);
  status = 'lost';
  lifecycle.isActive = true;
  await vi.advanceTimersByTimeAsync(1000);
  expect(asked()).toBe(3);
  status = 'broken';
  await vi.advanceTimersByTimeAsync(300_000);
  expect(asked()).toBe(4);
  vi.useRealTimers();
});

test.each([
  [undefined, true, [500, 500, 200], 0],
  [2, false, [500, 500], 700],
])('hides 500 at a time, and keeps the rest if request %s is refused', async (refused, isDone, parts, left) => {
  const report = Array.from({ length: 1200 }, (_, at) => setting(String(at), 'x'));
  const { migration, hidden } = begin(() => [{ system_id: 1, status: 'done', report }], refused);
  migration.start();
  await expect.poll(() => migration.count).toBe(1200);
  expect(await migration.hide()).toBe(isDone);
  expect([hidden, migration.count, migration.hasHidingFailed]).toEqual([parts, left, !isDone]);
});
