import { observable, runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { Foreground } from '../../api/foreground';
import type { JsonMap } from '../../json/json';
import { classicProgramme } from '../../model/old/kinds';
import { parseObjectRecord } from '../../model/old/records/parse';
import type { ObjectHolder } from '../../objects/old/objectHolder';
import { loadTexts } from '../../texts/translate';
import { fetchExpenses } from './fetchExpenses';
import { OldHistory, toControllerTime } from './oldHistory';
import { valueAxis } from './picture';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const minute = 60_000;
const hour = 60 * minute;
/** Noon by the controller's clock. */
const noon = Date.UTC(2026, 2, 3, 12);

type Point = [time: number, value: number | null, more?: JsonMap];
const chart = (index: number, style: number, points: Point[]): JsonMap => ({
  index,
  chart: { style, points: points.map(([timestamp, value, more]) => ({ timestamp, value, type: 4, ...more })) },
});

/** The history of an object, with a cloud that answers as the test wants. */
function make(
  json: JsonMap,
  answer: (params: JsonMap, path: string) => JsonMap | Promise<JsonMap>,
  meter?: 'power',
  system?: ObjectHolder,
) {
  const asked: JsonMap[] = [];
  const kept: JsonMap[] = [];
  const client = {
    legacyRequest: async (path: string, { params = {} }: { params?: JsonMap } = {}) => {
      asked.push(params);
      return answer(params, path);
    },
    setMobileConfig: async (id: number, config: JsonMap) => void kept.push({ id, ...config }),
  };
  const record = parseObjectRecord({ id: 7, system_time: noon, ...json });
  const holder = { id: 7, record, channels: [], setValue: vi.fn(), reload: vi.fn() } as unknown as ObjectHolder;
  return { history: new OldHistory(client, holder, meter, system), asked, kept };
}

const boiler: JsonMap = { cloud_type: 1, mobile_config: { scale: 1 } };
const legend = (history: OldHistory, moment?: number) =>
  history.legendAt(moment).map(({ name, text }) => `${name}: ${text}`);

test('a boiler shows its lines, lanes and errors as the cloud has them', async () => {
  const { history, asked } = make(boiler, () => ({
    charts_info: {},
    success: true,
    7: {
      charts: [
        chart(9, 4, [
          [noon - hour, 0],
          [noon - minute, 1, { error: { error_description: { status: true, code: 'F28' } } }],
        ]),
        chart(1, 4, [
          [noon - hour, 0],
          [noon - 30 * minute, 2],
        ]),
        chart(5, 1, [[noon - hour, 1.8]]),
        // 255: the boiler doesn't measure the flow.
        chart(4, 1, [[noon - hour, 255]]),
        chart(2, 1, [
          [noon - hour, 41],
          [noon - 30 * minute, 32767],
          [noon - 10 * minute, 17, { type: 1 }],
        ]),
        chart(3, 1, [[noon - minute, 5, { type: 2 }]]),
        chart(6, 8, [[noon - hour, 1]]),
        chart(77, 1, [[noon, 5]]),
      ],
    },
  }));
  await history.load();
  expect(asked).toEqual([
    { charts: [{ object_id: 7 }], timestamp_end: noon, timestamp_raraz: noon - hour - 15 * minute },
  ]);
  expect(legend(history)).toEqual(['Coolant: No data (E17)', 'DHW: ', 'Pressure: 1.8', ': Heating on', ': Error F28']);
  expect([20, 90].map((minutes) => legend(history, noon - minutes * minute)[0])).toEqual(['Coolant: -', 'Coolant: ']);
  const { lines, scales, strips } = history.picture!;
  expect(lines.map(({ points }) => points.map(({ value }) => value))).toEqual([
    [41, undefined, undefined],
    [undefined],
    [1.8],
  ]);
  expect(scales.map(({ unit }) => unit)).toEqual([undefined, 'bar']);
  expect(strips).toMatchObject([
    { low: 0.04, spans: [{ from: noon - 30 * minute, to: noon }] },
    { low: 0, spans: [{ from: noon - minute, to: noon }] },
  ]);

  history.toggle('7-2');
  expect(history.picture!.lines).toHaveLength(1);
  await history.load();
  expect(history.picture!.lines).toHaveLength(1);
});

/** An answer with a reading every five minutes. */
function steadyAnswer({ timestamp_raraz: from, timestamp_end: to }: JsonMap): JsonMap {
  const points: Point[] = [];
  for (let time = Number(from); time <= Number(to); time += 5 * minute) points.push([time, 40]);
  return { 7: { charts: [chart(2, 1, points)] } };
}

test('earlier data double the time without a gap, also after a failure', async () => {
  let isDown = false;
  const { history, asked } = make(boiler, (params) => {
    if (isDown) throw new Error('down');
    return steadyAnswer(params);
  });
  await history.load();
  await history.loadEarlier();
  isDown = true;
  await expect(history.loadEarlier()).rejects.toThrow('down');
  isDown = false;
  await history.loadEarlier();
  await history.loadEarlier();
  expect([history.from, history.to]).toEqual([noon - 8 * hour, noon]);
  expect(asked.map(({ timestamp_end: to }) => (noon - Number(to)) / hour)).toEqual([0, 1, 2, 2, 4]);
  const times = history.picture!.lines[0]!.points.map(({ time }) => time);
  expect(times[0]).toBeLessThanOrEqual(history.from);
  expect(new Set(times.slice(1).map((time, index) => time - times[index]!))).toEqual(new Set([5 * minute]));
});

test('earlier data join without a gap even if new readings arrive first', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let respond = () => {};
  const late = new Promise<void>((resolve) => (respond = resolve));
  const { history } = make(boiler, async (params) => {
    if (params.timestamp_end === noon - hour) await late;
    return steadyAnswer(params);
  });
  await history.load();
  const earlier = history.loadEarlier();
  const record = parseObjectRecord({ id: 7, ...boiler, system_time: noon + 30 * minute });
  Object.assign(history.holder, { record });
  onTestFinished(history.follow(new Foreground({ isActive: true })));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(history.to).toBe(noon + 30 * minute);
  respond();
  await earlier;
  const times = history.picture!.lines[0]!.points.map(({ time }) => time);
  expect(new Set(times.slice(1).map((time, index) => time - times[index]!))).toEqual(new Set([5 * minute]));
});

