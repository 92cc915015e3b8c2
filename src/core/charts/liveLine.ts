import { makeObservable, observable, observableRef } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { type ChartPoint, isSameState, type StateSpan } from './series';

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
  private readonly sampled = new Set<number>();

  constructor(private readonly hasStates: boolean) {
    makeObservable(this, { points: observableRef, spans: observableRef, isReady: observable });
  }

  /**
   * Takes in one event's data for the line.
   * @param time the seconds that a block covers
   * @param lookback how much of the past to keep, in milliseconds
   */
  take(payload: JsonMap, time: { begin?: number; end?: number }, lookback: number): void {
    const samples = samplesIn(payload);
    const block = readJsonPath(['intervals'], payload, 'map');
    if (samples.length) {
      for (const [, second] of samples) this.sampled.add(1000 * second);
      if (this.hasStates) this.takeStates(samples, lookback);
      else this.takePoints(samples.map(pointOf), true, lookback);
    } else if (block && time.begin !== undefined) {
      if (this.hasStates) this.takeStateBlock(block, 1000 * time.begin, 1000 * (time.end ?? time.begin), lookback);
      else this.takePoints(pointsIn(block, 1000 * time.begin), false, lookback);
    }
  }

  /** The next connection sends the past again. */
  forget(): void {
    this.isReady = false;
    this.sampled.clear();
  }

  private takePoints(fresh: readonly ChartPoint[], areSamples: boolean, lookback: number) {
    const isLater = ({ time }: ChartPoint, index: number) => time > (fresh[index - 1] ?? this.points.at(-1))!.time;
    const points =
      areSamples && this.points.length && fresh.every(isLater)
        ? [...this.points, ...fresh]
        : this.merge(fresh, areSamples);
    const cut = (points.at(-1)?.time ?? 0) - lookback;
    // The last point before the cut leads the line in from the left.
    const first = points.findLastIndex(({ time }) => time <= cut);
    const kept = points.slice(Math.max(first, 0));
    if (kept.length === this.points.length && kept.every((point, index) => isSame(point, this.points[index]!))) return;
    this.points = kept;
    this.prune(kept[0]?.time);
  }

  private merge(fresh: readonly ChartPoint[], areSamples: boolean): ChartPoint[] {
    const known = new Map(this.points.map((point) => [point.time, point]));
    for (const point of fresh) if (areSamples || !this.sampled.has(point.time)) known.set(point.time, point);
    return [...known.values()].sort((a, b) => a.time - b.time);
  }

  private takeStates(samples: readonly Sample[], lookback: number) {
    const now = Date.now();
    const spans = [...this.spans];
    for (const [type, second, value] of samples) {
      const next = spanOf(type, value, 1000 * second, now);
      const last = spans.at(-1);
      if (last && next.from < last.from) continue;
      if (last?.from === next.from) spans.pop();
      else if (last) {
        spans[spans.length - 1] = { ...last, to: next.from };
        if (isSameState(last, next)) continue;
      }
      spans.push(next);
    }
    this.keep(spans, lookback);
  }

  private takeStateBlock(block: JsonMap, begin: number, until: number, lookback: number) {
    const fresh = spansIn(block, begin);
    if (!fresh.length) return;
    // The block covers the time until now, or until the first newer reading.
    let end = Math.max(until, Date.now());
    for (const time of this.sampled)
      if (time <= until) this.sampled.delete(time);
      else end = Math.min(end, time);
    if (end < begin) return;
    const before = this.spans.filter(({ from }) => from < begin);
    const after = this.sampled.size ? this.spans.filter(({ to }) => to > end) : [];
    const covered = fresh.flatMap((span, index) => {
      const to = Math.min(fresh[index + 1]?.from ?? end, end);
      const isEmpty = to < span.from || (to === span.from && index < fresh.length - 1);
      return isEmpty ? [] : { ...span, to };
    });
    this.keep(
      [
        ...before.map((span) => ({ ...span, to: Math.min(span.to, begin) })),
        ...covered,
        ...after.map((span) => ({ ...span, from: Math.max(span.from, end) })),
      ],
      lookback,
    );
  }

  private keep(spans: StateSpan[], lookback: number) {
    const last = spans.at(-1);
    if (last) spans[spans.length - 1] = { ...last, to: Math.max(last.to, Date.now()) };
    const cut = (last?.from ?? 0) - lookback;
    const first = spans.findLastIndex(({ from }) => from <= cut);
    this.spans = spans.slice(Math.max(first, 0));
    // A state can hold for weeks while new readings keep repeating it.
    this.prune(Math.max(this.spans[0]?.from ?? 0, Date.now() - lookback));
  }

  private prune(first = 0) {
    for (const time of this.sampled) if (time < first) this.sampled.delete(time);
  }
}

function samplesIn(payload: JsonMap): Sample[] {
  return numbersIn(payload, 'points').flatMap((sample) => {
    if (!Array.isArray(sample) || sample.length < 3) return [];
    const [type, time] = [integer(sample[0]), integer(sample[1])];
    return type === undefined || time === undefined ? [] : [[type, time, sample[2]] as const];
  });
}

const pointOf = ([type, second, value]: Sample): ChartPoint => ({
  time: 1000 * second,
  value: type === 1 ? hundredth(value) : undefined,
});

const spanOf = (type: number, state: Json | undefined, from: number, to: number): StateSpan => ({
  from,
  to,
  state: type === 1 ? integer(state) : undefined,
  isFrequent: type === 2,
  isKnown: type === 1 || type === 2,
});

/** Each entry of "time" is the distance from the previous one; only those of type 1 have a value. */
function readBlock<T>(
  block: JsonMap,
  begin: number,
  values: string,
  make: (time: number, type: number, value?: Json) => T,
): T[] {
  const types = numbersIn(block, 'types');
  const rest = [...numbersIn(block, values)].values();
  let time = begin;
  return numbersIn(block, 'time').map((seconds, index) => {
    time += 1000 * (integer(seconds) ?? 0);
    const type = integer(types[index]) ?? 0;
    return make(time, type, type === 1 ? rest.next().value : undefined);
  });
}

const pointsIn = (block: JsonMap, begin: number) =>
  readBlock(block, begin, 'values', (time, _, value): ChartPoint => ({ time, value: hundredth(value) }));
const spansIn = (block: JsonMap, begin: number) =>
  readBlock(block, begin, 'statuses', (time, type, state) => spanOf(type, state, time, time));

const isSame = (one: ChartPoint, other: ChartPoint) => one.time === other.time && one.value === other.value;
