import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import { retryInForeground } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import { Turns } from '../turns';
import { Chart, type ChartLines } from './chart';
import type { Charts } from './charts';
import { HiddenLines } from './hiddenLines';
import { joinRecordings, readRecording, type Recording, recordingQuery } from './recording';
import type { ChartPoint, StateSpan } from './series';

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

/** A chart of the data that the cloud has recorded. The old data stay on screen until the new ones have loaded. */
export class PeriodHistory extends Chart {
  /** Undefined once the user has added earlier data. */
  period: ChartPeriod | undefined = day;
  state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';
  /** Resets the plot's zoom and cursor when it grows. */
  version = 0;
  private data: Recording = { from: Date.now() - day.duration, to: Date.now(), points: new Map(), spans: new Map() };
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
  async load(isRenewal = false): Promise<void> {
    const to = this.period ? Date.now() : this.to;
    const from = this.period ? to - this.period.duration : this.from;
    await this.fetch(from, to, (data) => (this.data = data), isRenewal);
    // The request may have waited for the app's return from the background.
    if (!isRenewal) this.renewIfLate();
  }

  /** Keeps the period's end at the current time until the returned function is called. */
  follow(foreground: Pick<Foreground, 'poll'>): () => void {
    return foreground.poll(pollInterval, () => this.renewIfLate());
  }

  /** Adds earlier data, for half as much time as the chart shows. */
  loadEarlier(): Promise<void> {
    const { data } = this;
    return this.fetch(data.from - (data.to - data.from) / 2, data.from, (earlier) => {
      this.period = undefined;
      this.data = joinRecordings(earlier, data);
    });
  }

  /** Reloads if the period's end has visibly fallen behind. */
  private renewIfLate(): void {
    const { period, state, to } = this;
    // The difference is negative after a fast clock has been corrected.
    const lag = Math.abs(Date.now() - to);
    if (period && state === 'loaded' && lag > Math.max(pollInterval / 2, period.duration / 300)) void this.load(true);
  }

  private async fetch(from: number, to: number, show: (data: Recording) => void, isRenewal = false): Promise<void> {
    const turn = this.turns.next();
    if (!isRenewal) runInAction(() => (this.state = 'loading'));
    try {
      const query = recordingQuery(this, from, to);
      const answer = await retryInForeground(() => this.newCabinet.v3Call('graphs', 'GET', query), turn);
      if (turn.isOver) return;
      const data = { from, to, ...readRecording(this, answer) };
      runInAction(() => {
        show(data);
        this.state = 'loaded';
        if (!isRenewal) this.version++;
      });
    } catch {
      // The chart itself shows the failure.
      if (!turn.isOver && !isRenewal) runInAction(() => (this.state = 'failed'));
    }
  }
}

/** With `lines`, `object` is the object of the first line. */
export function periodChart(charts: Charts, object: CloudObject, lines?: ChartLines): PeriodHistory {
  const hidden = lines ? new HiddenLines() : charts.hiddenLinesOf(object.id);
  return new PeriodHistory(charts.services.newCabinet, object, lines, hidden);
}