test('a refresh adds new readings and new lines; a failed one changes nothing', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const json: JsonMap = { ...boiler };
  const answers: (JsonMap[] | undefined)[] = [
    [
      chart(2, 1, [
        [noon - 5 * minute, 40],
        [noon, 40, { fake: true }],
      ]),
    ],
    undefined,
    [
      chart(2, 1, [
        [noon - 5 * minute, 40],
        [noon + minute, 42],
      ]),
      chart(3, 1, [[noon + minute, 50]]),
    ],
  ];
  const { history, asked } = make(json, () => {
    const charts = answers.shift();
    if (!charts) throw new Error('down');
    return { 7: { charts } };
  });
  await history.load();
  const lifecycle = observable({ isActive: true });
  const stop = history.follow(new Foreground(lifecycle));
  await vi.advanceTimersByTimeAsync(10_000);
  runInAction(() => (lifecycle.isActive = false));
  await vi.advanceTimersByTimeAsync(60_000);
  expect([history.state, legend(history), asked.length]).toEqual(['loaded', ['Coolant: 40.0'], 2]);
  // The phone's clock was fast and is corrected.
  vi.setSystemTime(Date.now() - hour);
  runInAction(() => (lifecycle.isActive = true));
  await vi.advanceTimersByTimeAsync(0);
  expect(legend(history)).toEqual(['Coolant: 42.0', 'DHW: 50.0']);
  expect(history.picture!.lines[0]!.points.map(({ value }) => value)).toEqual([40, 42]);
  expect(asked.at(-1)!.timestamp_raraz).toBe(noon - 20 * minute);
  stop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toHaveLength(3);
});

