/*
 * Checks sample objects, preview cases, reported changes and the local command simulator against
 * one small catalog with a circuit type and a relay type. Each test starts with fake timers and
 * with that catalog as the running one, since sampleObject is called here without a catalog. The
 * command tests move the clock by hand to trigger reports and timeouts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../../json/json';
import { runCatalog } from '../catalog';
import { parseCatalog } from '../parseCatalog';
import { smallDocument, smallType } from '../smallDocument';
import { LocalCommands } from './localCommands';
import { previewCases } from './previewCases';
import { reportedChanges } from './reportedChanges';
import { sampleObject } from './sampleObject';

const number = (path: string) => ({ id: path, kind: 'number', path, min: 0, max: 90, step: 1 });
/**
 * The indicator "odd" is a name that samples have to ignore. Of the two number metrics,
 * "dashboard.actual" collides with a value that every circuit sample already has, and
 * "dashboard.x" doesn't.
 */
const circuit = smallType(
  '0x2009001',
  {
    statusesWithValue: [7],
    widget: { kind: 'circuit' },
    modeSelect: {
      path: 'dashboard.mode.global',
      payloadKey: 'mode',
      command: 34,
      options: [0, 1, 2].map((value) => ({ value, label: 'one' })),
    },
    indicators: ['battery', 'odd'],
    metrics: [{ path: 'dashboard.actual' }, { path: 'dashboard.x' }, { path: 'dashboard.t', text: true }],
    settings: [{ id: 'a', groups: [[number('settings.standard.setpoint.value')]] }],
  },
  { widgetPresets: [{ preset: 1, size: 1 }] },
);
/**
 * Status 5 means "on" here; the switch test below expects 6 after switching off.
 */
const relay = smallType('0x1014001', {
  switch: { onStatuses: [5], payloadKey: 'state', command: 23 },
  settings: [
    {
      id: 'a',
      groups: [[{ id: 'c', kind: 'circuits', path: 'circuits', field: 'on', circuitClass: 7 }]],
    },
  ],
});
const catalog = parseCatalog(JSON.stringify(smallDocument([circuit, relay])));

beforeEach(() => {
  vi.useFakeTimers();
  runCatalog(catalog);
});
// Restores the real clock, so that the fake one doesn't leak out of a test.
afterEach(() => vi.useRealTimers());

test('fills a sample with the values that the type shows', () => {
  // The reading 22.4 comes with status 7, the one status with a value. Metric numbers start at 10
  // and grow by 1.5: "actual" uses up 10 but keeps its 22.4, so "x" gets 11.5. The mixer sensor
  // appears because the type belongs to family 0x2009.
  expect(sampleObject(0x2009001)).toMatchObject({
    type: 0x2009001,
    name: 'one по-русски',
    state: { status: 7, value: 22.4 },
    dashboard: { mode: { global: 2, current: 2 }, actual: 22.4, x: 11.5, t: 'Текст', sensors: { coolant_mixer: 41.5 } },
    settings: { standard: { setpoint: { type: 0, value: 21 } } },
    power: { batteries: { 1: { level: 4 } } },
  });
});

test('creates cases that share no data', () => {
  const [one, other] = [previewCases(0x2009001), previewCases(0x2009001)];
  const ids = one.map(({ id }) => id);
  // The order matters for the first seven cases only. The later check just requires that some
  // further ids are present.
  expect(ids.slice(0, 7)).toEqual([
    'normal',
    'unknown-status',
    'status-0',
    'status-7',
    'empty',
    'missing-value',
    'offline',
  ]);
  expect(ids).toEqual(expect.arrayContaining(['indicator-battery-4', 'coolant-null', 'circuit-mode-2', 'value-nan']));
  // Changes the first case in place, then looks at its neighbour and at the same case from the
  // second call. Either would show 0 if they shared a dashboard.
  Object.assign(one[0]!.sample.dashboard!, { actual: 0 });
  expect([one[1]!.sample, other[0]!.sample]).toMatchObject([
    { dashboard: { actual: 22.4 } },
    { dashboard: { actual: 22.4 } },
  ]);
});

/**
 * The standard setpoint of 21.5 is what both circuit rows build on: choosing mode 2 makes it the
 * current setpoint, and a shift of 1.5 gives 21.5 + 1.5 = 23.
 */
const heating = { dashboard: { mode: { global: 2 }, setpoint: { standard: { value: 21.5 } } } };

