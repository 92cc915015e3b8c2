import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Foreground } from '../api/foreground';
import { openTestObject } from '../catalog/binding/testObject';
import type { JsonMap } from '../json/json';
import type { StreamListener, StreamOptions } from '../realtime/eventStream';
import { setTimezone } from '../texts/displayTime';
import { LiveGraphs } from './liveGraphs';
import { LiveHistory, type LiveSelection } from './liveHistory';
import { LiveLine } from './liveLine';
import type { StateSpan } from './series';

const lifecycle = observable({ isActive: true });
const foreground = new Foreground(lifecycle);
const noon = Date.UTC(2026, 0, 10, 12) / 1000;
const at = (minutes: number) => noon + 60 * minutes;
const hour = 3_600_000;
const graph = {
  bands: [{ line: 1, caption: 'one' }],
  panels: [{ unit: '°C', series: [{ line: 2, caption: 'many' }] }],
};

beforeEach(() => void vi.useFakeTimers({ now: 1000 * noon }));
afterEach(() => {
  vi.useRealTimers();
  setTimezone(undefined);
});

const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** The test sends the streams' events. */
function startGraphs() {
  const opened: { query: JsonMap; isStopped: boolean; isLost: boolean; tell(type: string, data: unknown): void }[] = [];
  const open = (_path: string, { query = {} }: StreamOptions = {}) => {
    let listener: StreamListener;
    const stream = {
      query,
      isStopped: false,
      isLost: false,
      follow: (given: StreamListener) => (listener = given),
      stop: () => (stream.isStopped = true),
      tell: (type: string, data: unknown) =>
        listener.event({ id: undefined, type, data: typeof data === 'string' ? data : JSON.stringify(data) }),
    };
    opened.push(stream);
    return stream as never;
  };
  return { graphs: new LiveGraphs({ open }), opened };
}

function startChart(json?: JsonMap, only?: LiveSelection, config?: JsonMap) {
  const { graphs, opened } = startGraphs();
  const { object } = openTestObject(
    { graph, value: { unit: '°C' }, statusesWithValue: [7], ...config },
    { state: { status: 7, value: 22.5 }, ...json },
  );
  return { graphs, opened, object, chart: new LiveHistory(graphs, object, only) };
}

const before = { time: { begin: at(-90), end: at(-1) } };
const states = { intervals: { time: [0, 1800], types: [1, 1], statuses: [6, 7] } };
const values = { intervals: { time: [0, 60, 60], types: [1, 0, 1], values: [2000, 2100] } };

test('a chart follows its lines and ends with the current value of the object', async () => {
  const { chart, opened } = startChart();
  chart.open(foreground);
  expect(chart.state).toBe('loading');
  await wait(300);
  expect({ ...opened[0]!.query }).toEqual({
    raraz: String(at(-90)),
    timezone: String(new Date().getTimezoneOffset()),
    graphs: '[{"object_id":5,"index":["1","2"]}]',
  });
  opened[0]!.tell('create', { ...before, graphs: { 5: { 1: states, 2: values, 3: values }, 8: { 1: states } } });
  expect(chart.state).toBe('loaded');
  await wait(1000);
  expect(chart.points(2).map(({ time, value }) => [time / 1000 - at(-90), value])).toEqual([
    [0, 20],
    [60, undefined],
    [120, 21],
    [5401, 22.5],
  ]);
  expect(chart.spans(1)).toMatchObject([
    { state: 6, from: 1000 * at(-90), to: 1000 * at(-60) },
    { state: 7, to: chart.to },
  ]);

  opened[0]!.tell('update', 'no JSON');
  opened[0]!.tell('update', { graphs: { 5: { 2: { points: [[1, noon + 1, 2300], ['?'], [3, noon + 2, 99]] } } } });
  expect(chart.points(2).slice(-2)).toEqual([{ time: 1000 * (noon + 1), value: 23 }, { time: 1000 * (noon + 2) }]);
});

