import { FormatFailure } from '../api/errors';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { displayOffset } from '../texts/displayTime';
import type { Chart } from './chart';
import { type ChartPoint, isSameState, sampleTypes, type StateSpan, stateSpan } from './series';

/** What the cloud has recorded between two moments: the points or the spans of each line. */
export interface Recording {
  from: number;
  to: number;
  points: ReadonlyMap<number, readonly ChartPoint[]>;
  spans: ReadonlyMap<number, readonly StateSpan[]>;
}

type Lines = Pick<Chart, 'graph' | 'sourceOf'>;

/** The parameters that request the data of a chart's lines. */
export function recordingQuery(chart: Lines, from: number, to: number): JsonMap {
  const linesByObject = new Map<number, string[]>();
  for (const id of chart.graph.order) {
    const { object, line } = chart.sourceOf(id);
    const lines = linesByObject.get(object.id) ?? [];
    linesByObject.set(object.id, [...lines, String(line)]);
  }
  return {
    raraz: String(Math.trunc(from / 1000)),
    end: String(Math.trunc(to / 1000)),
    timezone: String(-displayOffset() / 60_000),
    graphs: JSON.stringify(Array.from(linesByObject, ([id, lines]) => ({ object_id: id, index: lines }))),
  };
}

export function readRecording(chart: Lines, answer: JsonMap): Pick<Recording, 'points' | 'spans'> {
  const begin = readJsonPath(['time', 'begin'], answer, 'integer');
  const end = readJsonPath(['time', 'end'], answer, 'integer');
  const step = readJsonPath(['step'], answer, 'integer');
  if (begin === undefined || end === undefined || step === undefined) throw new FormatFailure('Expected graphs');
  const points = new Map<number, ChartPoint[]>();
  const spans = new Map<number, StateSpan[]>();
  for (const [id, { kind }] of chart.graph.series) {
    const { object, line } = chart.sourceOf(id);
    const block = readJsonPath(['graphs', String(object.id), String(line), 'intervals'], answer, 'map');
    if (!block) continue;
    if (kind === 'line') points.set(id, readPoints(block, begin, step));
    else spans.set(id, readSpans(block, begin, end, step));
  }
  return { points, spans };
}

const numbersIn = (block: JsonMap, name: string): readonly Json[] => readJsonPath([name], block, 'list') ?? [];

/** Each stretch without data becomes one point without a value, which breaks the line. */
function readPoints(block: JsonMap, begin: number, step: number): ChartPoint[] {
  const [avg, min, max] = ['avg', 'min', 'max'].map((name) => numbersIn(block, name)) as [Json[], Json[], Json[]];
  const hundredth = (value: Json | undefined) => (typeof value === 'number' ? value / 100 : undefined);
  const points: ChartPoint[] = [];
  let valueIndex = 0;
  let isGap = false;
  for (const [index, type] of numbersIn(block, 'types').entries()) {
    const time = 1000 * (begin + step * index);
    if (type === sampleTypes.value) {
      points.push({
        time,
        value: hundredth(avg[valueIndex]),
        min: hundredth(min[valueIndex]),
        max: hundredth(max[valueIndex]),
      });
      valueIndex++;
    } else if (!isGap) points.push({ time });
    isGap = type !== sampleTypes.value;
  }
  return points;
}

/** Each entry of "time" is the number of steps since the previous one. */
function readSpans(block: JsonMap, begin: number, end: number, step: number): StateSpan[] {
  const statuses = numbersIn(block, 'statuses');
  const times = numbersIn(block, 'time');
  const spans: StateSpan[] = [];
  let from = 1000 * begin;
  let valueIndex = 0;
  for (const [index, type] of numbersIn(block, 'types').entries()) {
    from += 1000 * step * Math.trunc(Number(times[index] ?? 0));
    const lastSpan = spans.at(-1);
    if (lastSpan) lastSpan.to = from;
    const state = type === sampleTypes.value ? statuses[valueIndex++] : undefined;
    spans.push(stateSpan(Number(type), state, from, 1000 * end));
  }
  return spans;
}

/** Puts earlier data in front. */
export function joinRecordings(earlier: Recording, later: Recording): Recording {
  const points = new Map<number, readonly ChartPoint[]>();
  for (const line of new Set([...earlier.points.keys(), ...later.points.keys()])) {
    const laterPoints = later.points.get(line) ?? [];
    const firstTime = laterPoints.find(({ value }) => value !== undefined)?.time ?? later.from;
    const earlierPoints = earlier.points.get(line)?.filter(({ time }) => time < firstTime) ?? [];
    const lastTime = earlierPoints.at(-1)?.time ?? -Infinity;
    points.set(line, [...earlierPoints, ...laterPoints.filter(({ time }) => time > lastTime)]);
  }
  const spans = new Map<number, readonly StateSpan[]>();
  for (const line of new Set([...earlier.spans.keys(), ...later.spans.keys()]))
    spans.set(line, joinSpans(earlier.spans.get(line) ?? [], later.spans.get(line) ?? []));
  return { from: earlier.from, to: later.to, points, spans };
}

/** A state that held across the seam becomes one span. */
function joinSpans(earlier: readonly StateSpan[], later: readonly StateSpan[]): readonly StateSpan[] {
  const [firstSpan, ...otherSpans] = later;
  if (!firstSpan) return earlier;
  const earlierSpans = earlier.filter(({ from }) => from < firstSpan.from);
  const lastSpan = earlierSpans.at(-1);
  if (!lastSpan) return later;
  if (isSameState(lastSpan, firstSpan))
    return [...earlierSpans.slice(0, -1), { ...lastSpan, to: firstSpan.to }, ...otherSpans];
  return [...earlierSpans.slice(0, -1), { ...lastSpan, to: Math.min(lastSpan.to, firstSpan.from) }, ...later];
}
