import { expect, test, vi } from 'vitest';
import type { ChartPoint } from '../../core/charts/series';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { Plot } from './plot';
import { plotDataOf } from './plotData';
import { drawScales, drawTimes, layOut } from './plotDrawing';

const line = (...values: [time: number, value?: number][]) => ({
  points: values.map(([time, value]): ChartPoint => ({ time, value })),
  scale: 0,
  colour: '#000000',
});
const minutes = Array.from({ length: 6 }, (_, minute): [number, number] => [10 * minute, minute]);

test.each([
  ['is blank from its last reading to the next', {}, [5, null, null, null, null, 7]],
  ['holds its state until nothing is known', { isStepped: true }, [5, undefined, 5, null, null, null, 7]],
])('a gap stays although other lines have readings in it: a line %s', (_, look, drawn) => {
  const lost = { ...line([0, 5], [20], [50, 7]), ...look };
  expect(plotDataOf([lost, line(...minutes)], 0, 50).table[1]).toEqual(drawn);
});

test('a line with two readings at one moment has a vertical step there, although other lines go on', () => {
  const raised = line([0, 20], [30, 20], [30, 23], [50, 23]);
  const [times, values] = plotDataOf([raised, line(...minutes)], 0, 50).table;
  const drawn = Array.from(times, (time, index) => [time, values![index]]).filter(([, value]) => value !== undefined);
  expect(drawn).toEqual([
    [0, 20],
    [29, 20],
    [30, 23],
    [50, 23],
  ]);
});

test('single readings between gaps are listed by their index in the common times', () => {
  const both = [line([0, 1], [10], [30, 2]), line(...minutes)];
  const { table, singleReadings } = plotDataOf(both, 0, 50);
  expect(singleReadings.map((places) => places.map((place) => table[0][place]))).toEqual([[0, 30], []]);
});

test('reports the visible part when a live chart moves beyond it', () => {
  vi.useFakeTimers();
  const reportedRanges: unknown[] = [];
  const plot = new Plot();
  const leave = plot.attach(document.createElement('div'));
  const show = (from: number) =>
    plot.update({ lines: [], scales: [], from, to: from + 3_600_000, onRange: (part) => reportedRanges.push(part) });
  show(0);
  plot.show({ from: 60_000, to: 660_000 });
  vi.runAllTimers();
  show(30_000);
  show(90_000);
  expect(reportedRanges).toEqual([
    { from: 60_000, to: 660_000 },
    { from: 90_000, to: 690_000 },
  ]);
  leave();
  vi.useRealTimers();
});

test('in Russian only the scales of the old cabinet have a decimal point', async () => {
  await loadTexts('ru', memoryPlatform().readAsset);
  const look = { ink: '', soft: '', line: '', surface: '', textScale: 1 };
  const scale = { min: 0, max: 1, step: 0.5, pane: 0 } as const;
  const labelsOf = (hasPoint?: boolean) => layOut([{ ...scale, hasPoint }], look).columns[0]!.labels;
  expect([labelsOf(), labelsOf(true)]).toEqual([
    ['0,0', '0,5', '1,0'],
    ['0.0', '0.5', '1.0'],
  ]);
});

test.each([1, 2])('at text size %d the times stand below the lowest label of the scale', (textScale) => {
  const look = { ink: '', soft: '', line: '', surface: '', textScale };
  const scales = [{ min: 0, max: 1, step: 0.5, pane: 0 } as const];
  const layout = layOut(scales, look);
  const heights: number[] = [];
  const pen = { fillText: (_text: string, _x: number, y: number) => heights.push(y) } as never;
  const area = { left: 40, top: 10, width: 300, height: 200 };
  drawScales(pen, area, layout, scales, look);
  const lowestLabel = Math.max(...heights.splice(0)) + layout.scaleText / 2;
  drawTimes(pen, area, { from: 0, to: 3_600_000 }, layout, look);
  expect(Math.min(...heights)).toBeGreaterThanOrEqual(lowestLabel);
});
