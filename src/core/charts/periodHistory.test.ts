import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Foreground } from '../api/foreground';
import { openTestObject } from '../catalog/binding/testObject';
import type { JsonMap } from '../json/json';
import { setTimezone } from '../texts/displayTime';
import type { ChartLines } from './chart';
import { chartPeriods, PeriodHistory } from './periodHistory';

const graph = {
  bands: [{ line: 1, caption: 'one' }],
  panels: [{ unit: '°C', precision: 1, series: [{ line: 2, caption: 'many', band: true }] }],
};
const noon = Date.UTC(2026, 0, 10, 12) / 1000;
const dayLong = chartPeriods.find(({ name }) => name === '1 day')!;

beforeEach(() => {
  vi.useFakeTimers({ now: 1000 * noon });
  setTimezone(3);
});
afterEach(() => {
  vi.useRealTimers();
  setTimezone(undefined);
});

function start(json?: JsonMap) {
  const { object } = openTestObject({ graph }, json);
  const asked: { params: JsonMap; answer(json: JsonMap): void; fail(): void }[] = [];
  const v3Call = (_path: string, _method: string, params: JsonMap = {}) =>
    new Promise<JsonMap>((answer, refuse) => asked.push({ params, answer, fail: () => refuse(new Error('gone')) }));
  const history = new PeriodHistory({ v3Call }, object);
  return { object, history, asked, v3Call };
}

const settle = () => vi.advanceTimersByTimeAsync(0);
const answer = (begin: number, end: number, states: JsonMap, values: JsonMap): JsonMap => ({
  time: { begin, end },
  step: 60,
  graphs: { 5: { 1: { intervals: states }, 2: { intervals: values } } },
});

test('asks for a day and reads values and states', async () => {
  const { history, asked } = start();
  history.setPeriod(dayLong);
  void history.load();
  const [{ params }] = asked as [(typeof asked)[0]];
  expect(params).toEqual({
    raraz: String(noon - 86_400),
    end: String(noon),
    timezone: '-180',
    graphs: '[{"object_id":5,"index":["1","2"]}]',
  });
  const begin = noon - 86_400;
  asked[0]!.answer(
    answer(
      begin,
      noon,
      { time: [0, 5, 10], types: [1, 2, 0], statuses: [4] },
      { types: [1, 0, 0, 1], avg: [2150, 2200], min: [2100], max: [2300, 2300] },
    ),
  );
  await settle();
  const at = (seconds: number) => 1000 * (begin + seconds);
  expect(history.points(2)).toEqual([
    { time: at(0), value: 21.5, min: 21, max: 23 },
    { time: at(60) },
    { time: at(180), value: 22, min: undefined, max: 23 },
  ]);
  expect(history.spans(1)).toEqual([
    { from: at(0), to: at(300), state: 4, isFrequent: false, isKnown: true },
    { from: at(300), to: at(900), state: undefined, isFrequent: true, isKnown: true },
    { from: at(900), to: 1000 * noon, state: undefined, isFrequent: false, isKnown: false },
  ]);
  expect(history).toMatchObject({ state: 'loaded', hasData: true, from: 1000 * begin, to: 1000 * noon });
  const [state, value] = history.legendAt(at(100));
  expect([state!.span?.to, state!.isFirstSpan, value!.text, value!.unit]).toEqual([at(300), true, '—', '°C']);
  expect(history.legendAt()[1]!.text).toBe('22,0');
});

test('shows the period chosen last, and keeps the drawn data when a load fails', async () => {
  const { history, asked } = start();
  const hour = (value: number) => answer(noon - 3600, noon, {}, { types: [1], avg: [value] });
  history.setPeriod(chartPeriods[0]!);
  void history.load();
  history.setPeriod(chartPeriods[1]!);
  void history.load();
  asked[1]!.answer(hour(200));
  await settle();
  asked[0]!.answer(hour(100));
  await settle();
  expect(history.points(2)[0]!.value).toBe(2);
  expect(history.to - history.from).toBe(2 * 3_600_000);

  history.setPeriod(dayLong);
  void history.load();
  asked[2]!.fail();
  await settle();
  expect(history).toMatchObject({ state: 'failed', from: 1000 * (noon - 7200) });
  expect(history.points(2)).toHaveLength(1);
  void history.load();
  asked[3]!.answer({ step: 60 });
  await settle();
  expect(history.state).toBe('failed');
});

