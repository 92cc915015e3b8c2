import uPlot from 'uplot';
import type { ChartPoint } from '../../core/charts/series';
import type { PlotLine } from './TimePlot';

export interface PlotData {
  /** The common times, then each line's values; a null breaks the line. */
  table: uPlot.AlignedData;
  /** For each line the indexes of single readings, which need dots since no stroke shows them. */
  singleReadings: number[][];
}

/** uPlot's `NULL_EXPAND`: a gap reaches to the line's next value, over times when only other lines have any. */
const expandNulls = 2;

export function plotDataOf(lines: readonly PlotLine[], from: number, to: number): PlotData {
  const tables = lines.map(tableOf);
  const modes = tables.map((table) => table.map(() => expandNulls));
  const [times = [], ...values] = tables.length ? uPlot.join(tables, modes) : [];
  if (!times.length)
    return { table: [[from, to], ...values.map(() => [null, null])], singleReadings: lines.map(() => []) };
  const commonTimes = times as number[];
  return {
    table: [commonTimes, ...values],
    singleReadings: lines.map(({ points }) => singleReadingsOf(points, commonTimes)),
  };
}

function tableOf({ points, isStepped, hasBand }: PlotLine): uPlot.AlignedData {
  const drawnPoints = isStepped
    ? points.flatMap((point, index) => heldUntil(point, points[index - 1]))
    : points.map((point, index) => endBeforeStep(point, points[index + 1]));
  const read = (name: 'value' | 'min' | 'max') => drawnPoints.map((point) => point[name] ?? null);
  const times = drawnPoints.map(({ time }) => time);
  return hasBand ? [times, read('max'), read('min'), read('value')] : [times, read('value')];
}

/** Moves the first of two readings at one moment back by 1 ms. uPlot would drop it and draw a slope, not a step. */
const endBeforeStep = (point: ChartPoint, next: ChartPoint | undefined): ChartPoint =>
  next?.time === point.time ? { ...point, time: point.time - 1 } : point;

/** Extends a state to the start of the gap after it. */
function heldUntil(point: ChartPoint, before: ChartPoint | undefined): ChartPoint[] {
  const isEnd = point.value === undefined && before?.value !== undefined;
  return isEnd ? [{ ...before, time: point.time }, { time: point.time + 1 }] : [point];
}

function singleReadingsOf(points: readonly ChartPoint[], commonTimes: readonly number[]): number[] {
  const singleTimes = new Set(points.filter((_, index) => isSingleReading(points, index)).map(({ time }) => time));
  return singleTimes.size ? commonTimes.flatMap((time, index) => (singleTimes.has(time) ? index : [])) : [];
}

const isSingleReading = (points: readonly ChartPoint[], index: number) =>
  points[index]!.value !== undefined &&
  points[index - 1]?.value === undefined &&
  points[index + 1]?.value === undefined;
