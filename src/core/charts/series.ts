import type { Json } from '../json/json';

/** The cloud's types of samples with data. Other types stand for a time without any. */
export const sampleTypes = { value: 1, frequentChanges: 2 };

/** A value at a moment in milliseconds. A point without a value breaks the line. */
export interface ChartPoint {
  time: number;
  value?: number;
  min?: number;
  max?: number;
}

/** A stretch of time in one state. */
export interface StateSpan {
  from: number;
  to: number;
  state?: number;
  /** Whether the state changed too often to record each change. */
  isFrequent: boolean;
  isKnown: boolean;
}

/** Makes a span of a sample and its state, if it has one. */
export function stateSpan(type: number, state: Json | undefined, from: number, to: number): StateSpan {
  const { value, frequentChanges } = sampleTypes;
  return {
    from,
    to,
    state: type === value && typeof state === 'number' ? Math.trunc(state) : undefined,
    isFrequent: type === frequentChanges,
    isKnown: type === value || type === frequentChanges,
  };
}

export function isSameState(one: StateSpan, other: StateSpan): boolean {
  return one.state === other.state && one.isFrequent === other.isFrequent && one.isKnown === other.isKnown;
}

/** The number of members up to a moment, by binary search. */
function countUntil<T>(list: readonly T[], moment: number, timeOf: (member: T) => number): number {
  let low = 0;
  let high = list.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (timeOf(list[middle]!) <= moment) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** The point at a moment; without a moment, the last one with a value. */
export function pointAt(points: readonly ChartPoint[], moment?: number): ChartPoint | undefined {
  if (moment === undefined) return points.findLast(({ value }) => value !== undefined) ?? points.at(-1);
  return points[countUntil(points, moment, ({ time }) => time) - 1];
}

/** The span at a moment; without a moment, the last one. */
export function spanAt(spans: readonly StateSpan[], moment?: number): StateSpan | undefined {
  if (moment === undefined) return spans.at(-1);
  const last = spans[countUntil(spans, moment, ({ from }) => from) - 1];
  return last && moment < last.to ? last : undefined;
}

/** Reduces a line to what `width` pixels can show: the lowest and highest point and the first gap of each column. */
export function thinPoints(
  points: readonly ChartPoint[],
  width: number,
  from = points[0]?.time ?? 0,
  to = points.at(-1)?.time ?? 0,
): readonly ChartPoint[] {
  if (width <= 0 || 2 * width >= points.length) return points;
  const firstTime = points[0]!.time;
  const lastPoint = points.at(-1)!;
  const outerWidth = (lastPoint.time - firstTime) / width;
  const innerWidth = (to - from) / width;
  if (outerWidth <= 0 || innerWidth <= 0) return points;
  // Points outside the window only lead the line out of it, so their columns are wider.
  const columnOf = ({ time }: ChartPoint) =>
    time >= from && time <= to
      ? Math.floor((time - from) / innerWidth)
      : -1 - Math.floor((time - firstTime) / outerWidth);
  const keptPoints: ChartPoint[] = [];
  for (let begin = 0; begin < points.length;) {
    const column = columnOf(points[begin]!);
    let end = begin + 1;
    while (end < points.length && columnOf(points[end]!) === column) end++;
    keepColumn(points, begin, end, keptPoints);
    begin = end;
  }
  if (keptPoints.at(-1)!.time !== lastPoint.time) keptPoints.push(lastPoint);
  return keptPoints;
}

function keepColumn(points: readonly ChartPoint[], begin: number, end: number, keptPoints: ChartPoint[]) {
  if (end - begin <= 2) {
    for (let index = begin; index < end; index++) keptPoints.push(points[index]!);
    return;
  }
  let lowest = -1;
  let highest = -1;
  let firstGap = -1;
  let min: number | undefined;
  let max: number | undefined;
  for (let index = begin; index < end; index++) {
    const point = points[index]!;
    if (point.value === undefined) {
      if (firstGap < 0) firstGap = index;
    } else {
      if (lowest < 0 || point.value < points[lowest]!.value!) lowest = index;
      if (highest < 0 || point.value > points[highest]!.value!) highest = index;
    }
    if (point.min !== undefined && point.max !== undefined) {
      min = Math.min(min ?? point.min, point.min);
      max = Math.max(max ?? point.max, point.max);
    }
  }
  for (const index of [...new Set([lowest, highest, firstGap])].filter((found) => found >= 0).sort((a, b) => a - b)) {
    const { time, value } = points[index]!;
    keptPoints.push(value === undefined ? points[index]! : { time, value, min, max });
  }
}
