import { makeObservable, observable, observableRef } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { type ChartPoint, isSameState, sampleTypes, type StateSpan, stateSpan } from './series';

const numbersIn = (map: JsonMap, name: string): readonly Json[] => readJsonPath([name], map, 'list') ?? [];
const integer = (value: Json | undefined) => (typeof value === 'number' ? Math.trunc(value) : undefined);
const hundredth = (value: Json | undefined) => (typeof value === 'number' ? value / 100 : undefined);

/** A single reading: its kind, its time in seconds, and the value or state if it has one. */
type Sample = readonly [type: number, time: number, value: Json | undefined];

/** One line of the live stream, which sends single readings, and blocks that cover a stretch of time. */
export class LiveLine {
  /** Oldest first, like `spans`; replaced on each change. */
  points: readonly ChartPoint[] = [];
  /** The last span continues for as long as the stream is connected. */
  spans: readonly StateSpan[] = [];
  /** Whether the stream has sent the line's past. */
  isReady = false;
  /** The times of single readings, which take precedence over blocks. */
  private readonly sampleTimes = new Set<number>();

  constructor(private readonly hasStates: boolean) {
    makeObservable(this, { points: observableRef, spans: observableRef, isReady: observable });
  }

  /**
   * Takes in one event's data for the line.
   * @param time the seconds that a block covers
   * @param lookback how much of the past to keep, in milliseconds
   */
  applyPayload(payload: JsonMap, time: { begin?: number; end?: number }, lookback: number): void {
    const samples = samplesIn(payload);
    const block = readJsonPath(['intervals'], payload, 'map');
    if (samples.length) {
      for (const [, second] of samples) this.sampleTimes.add(1000 * second);
      if (this.hasStates) this.addStates(samples, lookback);
      else this.addPoints(samples.map(pointOf), true, lookback);
    } else if (block && time.begin !== undefined) {
      if (this.hasStates) this.addStateBlock(block, 1000 * time.begin, 1000 * (time.end ?? time.begin), lookback);
      else this.addPoints(pointsIn(block, 1000 * time.begin), false, lookback);
    }
  }

  /** The next connection sends the past again. */
  prepareReconnect(): void {
    this.isReady = false;
    this.sampleTimes.clear();
  }

  private addPoints(newPoints: readonly ChartPoint[], areSamples: boolean, lookback: number) {
    const isLater = ({ time }: ChartPoint, index: number) => time > (newPoints[index - 1] ?? this.points.at(-1))!.time;
    const points =
      areSamples && this.points.length && newPoints.every(isLater)
        ? [...this.points, ...newPoints]
        : this.merge(newPoints, areSamples);
    const oldestTime = (points.at(-1)?.time ?? 0) - lookback;
    // The last point before the cut leads the line in from the left.
    const firstKept = points.findLastIndex(({ time }) => time <= oldestTime);
    const keptPoints = points.slice(Math.max(firstKept, 0));
    if (
      keptPoints.length === this.points.length &&
      keptPoints.every((point, index) => isSame(point, this.points[index]!))
    )
      return;
    this.points = keptPoints;
    this.prune(keptPoints[0]?.time);
  }

  private merge(newPoints: readonly ChartPoint[], areSamples: boolean): ChartPoint[] {
    const pointsByTime = new Map(this.points.map((point) => [point.time, point]));
    for (const point of newPoints)
      if (areSamples || !this.sampleTimes.has(point.time)) pointsByTime.set(point.time, point);
    return [...pointsByTime.values()].sort((a, b) => a.time - b.time);
  }

  private addStates(samples: readonly Sample[], lookback: number) {
    const now = Date.now();
    const spans = [...this.spans];
    for (const [type, second, value] of samples) {
      const newSpan = stateSpan(type, value, 1000 * second, now);
      const lastSpan = spans.at(-1);
      if (lastSpan && newSpan.from < lastSpan.from) continue;
      if (lastSpan?.from === newSpan.from) spans.pop();
      else if (lastSpan) {
        spans[spans.length - 1] = { ...lastSpan, to: newSpan.from };
        if (isSameState(lastSpan, newSpan)) continue;
      }
      spans.push(newSpan);
    }
    this.storeSpans(spans, lookback);
  }