test('a followed chart keeps ending at the current time, and keeps its data when a refresh fails', async () => {
  const { history, asked } = start();
  const lifecycle = observable({ isActive: true });
  history.setPeriod(dayLong);
  void history.load();
  onTestFinished(history.follow(new Foreground(lifecycle)));
  asked[0]!.answer(answer(noon - 86_400, noon, {}, { types: [1], avg: [100] }));
  await settle();
  runInAction(() => (lifecycle.isActive = false));
  await vi.advanceTimersByTimeAsync(9 * 3_600_000);
  expect(asked).toHaveLength(1);
  runInAction(() => (lifecycle.isActive = true));
  asked[1]!.fail();
  await settle();
  expect(history).toMatchObject({ state: 'loaded', to: 1000 * noon });
  await vi.advanceTimersByTimeAsync(300_000);
  const morning = Number(asked[2]!.params.end);
  asked[2]!.answer(answer(morning - 86_400, morning, {}, { types: [1], avg: [200] }));
  await settle();
  // The plot keeps its zoom and cursor.
  expect(history).toMatchObject({ version: 1, from: 1000 * (morning - 86_400), to: 1000 * morning });
  expect(morning - noon).toBeGreaterThanOrEqual(9 * 3600);
  // In the chart of a week, half an hour is a pixel.
  history.setPeriod(chartPeriods.at(-1)!);
  void history.load();
  asked[3]!.answer(answer(morning - 7 * 86_400, morning, {}, { types: [1], avg: [200] }));
  await vi.advanceTimersByTimeAsync(1_800_000);
  expect(asked).toHaveLength(4);
  await vi.advanceTimersByTimeAsync(300_000);
  expect(asked).toHaveLength(5);
  asked[4]!.answer(answer(morning - 7 * 86_400, morning, {}, { types: [1], avg: [200] }));
  await settle();
  // The clock was fast and is corrected.
  vi.setSystemTime(1000 * noon);
  await vi.advanceTimersByTimeAsync(300_000);
  expect(asked[5]!.params.end).toBe(String(noon + 300));
});

test('a chart that was loading while the app was away ends at the current time', async () => {
  const { history, asked } = start();
  const lifecycle = observable({ isActive: true });
  const foreground = new Foreground(lifecycle);
  history.setPeriod(dayLong);
  void history.load();
  onTestFinished(history.follow(foreground));
  runInAction(() => (lifecycle.isActive = false));
  await vi.advanceTimersByTimeAsync(9 * 3_600_000);
  runInAction(() => (lifecycle.isActive = true));
  asked[0]!.answer(answer(noon - 86_400, noon, {}, { types: [1], avg: [100] }));
  await settle();
  expect(Number(asked[1]!.params.end) - noon).toBe(9 * 3600);
});

test('puts earlier data in front', async () => {
  const { history, asked } = start();
  history.setPeriod(chartPeriods[1]!);
  void history.load();
  const on = { time: [0], types: [1], statuses: [7] };
  asked[0]!.answer(answer(noon - 7200, noon, on, { types: [0, 1], avg: [200] }));
  await settle();
  void history.loadEarlier();
  expect([asked[1]!.params.raraz, asked[1]!.params.end]).toEqual([String(noon - 10_800), String(noon - 7200)]);
  asked[1]!.answer(answer(noon - 10_800, noon - 7200, on, { types: [1, 1], avg: [100, 150] }));
  await settle();
  expect(history).toMatchObject({ period: undefined, from: 1000 * (noon - 10_800), to: 1000 * noon });
  expect(history.points(2).map(({ value }) => value)).toEqual([1, 1.5, undefined, 2]);
  // A state that held all the time is one span.
  expect(history.spans(1)).toMatchObject([{ from: 1000 * (noon - 10_800), to: 1000 * noon, state: 7 }]);
});

test('asks each object of a board for its own lines', () => {
  const { object, v3Call, asked } = start();
  const { object: other } = openTestObject({ graph }, { id: 9 });
  const line = { kind: 'line', axis: 'unit0', caption: '', color: '', conditions: [], isCorridor: false } as const;
  const value = { ...line, isStepped: false, isDashed: false };
  const lines: ChartLines = {
    kind: 'board',
    graph: { isView: false, axes: new Map(), series: new Map([1, 2, 3].map((id) => [id, value])), order: [1, 2, 3] },
    sources: new Map([
      [1, { object, line: 2 }],
      [2, { object: other, line: 2 }],
      [3, { object, line: 1 }],
    ]),
  };
  void new PeriodHistory({ v3Call }, object, lines).load();
  expect(asked[0]!.params.graphs).toBe('[{"object_id":5,"index":["2","1"]},{"object_id":9,"index":["2"]}]');
});