test('a chart left open overnight ends at the controller’s current time in the morning', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { history, asked } = make(boiler, () => ({}));
  await history.load();
  vi.mocked(history.holder.reload).mockImplementation(async () => {
    const record = parseObjectRecord({ id: 7, ...boiler, system_time: noon + 20 * hour });
    return Object.assign(history.holder, { record }).record;
  });
  vi.setSystemTime(Date.now() + 20 * hour);
  onTestFinished(history.follow(new Foreground({ isActive: true })));
  await vi.advanceTimersByTimeAsync(0);
  expect(asked.map(({ timestamp_end: end }) => end)).toEqual([noon, noon + 20 * hour]);
  expect(history.to).toBe(noon + 20 * hour);
  // The clock is set back.
  Object.assign(history.holder, { record: parseObjectRecord({ id: 7, ...boiler, system_time: noon + 19 * hour }) });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(history.to).toBe(noon + 19 * hour);
});

test('when a thermostat’s floor joins, the whole time is reloaded with it', async () => {
  const { history, asked } = make({ cloud_type: 1892, info: { channel_index: 1 } }, () => ({}));
  const channels = observable.array([history.holder], { deep: false });
  Object.assign(history.holder, { channels });
  await history.load();
  onTestFinished(history.follow(new Foreground({ isActive: true })));
  runInAction(() => channels.push({ id: 8 } as ObjectHolder));
  const [first] = asked;
  expect(asked).toEqual([first, { ...first, charts: [{ object_id: 7 }, { object_id: 8 }] }]);
});

test('of two times chosen in quick succession the later one is shown, and the period is remembered', async () => {
  const waiting: (() => void)[] = [];
  const { history, kept } = make(
    boiler,
    ({ timestamp_raraz: from }) =>
      new Promise((resolve) =>
        waiting.push(() => resolve({ 7: { charts: [chart(2, 1, [[Number(from), Number(from)]])] } })),
      ),
  );
  const first = history.loadTime({ scale: 3 });
  const days = { from: new Date(2026, 2, 1), to: new Date(2026, 2, 2, 23, 59, 59) };
  const second = history.loadTime(days);
  waiting[1]!();
  await second;
  waiting[0]!();
  await first;
  expect([history.from, history.to]).toEqual([Date.UTC(2026, 2, 1), Date.UTC(2026, 2, 2, 23, 59, 59)]);
  expect(kept).toEqual([{ id: 7, scale: 3 }]);
});

test('a relay fills the plot while it is on; a contact shows the names of its states', async () => {
  const samples =
    (...values: JsonMap[]) =>
    () => ({ success: true, 7: { charts: [{ index: 1, values }] } });
  const relay = make(
    { cloud_type: 7041, config: { name: 'Pump' } },
    samples({ timestamp: noon - minute, value: 0, state: 30 }, { timestamp: noon - 5 * minute, value: 1, state: 31 }),
  );
  await relay.history.load();
  expect(relay.asked[0]).toEqual({
    timestamp_raraz: noon - 20 * minute,
    timestamp_end: noon,
    charts: [{ object_id: '7' }],
  });
  expect([legend(relay.history), legend(relay.history, noon - 2 * minute)]).toEqual([['Pump: Off'], ['Pump: On']]);
  expect(relay.history.picture!.strips).toMatchObject([{ low: 0, high: 1, spans: [{ to: noon - minute }, {}] }]);

  // Controllers escape some characters of the names as HTML does.
  const config = { name: 'Gate', state_name: ['One', '&#84;wo'], colors: { cnx: '#111111FF', brk: '#222222FF' } };
  const own = { lk_settings: { state_color: { cnx: '#333333', brk: '#444444' } } };
  const contact = { info: { type: { system_type: 3001 } } };
  for (const [cloud_type, state, text, colour, more] of [
    [7041, 2, 'On', '#34C75960'],
    [7041, 254, 'Error', '#FF3B3060'],
    [7041, 255, 'No connection', undefined],
    [1441, 5, 'Two', '#0BC40B60'],
    [737, 5, 'Two', '#0BC40B60'],
    [417, 5, 'Two', '#33333360', own],
    [417, 10, 'One', '#44444460', own],
    [null, 5, 'Two', '#33333360', { ...own, info: { type: { type: 417 } } }],
    [1893, 10, 'One', '#11111160', contact],
    [1893, 9, 'Two', '#22222260', contact],
  ] as const) {
    const { history } = make({ cloud_type, config, ...more }, samples({ timestamp: noon - minute, value: 1, state }));
    await history.load();
    expect(history.legendAt()).toMatchObject([{ name: 'Gate', text }]);
    expect(history.picture!.strips[0]!.spans.map((span) => span.colour)).toEqual(colour ? [colour] : []);
  }

  const readings = [
    { state: 5, value: 0 },
    { state: 11, value: 1 },
    { state: 1, value: 0 },
    { state: 1, value: 1 },
    { state: 5, value: null },
  ].map((reading, index) => ({ timestamp: noon - (5 - index) * minute, ...reading }));
  const { history } = make({ cloud_type: 1441, config }, samples(...readings));
  await history.load();
  expect(history.legendAt()[0]!.marks).toEqual(['#0BC40B60', '#FF000060']);
  expect(history.picture!.strips[0]!.spans.map(({ from }) => (noon - from) / minute)).toEqual([5, 2]);
});

