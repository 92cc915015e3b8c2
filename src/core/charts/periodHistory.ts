import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { FormatFailure } from '../api/errors';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { retryInForeground } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import { displayOffset } from '../texts/displayTime';
import { Turns } from '../turns';
import { Chart, type ChartLines } from './chart';
import type { Charts } from './charts';
import { HiddenLines } from './hiddenLines';
import { type ChartPoint, isSameState, sampleTypes, type StateSpan, stateSpan } from './series';

/** A length of time in milliseconds; its name is a translation key. */
export interface ChartPeriod {
  name: string;
  duration: number;
}

const hour = 3_600_000;
const pollInterval = 300_000;
const day: ChartPeriod = { name: '1 day', duration: 24 * hour };
const week: ChartPeriod = { name: '7 days', duration: 7 * day.duration };

export const chartPeriods: readonly ChartPeriod[] = [
  { name: '1 hour', duration: hour },
  { name: '2 hours', duration: 2 * hour },
  { name: '12 hours', duration: 12 * hour },
  day,
  { name: '3 days', duration: 3 * day.duration },
  week,
];
export const boardPeriods: readonly ChartPeriod[] = [day, week, { name: '14 days', duration: 2 * week.duration }];

interface ChartData {
  from: number;
  to: number;
  points: ReadonlyMap<number, readonly ChartPoint[]>;
  spans: ReadonlyMap<number, readonly StateSpan[]>;
}

/** A chart of the data that the cloud has recorded. The old data stay on screen until the new ones have loaded. */
export class PeriodHistory extends Chart {
  /** Undefined once the user has added earlier data. */
  period: ChartPeriod | undefined = day;
  state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';
  /** Resets the plot's zoom and cursor when it grows. */
  version = 0;
  private data: ChartData = { from: Date.now() - day.duration, to: Date.now(), points: new Map(), spans: new Map() };
  private readonly turns = new Turns();

  constructor(
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
    object: CloudObject,
    lines?: ChartLines,
    hidden?: HiddenLines,
  ) {
    super(object, lines, hidden);
    makeObservable<PeriodHistory, 'data'>(this, {
      period: observableRef,
      state: observable,
      version: observable,
      data: observableRef,
      setPeriod: action,
    });
  }

  get from(): number {
    return this.data.from;
  }

  get to(): number {
    return this.data.to;
  }

  points(line: number): readonly ChartPoint[] {
    return this.data.points.get(line) ?? [];
  }

  spans(line: number): readonly StateSpan[] {
    return this.data.spans.get(line) ?? [];
  }

  /** Takes effect with the next `load`. */
  setPeriod(period: ChartPeriod): void {
    this.period = period;
  }

  /** Never rejects; `state` tells. A renewal keeps the plot's zoom and cursor, and the old data if it fails. */
  load(isRenewal = false): Promise<void> {
    const to = this.period ? Date.now() : this.to;
    const from = this.period ? to - this.period.duration : this.from;
    return this.fetch(from, to, (answer) => answer, isRenewal);
  }

  /** Reloads whenever the period's end has visibly fallen behind, until the returned function is called. */
  follow(foreground: Pick<Foreground, 'poll'>): () => void {
    return foreground.poll(pollInterval, () => {
      const { period, state, to } = this;
      // The difference is negative after a fast clock has been corrected.
      const lag = Math.abs(Date.now() - to);
      if (period && state === 'loaded' && lag > Math.max(pollInterval / 2, period.duration / 300)) void this.load(true);
    });
  }

  /** Adds earlier data, for half as much time as the chart shows. */
  loadEarlier(): Promise<void> {
    const { data } = this;
    return this.fetch(data.from - (data.to - data.from) / 2, data.from, (earlier) => {
      this.period = undefined;
      return joinData(earlier, data);
    });
  }

  private async fetch(
    from: number,
    to: number,
    merge: (answer: ChartData) => ChartData,
    isRenewal = false,
  ): Promise<void> {
    const turn = this.turns.next();
    if (!isRenewal) runInAction(() => (this.state = 'loading'));
    try {
      const query = this.query(from, to);
      const answer = this.readData(await retryInForeground(() => this.newCabinet.v3Call('graphs', 'GET', query), turn));
      if (turn.isOver) return;
      runInAction(() => {
        this.data = merge({ ...answer, from, to });
        this.state = 'loaded';
        if (!isRenewal) this.version++;
      });
    } catch {
      // The chart itself shows the failure.
      if (!turn.isOver && !isRenewal) runInAction(() => (this.state = 'failed'));
    }
  }

  private query(from: number, to: number): JsonMap {
    const linesByObject = new Map<number, string[]>();
    for (const id of this.graph.order) {
      const { object, line } = this.sourceOf(id);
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

  private readData(answer: JsonMap): Pick<ChartData, 'points' | 'spans'> {
    const begin = readJsonPath(['time', 'begin'], answer, 'integer');
    const end = readJsonPath(['time', 'end'], answer, 'integer');
    const step = readJsonPath(['step'], answer, 'integer');
    if (begin === undefined || end === undefined || step === undefined) throw new FormatFailure('Expected graphs');
    const points = new Map<number, ChartPoint[]>();
    const spans = new Map<number, StateSpan[]>();
    for (const [id, { kind }] of this.graph.series) {
      const { object, line } = this.sourceOf(id);
      const block = readJsonPath(['graphs', String(object.id), String(line), 'intervals'], answer, 'map');
      if (!block) continue;
      if (kind === 'line') points.set(id, readPoints(block, begin, step));
      else spans.set(id, readSpans(block, begin, end, step));
    }
    return { points, spans };
  }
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

function joinData(earlier: ChartData, later: ChartData): ChartData {
  const allLines = (map: ReadonlyMap<number, unknown>, other: ReadonlyMap<number, unknown>) =>
    new Set([...map.keys(), ...other.keys()]);
  const points = new Map<number, readonly ChartPoint[]>();
  for (const line of allLines(earlier.points, later.points)) {
    const laterPoints = later.points.get(line) ?? [];
    const firstTime = laterPoints.find(({ value }) => value !== undefined)?.time ?? later.from;
    const earlierPoints = earlier.points.get(line)?.filter(({ time }) => time < firstTime) ?? [];
    const lastTime = earlierPoints.at(-1)?.time ?? -Infinity;
    points.set(line, [...earlierPoints, ...laterPoints.filter(({ time }) => time > lastTime)]);
  }
  const spans = new Map<number, readonly StateSpan[]>();
  for (const line of allLines(earlier.spans, later.spans))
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

/** With `lines`, `object` is the object of the first line. */
export function periodChart(charts: Charts, object: CloudObject, lines?: ChartLines): PeriodHistory {
  const hidden = lines ? new HiddenLines() : charts.hiddenLinesOf(object.id);
  return new PeriodHistory(charts.services.newCabinet, object, lines, hidden);
}
