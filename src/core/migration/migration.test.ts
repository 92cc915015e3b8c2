import { expect, test, vi } from 'vitest';
import { ConnectionFailure, httpStatusFailure } from '../api/errors';
import type { Json, JsonMap } from '../json/json';
import { Migration, type MigrationKind } from './migration';

/** A migration with responses by method and path, which the test can change at any time. */
function begin(kind: MigrationKind, answers: Record<string, Json | Error>) {
  const calls: string[] = [];
  const ends: string[] = [];
  const accountRequest = async (path: string, { method, params }: { method?: string; params?: JsonMap } = {}) => {
    const call = `${method} ${path.replace(`${kind}/ze2_migration`, '')}`;
    calls.push(params ? `${call} ${JSON.stringify(params)}` : call);
    const answer = answers[call] ?? [];
    if (answer instanceof Error) throw answer;
    return (Array.isArray(answer) ? { content: answer } : answer) as JsonMap;
  };
  const migration = new Migration(kind, { accountRequest }, { whenActive: async () => {} }, (end) => ends.push(end));
  return { migration, calls, ends };
}
const systems: Json = [{ id: 1, name: 'House', serial_number: 7 }, { id: 2 }, { id: '3' }, { name: 'x' }];
const tasks = (...statuses: string[]) => statuses.map((status) => ({ status }));

test.each([
  [['completed', 'completed'], 'done'],
  [['failed', 'failed'], 'failed'],
  [['completed', 'failed'], 'doneErrors'],
])('a migration that was started elsewhere is followed: %j is "%s"', async (statuses, end) => {
  vi.useFakeTimers();
  const answers: Record<string, Json> = { 'GET /systems': { systems, projects: true }, 'GET /tasks': tasks('pending') };
  const { migration, ends } = begin('projects', answers);
  await migration.load();
  expect([migration.isRunning, migration.isOffered]).toEqual([true, false]);
  answers['GET /tasks'] = tasks(...statuses);
  answers['GET /alerts'] = [{ id: 1 }];
  await vi.advanceTimersByTimeAsync(3000);
  expect([migration.isRunning, migration.hasErrors, ends]).toEqual([false, true, [end]]);
  vi.useRealTimers();
});

test('the tasks and errors of tiles are loaded in pages', async () => {
  const hundred = tasks(...Array.from({ length: 100 }, () => 'completed'));
  const { migration, calls, ends } = begin('widgets', {
    'GET /systems': { systems, widgets: true },
    'GET /tasks': hundred,
  });
  await migration.load();
  expect(calls.filter((call) => call.includes('tasks'))).toHaveLength(10);
  expect(calls.at(-1)).toBe('GET /alerts {"offset":0,"limit":2}');
  expect([ends, migration.hasErrors]).toEqual([[], false]);
});

test('moves the chosen controllers, survives lost responses, and is offered again if it could not start', async () => {
  vi.useFakeTimers();
  const answers: Record<string, Json | Error> = {
    'GET /systems': { systems, monitoring: false },
    'POST ': new ConnectionFailure('Gone'),
  };
  const { migration, calls, ends } = begin('monitoring', answers);
  await migration.load();
  expect(migration.systems).toEqual([
    { id: 1, name: 'House', serial: '7' },
    { id: 2, name: '2', serial: '' },
  ]);
  await migration.begin([]);
  await expect(migration.begin([2])).rejects.toThrow(ConnectionFailure);
  expect(calls.filter((call) => call.startsWith('POST'))).toEqual(['POST  {"system_ids":[2]}']);
  expect([migration.isOffered, migration.isBusy]).toEqual([true, false]);

  answers['POST '] = {};
  await migration.begin([1, 2]);
  answers['GET /tasks'] = new ConnectionFailure('Gone');
  await vi.advanceTimersByTimeAsync(7000);
  expect([migration.isRunning, migration.hasCheckFailed, migration.isOffered]).toEqual([true, true, false]);
  answers['GET /tasks'] = tasks('completed', 'completed');
  await vi.advanceTimersByTimeAsync(3000);
  expect([migration.isRunning, migration.hasCheckFailed, ends]).toEqual([false, false, ['done']]);
  vi.useRealTimers();
});

