import uPlot from 'uplot';
import type { ChartPoint } from '../../core/charts/series';
import type { PlotLine } from './TimePlot';

/** What uPlot draws. */
export interface PlotData {
  /** Each line over the times of all; a null breaks it. */
  table: uPlot.AlignedData;
  /** For each line the places of readings that stand alone, which no stroke would show. */
  lonely: number[][];
}

/** To the next value uPlot leaves out what lies between, also where only other lines have readings. */
const wholeGap = 2;

export function plotDataOf(lines: readonly PlotLine[], from: number, to: number): PlotData {
  const tables = lines.map(tableOf);
  const modes = tables.map((table) => table.map(() => wholeGap));
  const [times = [], ...values] = tables.length ? uPlot.join(tables, modes) : [];
  if (!times.length) return { table: [[from, to], ...values.map(() => [null, null])], lonely: lines.map(() => []) };
  const lonely = lines.map(({ points }) => {
    const alone = new Set(points.filter((_, index) => isAlone(points, index)).map(({ time }) => time));
    return alone.size ? Array.from(times).flatMap((time, index) => (alone.has(time!) ? index : [])) : [];
  });
  return { table: [times as number[], ...values], lonely };
}

function tableOf({ points, isStepped, hasBand }: PlotLine): uPlot.AlignedData {
  const drawn = isStepped
    ? points.flatMap((point, index) => heldUntil(point, points[index - 1]))
    : points.map((point, index) => upToChange(point, points[index + 1]));
  const read = (name: 'value' | 'min' | 'max') => drawn.map((point) => point[name] ?? null);
  const times = drawn.map(({ time }) => time);
  return hasBand ? [times, read('max'), read('min'), read('value')] : [times, read('value')];
}

/** Of two readings at one moment uPlot would keep only the later one, and lean the line towards it. */
const upToChange = (point: ChartPoint, next: ChartPoint | undefined): ChartPoint =>
  next?.time === point.time ? { ...point, time: point.time - 1 } : point;

/** A state holds until the moment from which nothing is known. */
function heldUntil(point: ChartPoint, before: ChartPoint | undefined): ChartPoint[] {
  const isEnd = point.value === undefined && before?.value !== undefined;
  return isEnd ? [{ ...before, time: point.time }, { time: point.time + 1 }] : [point];
}

const isAlone = (points: readonly ChartPoint[], index: number) =>
  points[index]!.value !== undefined &&
  points[index - 1]?.value === undefined &&
  points[index + 1]?.value === undefined;
