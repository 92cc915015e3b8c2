import { afterEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { createCloud } from './createCloud';
import { readingPath } from './oldChartLines';
import { makeClient } from './testClient';

const noon = Date.UTC(2026, 0, 14, 9);
const seconds = noon / 1000;
const livingRoom = 33;
const lamp = 602;
const graphs = JSON.stringify([
  { object_id: livingRoom, index: ['1', '2'] },
  { object_id: lamp, index: ['1'] },
]);
const queryFor = (params: Record<string, string>) =>
  String(new URLSearchParams({ timezone: '-180', graphs, ...params }));
const yesterday = queryFor({ raraz: String(seconds - 24 * 3600), end: String(seconds) });

afterEach(() => vi.useRealTimers());

async function start() {
  vi.useFakeTimers({ now: noon });
  const client = makeClient('my');
  const read = async (query: string) => {
    const response = await client.request('GET', `graphs?${query}`);
    return { status: response.status, answer: (await response.json()) as JsonMap };
  };
  const block = (answer: JsonMap, id: number, line: number) =>
    readJsonPath(['graphs', String(id), String(line), 'intervals'], answer, 'map') as Record<string, number[]>;
  return { ...client, read, block };
}

test('a day of history ends with the current value, and has an hour without data', async () => {
  const { home, read, block } = await start();
  const { answer } = await read(yesterday);
  expect([answer.time, answer.step]).toEqual([{ begin: seconds - 24 * 3600, end: seconds }, 60]);
  const { types, avg, min, max } = block(answer, livingRoom, 2);
  expect(types!.length).toBe(24 * 60);
  expect(types!.filter((type) => type === 0).length).toBe(60);
  expect(avg!.length).toBe(23 * 60);
  expect(avg!.every((value, at) => min![at]! <= value && value <= max![at]!)).toBe(true);
  expect(avg!.at(-1)! / 100).toBeCloseTo(21.4, 1);

  vi.setSystemTime(noon + 60_000);
  home.set(lamp, 'state.status', 5);
  vi.setSystemTime(noon + 180_000);
  const later = await read(queryFor({ raraz: String(seconds), end: String(seconds + 180) }));
  expect(block(later.answer, lamp, 1)).toEqual({ time: [0, 1], types: [1, 1], statuses: [6, 5] });
});

test('a live chart gets the history until now, then new points', async () => {
  const { home, follow } = await start();
  const events = await follow(`sse/graphs/real_time?${queryFor({ raraz: String(seconds - 600) })}`);
  expect((await events.next())?.type).toBe('subscription-hash');
  const { type, body } = (await events.next())!;
  expect([type, body.time]).toEqual(['create', { begin: seconds - 600, end: seconds }]);
  const values = readJsonPath(['graphs', String(livingRoom), '2', 'intervals', 'values'], body, 'integers');
  expect([values?.length, values?.at(-1)]).toEqual([11, 2140]);

  home.set(lamp, 'state.status', 5);
  vi.advanceTimersByTime(3000);
  expect((await events.next())?.body).toMatchObject({
    graphs: { [lamp]: { 1: { points: [[1, seconds + 3, 5]] } } },
  });
  await events.close();
});

test.each([
  ['a missing end', { raraz: String(seconds - 60) }],
  ['an end before the beginning', { raraz: String(seconds), end: String(seconds - 60) }],
  ['times in fractions', { raraz: `${seconds - 60}.5`, end: String(seconds) }],
  ['lines as numbers', { raraz: String(seconds - 60), end: String(seconds), graphs: '[{"object_id":33,"index":[2]}]' }],
  ['an unknown parameter', { raraz: String(seconds - 60), end: String(seconds), step: '60' }],
])('%s is refused', async (_, params: Record<string, string>) => {
  const { read } = await start();
  expect((await read(queryFor(params))).status).toBe(400);
});

async function requestOld(path: string, params: JsonMap) {
  vi.useFakeTimers({ now: noon });
  const cloud = createCloud(['devices']);
  const token = cloud.signIn('otto@home.test', 'old');
  const isForm = !path.startsWith('v1/');
  const text = JSON.stringify({ token, ...params });
  const response = await cloud.fetch(
    new Request(`http://api.home.test/api/${path}`, {
      method: 'POST',
      headers: { authorization: token, ...(!isForm && { 'content-type': 'application/json' }) },
      body: isForm ? new URLSearchParams({ j: text }) : text,
    }),
  );
  return { answer: (await response.json()) as JsonMap, home: cloud.account('otto@home.test', 'old')!.oldHome };
}

/** The controller's clock is three hours ahead, and written as if it were UTC. */
const clock = noon + 3 * 3_600_000;
const anHour = { timestamp_raraz: clock - 3_600_000, timestamp_end: clock };

test('histories of the old cabinet use the controller’s clock', async () => {
  const { answer, home } = await requestOld('v1/history/static_charts_val', {
    ...anHour,
    charts: [{ object_id: 11_001 }],
  });
  expect(home.get(11_001)?.system_time).toBe(clock);
  const [chart] = readJsonPath(['11001', 'charts'], answer, 'list') as JsonMap[];
  const points = readJsonPath(['chart', 'points'], chart, 'list') as JsonMap[];
  expect([points.length, points[0]?.timestamp, points.at(-1)?.timestamp]).toEqual([61, clock - 3_600_000, clock]);
  expect(points.at(-1)).toMatchObject({
    type: 4,
    fake: false,
    value: readJsonPath(readingPath.split('.'), home.get(11_001), 'number'),
  });
});

test.each<[string, JsonMap]>([
  ['v1/history/static_charts_val', { ...anHour, charts: [{ object_id: '11001' }] }],
  ['history/charts', { ...anHour, charts: [{ object_id: 11_001 }] }],
  ['history/charts', { charts: [{ object_id: '11001' }], timestamp_end: clock }],
  ['history/chart_value_data', { ...anHour, object_id: '11001', scale: 3 }],
  ['v1/task/counter_expenses', { object_id: 11_001, period: 60 }],
])('%s refuses %j', async (path, params) => {
  expect((await requestOld(path, params)).answer.success).toBe(false);
});