test('isn’t followed any longer if the page has closed before the cloud has accepted the start', async () => {
  vi.useFakeTimers();
  const { migration, calls } = begin('projects', { 'GET /systems': { systems, projects: false }, 'POST ': {} });
  await migration.load();
  const begun = migration.begin([1]);
  migration.close();
  await begun;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(calls.filter((call) => call === 'GET /tasks')).toHaveLength(2);
  vi.useRealTimers();
});

test('after a lost response, asks whether the migration has started before requesting it again', async () => {
  const lost = new ConnectionFailure('Gone');
  const answers: Record<string, Json | Error> = { 'GET /systems': { systems, widgets: false }, 'POST ': lost };
  const { migration, calls, ends } = begin('widgets', answers);
  await migration.load();
  answers['GET /systems'] = lost;
  for (let time = 0; time < 2; time++) await expect(migration.begin([1])).rejects.toThrow(ConnectionFailure);
  expect([migration.isOffered, migration.isBusy]).toEqual([true, false]);
  answers['GET /systems'] = { systems, widgets: true };
  answers['GET /tasks'] = tasks('completed');
  await migration.begin([1]);
  expect([migration.isOffered, ends]).toEqual([false, ['done']]);
  expect(calls.filter((call) => call.startsWith('POST'))).toHaveLength(1);
});

test.each([
  ['succeeds', 'only a gateway has answered', httpStatusFailure(504)],
  ['fails', 'the cloud has refused, since another phone was first', httpStatusFailure(400)],
])('starting a migration %s if %s, and it is followed', async (expected, _, failure) => {
  const answers: Record<string, Json | Error> = { 'GET /systems': { systems, widgets: false }, 'POST ': failure };
  const { migration, ends } = begin('widgets', answers);
  await migration.load();
  answers['GET /systems'] = { systems, widgets: true };
  answers['GET /tasks'] = tasks('completed');
  const outcome = migration.begin([1]).then(
    () => 'succeeds',
    () => 'fails',
  );
  expect([await outcome, ends]).toEqual([expected, ['done']]);
});

test.each([
  ['once the cloud can be reached', new ConnectionFailure('Gone'), true],
  ['once the cloud works again', httpStatusFailure(500), true],
  ['never after a refusal', httpStatusFailure(404), false],
])('after a failed load, the migration is offered %s', async (_when, failure, isOffered) => {
  vi.useFakeTimers();
  const answers: Record<string, Json | Error> = { 'GET /systems': failure };
  const { migration, calls } = begin('widgets', answers);
  await migration.load();
  expect([migration.isLoaded, migration.isOffered]).toEqual([true, false]);
  answers['GET /systems'] = { systems, widgets: false };
  await vi.advanceTimersByTimeAsync(60_000);
  expect([migration.isOffered, calls.length]).toEqual([isOffered, isOffered ? 2 : 1]);
  vi.useRealTimers();
});

test('only the migration of shared access can be declined, and only for good', async () => {
  const { migration, calls } = begin('sharing', {
    'GET /systems': { systems, sharing: false },
    'GET /tasks': tasks('failed'),
    'GET /alerts': [{ id: 1 }],
    'POST /decline': {},
  });
  await migration.load();
  expect(migration.hasErrors).toBe(true);
  await migration.decline();
  expect(calls.at(-1)).toBe('POST /decline');
  expect([migration.isOffered, migration.hasErrors, migration.systems]).toEqual([false, false, []]);
  await expect(begin('widgets', {}).migration.decline()).rejects.toThrow('This migration cannot be declined');
});

test.each([
  ['succeeds', 'only the response was lost', new ConnectionFailure('Gone')],
  ['succeeds', 'only a gateway has answered', httpStatusFailure(504)],
  ['fails', 'another phone has moved the access', httpStatusFailure(400)],
])('declining a migration %s if %s, and it is no longer offered', async (expected, _, failure) => {
  const answers: Record<string, Json | Error> = {
    'GET /systems': { systems, sharing: false },
    'POST /decline': failure,
  };
  const { migration } = begin('sharing', answers);
  const decline = () =>
    migration.decline().then(
      () => 'succeeds',
      () => 'fails',
    );
  await migration.load();
  expect([await decline(), migration.isOffered]).toEqual(['fails', true]);
  answers['GET /systems'] = { systems, sharing: true };
  expect([await decline(), migration.isOffered]).toEqual([expected, false]);
});