test.each([
  ['object', 0, false],
  ['cloud', 7, true],
])('no live value is made up without a connection to the %s', async (_, status, isLost) => {
  const { chart, opened } = startChart({ state: { status, value: 22.5 } });
  chart.open(foreground);
  await wait(300);
  opened[0]!.tell('create', { ...before, graphs: { 5: { 2: values } } });
  opened[0]!.isLost = isLost;
  await wait(1000);
  expect(chart.points(2)).toHaveLength(3);
});

test('a chart ends at the current time, even if the phone’s clock is slow and a controller’s is wrong', async () => {
  vi.setSystemTime(1000 * at(-180));
  const { chart, opened } = startChart();
  chart.open(foreground);
  await wait(300);
  opened[0]!.tell('create', { time: { begin: at(-90), end: noon }, graphs: { 5: { 1: states, 2: values } } });
  await wait(700);
  const now = 1000 * noon + 700;
  expect([chart.from, chart.to]).toEqual([now - hour, now]);
  expect(chart.spans(1).at(-1)).toMatchObject({ state: 7, to: now });
  expect(chart.points(2).at(-1)).toEqual({ time: now, value: 22.5 });
  opened[0]!.tell('update', { graphs: { 5: { 2: { points: [[1, at(525_600), 2300]] } } } });
  await wait(60_000);
  expect(chart.to).toBe(now + 60_000);
  // The chart stands still in the background.
  runInAction(() => (lifecycle.isActive = false));
  await wait(60_000);
  expect(chart.to).toBe(now + 60_000);
  runInAction(() => (lifecycle.isActive = true));
  // The phone's clock is corrected.
  vi.setSystemTime(now + 120_000);
  await wait(1000);
  expect(chart.to).toBe(now + 121_000);
});

test.each([
  ['in another unit', { value: { unit: 'kWh' } }],
  ['in a state without readings', { statusesWithValue: [8] }],
])('an object’s value %s isn’t added to the line', async (_, config) => {
  const { chart, opened } = startChart({}, undefined, config);
  chart.open(foreground);
  await wait(300);
  opened[0]!.tell('create', { ...before, graphs: { 5: { 2: values } } });
  await wait(1000);
  expect(chart.points(2).at(-1)!.value).toBe(21);
});

test('all charts share one stream, which requests only the visible lines', async () => {
  const { graphs, opened, object, chart } = startChart();
  const tiles = [5, 6, 7].map((id) => {
    const { object: other } = openTestObject({ graph }, { id });
    return new LiveHistory(graphs, other, { lines: [2], window: 24 * hour });
  });
  for (const tile of tiles) tile.open(foreground);
  await wait(300);
  expect(opened).toHaveLength(1);
  expect(opened[0]!.query).toMatchObject({ raraz: String(Math.trunc((Date.now() - 24.5 * hour) / 1000)) });

  // The object's page covers the board.
  for (const tile of tiles) tile.close();
  chart.open(foreground);
  new LiveHistory(graphs, object).open(foreground);
  await wait(300);
  expect(opened.map(({ isStopped }) => isStopped)).toEqual([true, false]);
  expect(opened[1]!.query).toMatchObject({ graphs: '[{"object_id":5,"index":["1","2"]}]' });
  expect(Number(opened[1]!.query.raraz)).toBeGreaterThan(noon - 2 * 3600);

  setTimezone(5);
  await wait(300);
  expect(opened[2]!.query.timezone).toBe('-300');
});