test('a GSM link has one line, whatever its number, which ends at the controller’s current time', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: noon + hour });
  onTestFinished(() => void vi.useRealTimers());
  const cases: [JsonMap, clock: number, end: number][] = [
    [{ index: 4 }, noon, noon],
    [{}, noon / 1000, noon],
    // The clock was never set: the phone's counts.
    [{}, 0, toControllerTime(new Date())],
  ];
  for (const [number, clock, end] of cases) {
    const system = { record: parseObjectRecord({ id: 3, system_time: clock }) } as ObjectHolder;
    const charts = [{ ...number, values: [{ timestamp: noon - minute, value: 71 }] }];
    const { history } = make({ cloud_type: 32774, system_time: null }, () => ({ link: { charts } }), undefined, system);
    await history.load();
    expect([legend(history), history.to]).toEqual([['GSM: 71.0%'], end]);
  }
});

test('a sample lies at its value, at an end of the scale or nowhere, by the code of its state', async () => {
  const states = [5, 11, 12, 30, 31, 255];
  const values = states.map((state, index) => ({ timestamp: noon - minute * (9 - index), value: 20 + index, state }));
  const pointsOf = async (json: JsonMap) => {
    const { history } = make(json, () => ({ 7: { charts: [{ index: 1, values }] } }));
    await history.load();
    return history.picture!.lines[0]!.points.map(({ value }) => value);
  };
  expect(await pointsOf({ cloud_type: 32774 })).toEqual([20, 0, 100, 100, 0, 25]);
  expect(await pointsOf({ cloud_type: classicProgramme })).toEqual([20, 15, 30, 15, 15, undefined]);

  const error = { error_description: { code: 'E12', common: ['a', 'b'] } };
  for (const [sample, text] of [[{ error }, 'E12\na\nb'] as const, [{ value: null }, ''] as const]) {
    const charts = [{ index: 1, values: [{ timestamp: noon, ...sample }] }];
    const { history } = make({ cloud_type: classicProgramme }, () => ({ 7: { charts } }));
    await history.load();
    expect(legend(history)).toEqual([`Target: ${text}`]);
  }
});

test('a sensor outside its limits is red, a floor never', async () => {
  const points: Point[] = [
    [noon - 3 * minute, 21],
    [noon - 2 * minute, 35, { type: 6 }],
    [noon - minute, 22, { type: 5 }],
  ];
  const coloursOf = async (json: JsonMap) => {
    const { history } = make(json, () => ({ 7: { charts: [chart(1, 1, points)] } }));
    await history.load();
    const [line] = history.picture!.lines;
    const drawn = line!.points.map((point) => line!.colourAt?.(point) ?? line!.colour);
    expect(points.map(([time]) => history.legendAt(time)[0]!.marks[0])).toEqual(drawn);
    return drawn;
  };
  expect(await coloursOf({ cloud_type: 1889 })).toEqual(['#0BC40B', '#FF0000', '#0BC40B']);
  expect(new Set(await coloursOf({ cloud_type: 1892, info: { channel_index: 2 } }))).toEqual(new Set(['#2196F3']));
});

