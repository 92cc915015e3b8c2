import { expect, test } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { objectGraph } from '../catalog/binding/graph';
import { openTestObject } from '../catalog/binding/testObject';
import { parseRule } from '../catalog/conditions';
import type { StatusBand } from '../catalog/graphs';
import type { Json, JsonMap } from '../json/json';
import { ChartChoices } from '../settings/chartChoices';
import type { ChartLines } from './chart';
import { Charts } from './charts';
import { liveChart } from './liveHistory';
import { periodChart } from './periodHistory';

const graph: JsonMap = {
  bands: [{ line: 1, caption: 'one' }],
  panels: [
    {
      unit: '°C',
      precision: 1,
      series: [
        { line: 2, caption: 'many' },
        { line: 3, caption: 'few', setpoint: true },
      ],
    },
    {
      unit: 'bar',
      series: [
        { line: 4, caption: 'one', color: 'black' },
        { line: 5, caption: 'many', band: true },
      ],
    },
  ],
};
const minute = { time: { begin: 600, end: 1200 }, step: 60 };
const flat = (value: number): JsonMap => ({ intervals: { types: [1, 1], avg: [value, value] } });
const lane = (...statuses: number[]): JsonMap => ({
  intervals: { time: statuses.map((_, index) => (index ? 5 : 0)), types: statuses.map(() => 1), statuses },
});

function start(graphs: Json = {}) {
  const { object } = openTestObject({ graph });
  const preferences = memoryPreferences();
  const makeCharts = () =>
    new Charts({
      newCabinet: { v3Call: async () => ({ ...minute, graphs }) },
      streams: {} as never,
      chartChoices: new ChartChoices(preferences),
    });
  return { object, charts: makeCharts(), makeCharts };
}

test('all charts of an object hide the same lines, also after a restart', async () => {
  const { object, charts, makeCharts } = start({ 5: { 4: flat(150) } });
  const history = periodChart(charts, object);
  await history.load();
  expect(history.valueLines).toEqual([2, 3, 4]);
  history.toggle(4);
  history.toggle(2);
  // A hidden temperature keeps its axis.
  expect(history.valueLines).toEqual([2, 3]);
  expect(history.legendAt()).toMatchObject([{ line: 4, text: '2', unit: 'bar', isHidden: true }]);
  expect(liveChart(charts, object).hidden).toEqual(new Set([2, 4]));
  const later = periodChart(makeCharts(), object);
  await expect.poll(() => later.hidden).toEqual(new Set([2, 4]));
});

test('a lane hidden by its rule reappears once the rule holds, whatever the user has hidden meanwhile', () => {
  const { object, charts } = start();
  const known = objectGraph(object)!;
  const shownWhen = parseRule({ rules: [{ path: 'state.on', in: [true] }] });
  const series = new Map(known.series).set(1, { ...(known.series.get(1) as StatusBand), shownWhen });
  const history = periodChart(charts, object, { kind: 'sensors', graph: { ...known, series }, sources: new Map() });
  history.toggle(4);
  expect(history.hidden).toEqual(new Set([4, 1]));
  object.applySnapshot({ state: { on: true } });
  expect(history.hidden).toEqual(new Set([4]));
});

test('the main line has the colour of the state that held at each moment', async () => {
  const { object, charts } = start({ 5: { 1: lane(0, 7), 2: flat(2000) } });
  const history = periodChart(charts, object);
  await history.load();
  expect(history.shadeOf(2, false)).toMatchObject({ code: 7 });
  expect([700, 950, 5000].map((second) => history.shadeOverTime(2)!(1000 * second))).toMatchObject([
    { code: 0 },
    { code: 7 },
    undefined,
  ] as never);
  expect(history.shadeOverTime(3)).toBeUndefined();
  expect([false, true].map((isDark) => history.shadeOf(4, isDark).colour)).toEqual(['#182029', '#E5ECF1']);
});

test('the notable lanes leave out sensors without a problem', async () => {
  const { object, charts } = start({ 5: { 1: lane(7) }, 8: { 1: lane(7, 7) }, 9: { 1: lane(7, 0) } });
  const sensors = [object, ...[8, 9].map((id) => openTestObject({ graph }, { id }).object)];
  const band = objectGraph(object)!.series.get(1)!;
  const lines: ChartLines = {
    kind: 'sensors',
    graph: { isView: false, axes: new Map(), series: new Map([1, 2, 3].map((id) => [id, band])), order: [1, 2, 3] },
    sources: new Map(sensors.map((sensor, index) => [index + 1, { object: sensor, line: 1 }])),
  };
  const history = periodChart(charts, object, lines);
  await history.load();
  expect(history.stateLines()).toEqual([1, 2, 3]);
  expect(history.stateLines(true)).toEqual([1, 3]);
  expect([history.hasForeignLanes, periodChart(charts, object).hasForeignLanes]).toEqual([true, false]);
});