test('a tile has its whole day again when its board comes back', async () => {
  const { graphs, opened, object, chart } = startChart();
  const tile = new LiveHistory(graphs, object, { lines: [2], window: 24 * hour });
  const tell = async (hours: number) => {
    await wait(300);
    const time = { begin: at(-60 * hours), end: noon };
    opened.at(-1)!.tell('create', { time, graphs: { 5: { 2: { ...values } } } });
  };
  tile.open(foreground);
  await tell(24);
  tile.close();
  chart.open(foreground);
  await tell(1);
  // The chart of an hour keeps one older point, which leads its line in.
  expect(chart.points(2)[1]!.time).toBe(1000 * at(-60));
  chart.close();
  tile.open(foreground);
  expect(tile.points(2)[0]!.time).toBe(1000 * at(-24 * 60));
  await wait(300);
  expect(tile.isReady).toBe(false);
  await tell(24);
  expect(tile.isReady).toBe(true);
});

test('a chart goes on during the transition between two pages', async () => {
  const { chart, opened } = startChart();
  chart.open(foreground);
  chart.open(foreground);
  chart.close();
  await wait(300);
  expect(opened.map(({ isStopped }) => isStopped)).toEqual([false]);
  chart.close();
  await wait(300);
  expect(opened.map(({ isStopped }) => isStopped)).toEqual([true]);
});

test('a chart fails after 20 seconds without data, and can be retried', async () => {
  const { chart, opened } = startChart();
  chart.open(foreground);
  await wait(20_000);
  expect(chart.state).toBe('failed');
  chart.retry();
  expect(chart.state).toBe('loading');
  await wait(300);
  expect(opened).toHaveLength(2);
  opened[1]!.tell('create', { ...before, graphs: {} });
  expect([chart.state, chart.hasData]).toEqual(['loaded', false]);
  chart.close();
  await wait(300);
  expect(opened[1]!.isStopped).toBe(true);
});

test('single readings take precedence over blocks', () => {
  const line = new LiveLine(false);
  const reading = { points: [[1, at(-89), 2500]] };
  line.applyPayload(reading, {}, hour);
  const { points } = line;
  line.applyPayload(reading, {}, hour);
  expect(line.points).toBe(points);
  line.applyPayload(values, before.time, 2 * hour);
  expect(line.points.map(({ value }) => value)).toEqual([20, 25, 21]);

  const every = Array.from({ length: 180 }, (_, minute) => [1, at(minute - 180), 100]);
  line.applyPayload({ points: every }, {}, 1.5 * hour);
  expect(line.points).toHaveLength(91);
});

test('states go on, change and are corrected', () => {
  const line = new LiveLine(true);
  const shown = () =>
    line.spans.map(({ from, to, state }: StateSpan) =>
      [from, to].map((time) => (time / 1000 - noon) / 60).concat(state ?? -1),
    );
  const tell = (...points: number[][]) => line.applyPayload({ points }, {}, 2 * hour);
  tell([1, at(-10), 1], [1, at(-5), 1], [1, at(-3), 2]);
  expect(shown()).toEqual([
    [-10, -3, 1],
    [-3, 0, 2],
  ]);
  tell([1, at(-7), 5], [2, at(-3)], [1, at(-3), 4]);
  expect(shown()).toEqual([
    [-10, -3, 1],
    [-3, 0, 4],
  ]);
  // A block replaces the past, but leaves the newest readings.
  line.applyPayload(
    { intervals: { time: [0, 600], types: [1, 1], statuses: [8, 9] } },
    { begin: at(-30), end: at(-4) },
    2 * hour,
  );
  expect(shown()).toEqual([
    [-30, -20, 8],
    [-20, -3, 9],
    [-3, 0, 4],
  ]);
});

test('a state that is repeated for a week takes no more memory than one of two hours', () => {
  const line = new LiveLine(true);
  for (let minute = -7 * 24 * 60; minute <= 0; minute++) {
    vi.setSystemTime(1000 * at(minute));
    line.applyPayload({ points: [[1, at(minute), 7]] }, {}, 2 * hour);
  }
  expect(line.spans).toEqual([expect.objectContaining({ from: 1000 * at(-7 * 24 * 60), to: 1000 * noon })]);
  expect(line['sampleTimes'].size).toBeLessThan(2 * 60 + 2);
});