test('a valve’s legend says that it opens, and nothing while it stands still', async () => {
  const answer = { 7: { charts: [chart(1, 4, [[noon - hour, 0]]), chart(2, 4, [[noon - hour, 1]])] } };
  const { history } = make({ cloud_type: 8 }, () => answer);
  await history.load();
  expect(history.legendAt()).toMatchObject(['', 'Opening'].map((text) => ({ name: '', text, marks: ['#007AFF96'] })));
  history.toggle('7-1');
  expect(legend(history)[0]).toBe(': Closing');
});

test('an adapter that has failed shows the error in place of its value', async () => {
  const { history } = make({ cloud_type: 1481 }, () => ({ 7: { charts: [chart(2, 4, [[noon - hour, 1]])] } }));
  await history.load();
  expect(legend(history)).toEqual(['Input: Error']);
});

test('an object without lines of its own shows what the cloud has', async () => {
  const { history, asked } = make({ cloud_type: 353 }, () => ({
    7: { charts: [chart(3, 1, [[noon - minute, 21.46]]), chart(4, 5, [[noon, 1]]), chart(1, 1, [])] },
  }));
  expect([history.isSmall, history.time]).toEqual([true, { scale: 1 }]);
  await history.load();
  expect(asked[0]!.timestamp_raraz).toBe(noon - hour);
  expect(legend(history)).toEqual(['Value 3: 21.5°']);
});

test('a small card has a scale of its own, and shows two weeks at most', async () => {
  const points: Point[] = [
    [noon - hour, 0],
    [noon, 24],
  ];
  const state = { type: 7 };
  const states: Point[] = [[noon - hour, 1, state]];
  const { history, asked } = make({ cloud_type: 353 }, () => ({
    7: { charts: [chart(1, 1, points), chart(2, 1, states), chart(3, 1, states)] },
  }));
  await history.loadTime({ scale: 6 });
  const { scales, strips } = history.picture!;
  expect(scales).toMatchObject([{ min: -6.5, max: 24 }]);
  expect(scales[0]!.grid!.map(({ label }) => label)).toEqual(['0°', '10°', '20°']);
  const lanes = strips.map(({ low, high }) => [low, high].map((height) => (height * 30.5 - 6.5).toFixed(1)));
  expect(lanes).toEqual([
    ['-2.6', '-0.6'],
    ['-5.2', '-3.2'],
  ]);
  await history.loadEarlier();
  await history.loadEarlier();
  expect(asked.map(({ timestamp_raraz: from }) => (noon - Number(from)) / 24 / hour)).toEqual([7, 14]);
});

test('the main axis has whole steps and room for the lanes', () => {
  expect([valueAxis(12, 15, 0), valueAxis(3, 17, 0), valueAxis(20, 26, 2), valueAxis(0, 12_346, 0)]).toEqual([
    { min: 12, max: 15, step: 0.5 },
    { min: 0, max: 20, step: 2.5 },
    { min: 15, max: 30, step: 2.5 },
    { min: 0, max: 14_000, step: 2000 },
  ]);
});

test('a meter tells its consumption and cost, even if the cloud sends strings', async () => {
  const legacyRequest = vi.fn(async () => ({ period_expense: 12, period_price: '3.5' }));
  expect(await fetchExpenses({ legacyRequest }, 9, 1440)).toEqual({ used: 12, cost: 3.5 });
  const params = { object_id: 9, period: 1440 };
  expect(legacyRequest).toHaveBeenCalledWith(
    'v1/task/counter_expenses',
    expect.objectContaining({ params, version: 1 }),
  );
  legacyRequest.mockResolvedValueOnce({ period_expense: 1 } as never);
  expect(await fetchExpenses({ legacyRequest }, 9, 20)).toEqual({ used: 1 });
});
