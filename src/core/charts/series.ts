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
  const first = points[0]!.time;
  const last = points.at(-1)!;
  const outside = (last.time - first) / width;
  const inside = (to - from) / width;
  if (outside <= 0 || inside <= 0) return points;
  // Points outside the window only lead the line out of it, so their columns are wider.
  const columnOf = ({ time }: ChartPoint) =>
    time >= from && time <= to ? Math.floor((time - from) / inside) : -1 - Math.floor((time - first) / outside);
  const kept: ChartPoint[] = [];
  for (let begin = 0; begin < points.length;) {
    const column = columnOf(points[begin]!);
    let end = begin + 1;
    while (end < points.length && columnOf(points[end]!) === column) end++;
    keepColumn(points, begin, end, kept);
    begin = end;
  }
  if (kept.at(-1)!.time !== last.time) kept.push(last);
  return kept;
}

function keepColumn(points: readonly ChartPoint[], begin: number, end: number, kept: ChartPoint[]) {
  if (end - begin <= 2) {
    for (let index = begin; index < end; index++) kept.push(points[index]!);
    return;
  }
  let low = -1;
  let high = -1;
  let gap = -1;
  let min: number | undefined;
  let max: number | undefined;
  for (let index = begin; index < end; index++) {
    const point = points[index]!;
    if (point.value === undefined) {
      if (gap < 0) gap = index;
    } else {
      if (low < 0 || point.value < points[low]!.value!) low = index;
      if (high < 0 || point.value > points[high]!.value!) high = index;
    }
    if (point.min !== undefined && point.max !== undefined) {
      min = Math.min(min ?? point.min, point.min);
      max = Math.max(max ?? point.max, point.max);
    }
  }
  for (const index of [...new Set([low, high, gap])].filter((found) => found >= 0).sort((a, b) => a - b)) {
    const { time, value } = points[index]!;
    kept.push(value === undefined ? points[index]! : { time, value, min, max });
  }
}