// Columns: title, object before the command, command number, payload, and the expected pairs of
// path and value in order.
test.each<[string, JsonMap, number, JsonMap, unknown[][]]>([
  [
    'a mode',
    { type: 0x2009001, ...heating },
    34,
    { mode: 2 },
    [
      ['dashboard.mode.global', 2],
      ['dashboard.mode.current', 2],
      ['dashboard.setpoint.temporary.delta', 0],
      ['dashboard.setpoint.value', 21.5],
    ],
  ],
  [
    'a shifted setpoint',
    { type: 0x2009001, ...heating },
    44,
    { delta: 1.5 },
    [
      ['dashboard.setpoint.temporary.delta', 1.5],
      ['dashboard.setpoint.value', 23],
    ],
  ],
  ['a switch', { type: 0x1014001, state: { status: 5 } }, 23, { state: false }, [['state.status', 6]]],
  [
    'another boiler under another protocol',
    { type: 0x1014001 },
    47,
    { brand: 2, model: 1, type: 0x1024014 },
    [
      ['dashboard.boiler.brand', 2],
      ['dashboard.boiler.model', 1],
      ['type', 0x1024014],
    ],
  ],
  ['a setting', { type: 0x1014001 }, 0, { settings: { a: { b: 2 } } }, [['settings.a.b', 2]]],
])('reports the changes made by %s', (_, object, command, payload, expected) => {
  // Compares paths and values only; the next test covers the operation, key and instance.
  const changes = reportedChanges({ id: 1, ...object }, command, payload);
  expect(changes.map(({ jsonpath, value }) => [jsonpath, value])).toEqual(expected);
});

test('adds and removes members of a list of circuits', () => {
  // A null member means removal, so circuit 7 is deleted. Circuit 8 is added because the object
  // has no such member yet.
  const changes = reportedChanges({ id: 1, type: 0x1014001 }, 0, { circuits: { 7: null, 8: { on: false } } });
  expect(changes).toEqual([
    { operation: 'delete', jsonpath: 'circuits', key: '7', value: null, instance: { id: 1 } },
    { operation: 'add', jsonpath: 'circuits', key: '8', value: { on: false }, instance: { id: 1 } },
  ]);
});

/**
 * Registers object 1, switched off, and returns the live list of what it receives. push returns
 * the new length, which is at least 1, so receive always reports true.
 */
function open(commands: LocalCommands) {
  const events: string[] = [];
  commands.objects.set(1, {
    json: { id: 1, type: 0x1014001, state: { status: 6 } },
    receive: (type, body) => Boolean(events.push(`${type} ${JSON.stringify(body)}`)),
  });
  return events;
}

test('responds automatically, then reports and finishes', async () => {
  const commands = new LocalCommands({ automatic: true });
  const events = open(commands);
  expect(await commands.send(1, 23, { state: true }, 1)).toEqual({ command_id: 'catalog-1' });
  // The answer arrives first, with no events until the clock moves. After a second the new status
  // is reported, and only then is the command removed with code 0.
  expect(events).toEqual([]);
  vi.advanceTimersByTime(1000);
  expect(events).toEqual([
    'update {"updates":[{"jsonpath":"state.status","value":5,"instance":{"id":1}}]}',
    'delete {"commands":{"catalog-1":{"code":0}}}',
  ]);
  // Passing the time limit must not turn a command that was already answered into a timeout.
  vi.advanceTimersByTime(30_000);
  expect(commands.commands[0]).toMatchObject({ outcome: 0, answer: 'given' });
});

test('simulates refusals, failures and timeouts', async () => {
  const commands = new LocalCommands({ automatic: false });
  const events = open(commands);
  const sent = [1, 2, 3].map(() => commands.send(1, 23, { state: true }, 1));
  // Commands are listed in the order of sending, so each name matches the promise at the same
  // index in sent.
  const [refused, failed, silent] = commands.commands;
  commands.answer(refused!);
  commands.finish(refused!, true);
  commands.report(refused!);
  commands.answer(failed!, true);
  commands.finish(failed!);
  await expect(sent[1]).rejects.toThrow('Локальная ошибка POST');
  // The third command was never answered. After 30 seconds its promise resolves to an empty map
  // instead of rejecting, unlike the failed one.
  vi.advanceTimersByTime(30_000);
  expect(await sent[2]).toEqual({});
  expect([refused!.outcome, refused!.answer, silent!.answer]).toEqual([1, 'given', 'timedOut']);
  // All the calls above together deliver a single event to the object.
  expect(events).toHaveLength(1);
  // Object 1 is registered, but the last argument is 2 instead of 1, and the command is rejected.
  await expect(commands.send(1, 23, {}, 2)).rejects.toThrow('Object is outside this catalog');
});
