import { expect, test } from 'vitest';
import { openTestObject } from '../../core/catalog/binding/testObject';
import type { Chart, ChartLines } from '../../core/charts/chart';
import { Charts } from '../../core/charts/charts';
import { periodChart } from '../../core/charts/periodHistory';
import type { JsonMap } from '../../core/json/json';
import { ChartChoices } from '../../core/settings/chartChoices';
import { memoryPreferences } from '../../platform/preferences';
import { ChartOptions } from './chartOptions';
import { ChartView } from './chartView';
import { shareText } from './StateSummary';

const line = (id: number, more: JsonMap = {}) => ({ line: id, caption: 'one', ...more });
const graph: JsonMap = {
  bands: [line(1)],
  panels: [
    { unit: '°C', precision: 1, series: [line(2), line(3, { setpoint: true, step: true })] },
    { unit: 'bar', precision: 1, series: [line(4, { color: 'brown' })] },
    { unit: '%', series: [line(5, { band: true })] },
  ],
};
const flat = (...avg: number[]): JsonMap => ({
  intervals: { types: avg.map(() => 1), avg, min: avg, max: avg.map((value) => 2 * value) },
});

async function load(change: (chart: Chart) => ChartLines | undefined = () => undefined) {
  const { object } = openTestObject({ graph });
  const charts = new Charts({
    newCabinet: {
      v3Call: async (_: string, __: string, { raraz }: JsonMap) => ({
        time: { begin: Number(raraz) + 60, end: Number(raraz) + 180 },
        step: 60,
        graphs: {
          5: {
            1: { intervals: { time: [0, 60], types: [1, 1], statuses: [7, 8] } },
            2: flat(1830, 2390),
            3: flat(4000, 4000),
            4: flat(150, 160),
            5: flat(1000, 4000),
          },
        },
      }),
    },
    chartChoices: new ChartChoices(memoryPreferences()),
  } as never);
  const chart = periodChart(charts, object, change(periodChart(charts, object)));
  await chart.load();
  const options = new ChartOptions();
  return { chart, options, view: new ChartView(chart, options, { isDark: false }) };
}

test('temperatures are in the upper pane, other values in the lower one with aligned scales', async () => {
  const { chart, view, options } = await load();
  const shownScales = () => view.plot.scales.map(({ pane, min, max, step, unit }) => [pane, min, max, step, unit]);
  expect(shownScales()).toEqual([
    [0, 10, 50, 10, '°C'],
    [1, 1.45, 1.65, 0.05, 'bar'],
    [1, -50, 150, 50, '%'],
  ]);
  expect(view.plot.lines.map(({ scale, isDashed, colourAt }) => [scale, isDashed, !!colourAt])).toEqual([
    [0, false, true],
    [0, true, false],
    [1, false, false],
    [2, false, false],
  ]);
  const extremes = view.plot.scales.map((scale) => scale.extremes?.map(({ label }) => label));
  expect(extremes).toEqual([['40,0', '18,3'], undefined, undefined]);
  options.toggle('hasBand');
  options.toggle('hasAverage');
  expect(view.plot.lines.map(({ hasBand }) => hasBand)).toEqual([false, false, false, true]);
  expect(view.plot.lines[0]!.average).toMatchObject({ value: 21.1, label: expect.stringMatching(/ 21,1 °C$/) });

  // The axis of hidden temperatures stays, those of other hidden lines disappear.
  for (const id of [2, 3, 4]) chart.toggle(id);
  expect(shownScales()).toEqual([
    [0, 0, 100, 20, '°C'],
    [1, 0, 100, 50, '%'],
  ]);
  expect(view.plot.lines).toHaveLength(1);
});

test('on a board all lines share one pane and keep their colours', async () => {
  const { view } = await load((own) => ({
    kind: 'board',
    graph: own.graph,
    sources: new Map(own.graph.order.map((id) => [id, { object: own.object, line: id }])),
  }));
  expect(view.plot.scales.map(({ pane }) => pane)).toEqual([0, 0, 0]);
  expect(view.plot.lines.every(({ colourAt }) => !colourAt)).toBe(true);
});

test('a short alarm is wide enough to be seen above the other states of its lane', () => {
  const times = [-9, 100_000, 100_010, 299_990, 300_000];
  const chart = {
    from: 0,
    to: 300_000,
    spans: () => times.slice(1).map((to, at) => ({ from: times[at], to, tone: at % 2 ? 'danger' : 'success' })),
    statusOf: (_line: number, span: object) => span,
  };
  const view = new ChartView(chart as never, new ChartOptions(), { isDark: false });
  const spans = () => view.laneSpans(1).map(({ from, to }) => [from, to]);
  expect(spans()).toEqual([
    [-9, 100_000],
    [100_010, 299_990],
    [100_000, 101_000],
    [299_000, 300_000],
  ]);
  view.zoom({ from: 0, to: 60_000 });
  expect(spans()).toEqual([[-9, 100_000]]);
});

test.each([
  [2, 3, '67%'],
  [1, 200, '<1%'],
  [0, 200, '0%'],
])('%i of %i is %s of the time', (part, whole, text) => {
  expect(shareText(part, whole)).toBe(text);
});