  private addStateBlock(block: JsonMap, begin: number, until: number, lookback: number) {
    const blockSpans = spansIn(block, begin);
    if (!blockSpans.length) return;
    for (const time of this.sampleTimes) if (time <= until) this.sampleTimes.delete(time);
    // The block covers the time until now, or until the first newer reading.
    let end = Math.max(until, Date.now());
    for (const time of this.sampleTimes) end = Math.min(end, time);
    if (end < begin) return;
    const earlierSpans = this.spans.filter(({ from }) => from < begin);
    const laterSpans = this.sampleTimes.size ? this.spans.filter(({ to }) => to > end) : [];
    this.storeSpans(
      [
        ...earlierSpans.map((span) => ({ ...span, to: Math.min(span.to, begin) })),
        ...withEnds(blockSpans, end),
        ...laterSpans.map((span) => ({ ...span, from: Math.max(span.from, end) })),
      ],
      lookback,
    );
  }

  private storeSpans(spans: StateSpan[], lookback: number) {
    const lastSpan = spans.at(-1);
    if (lastSpan) spans[spans.length - 1] = { ...lastSpan, to: Math.max(lastSpan.to, Date.now()) };
    const oldestTime = (lastSpan?.from ?? 0) - lookback;
    const firstKept = spans.findLastIndex(({ from }) => from <= oldestTime);
    this.spans = spans.slice(Math.max(firstKept, 0));
    // A state can hold for weeks while new readings keep repeating it.
    this.prune(Math.max(this.spans[0]?.from ?? 0, Date.now() - lookback));
  }

  private prune(first = 0) {
    for (const time of this.sampleTimes) if (time < first) this.sampleTimes.delete(time);
  }
}

function samplesIn(payload: JsonMap): Sample[] {
  const samples: Sample[] = [];
  for (const sample of numbersIn(payload, 'points')) {
    if (!Array.isArray(sample) || sample.length < 3) continue;
    const [type, time] = [integer(sample[0]), integer(sample[1])];
    if (type !== undefined && time !== undefined) samples.push([type, time, sample[2]]);
  }
  return samples;
}

const pointOf = ([type, second, value]: Sample): ChartPoint => ({
  time: 1000 * second,
  value: type === sampleTypes.value ? hundredth(value) : undefined,
});

/** Each entry of "time" is the distance from the previous one; only those of the type "value" have a value. */
function readBlock<T>(
  block: JsonMap,
  begin: number,
  values: string,
  make: (time: number, type: number, value?: Json) => T,
): T[] {
  const types = numbersIn(block, 'types');
  const remainingValues = [...numbersIn(block, values)].values();
  let time = begin;
  return numbersIn(block, 'time').map((seconds, index) => {
    time += 1000 * (integer(seconds) ?? 0);
    const type = integer(types[index]) ?? 0;
    return make(time, type, type === sampleTypes.value ? remainingValues.next().value : undefined);
  });
}

const pointsIn = (block: JsonMap, begin: number) =>
  readBlock(block, begin, 'values', (time, _, value): ChartPoint => ({ time, value: hundredth(value) }));
const spansIn = (block: JsonMap, begin: number) =>
  readBlock(block, begin, 'statuses', (time, type, state) => stateSpan(type, state, time, time));

/** Has each span end where the next one begins, and the last one at `end`. Drops earlier ones without a duration. */
const withEnds = (spans: readonly StateSpan[], end: number): StateSpan[] =>
  spans
    .map((span, index) => ({ ...span, to: Math.min(spans[index + 1]?.from ?? end, end) }))
    .filter(({ from, to }, index) => to > from || (to === from && index === spans.length - 1));

const isSame = (one: ChartPoint, other: ChartPoint) => one.time === other.time && one.value === other.value;
