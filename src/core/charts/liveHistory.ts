import { action, compareStructural, computed, makeObservable, observable, reaction, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import { objectReading, objectUnit } from '../catalog/binding/status';
import { catalogIfLoaded } from '../catalog/catalog';
import { type GraphPreset, tileGraph } from '../catalog/graphs';
import { offline } from '../model/systemStatus';
import type { CloudObject } from '../objects/cloudObject';
import { Chart } from './chart';
import type { Charts } from './charts';
import { HiddenLines } from './hiddenLines';
import { LiveGraphs, spareTime } from './liveGraphs';
import type { ChartPoint, StateSpan } from './series';

const hour = 3_600_000;
const timeLimit = 20_000;

/** The lines that a tile draws, and how much time it shows, in milliseconds. */
export interface LiveSelection {
  lines: number[];
  window: number;
}

/** A chart that updates itself while it is open. */
export class LiveHistory extends Chart {
  /** How much time the chart shows, in milliseconds. */
  readonly window: number;
  private now = Date.now();
  /** How many views show the chart now. */
  private viewerCount = 0;
  private isLate = false;
  private lateTimer: ReturnType<typeof setTimeout> | undefined;
  private stopFollowing = () => {};

  constructor(
    private readonly graphs: LiveGraphs,
    object: CloudObject,
    private readonly selection?: LiveSelection,
    hidden?: HiddenLines,
  ) {
    super(object, undefined, hidden);
    this.window = selection?.window ?? hour;
    makeObservable<LiveHistory, 'now' | 'viewerCount' | 'isLate' | 'liveLines' | 'startTimeLimit'>(this, {
      now: observable,
      viewerCount: observable,
      isLate: observable,
      to: computed,
      state: computed,
      isReady: computed,
      liveLines: computed,
      open: action,
      close: action,
      startTimeLimit: action,
    });
  }

  get from(): number {
    return this.to - this.window;
  }

  /** The current time, updated only when the change is visible. */
  get to(): number {
    return this.now + this.graphs.delay;
  }

  /** "loading" until the first data arrive; "failed" if there are none after 20 seconds. */
  get state(): 'idle' | 'loading' | 'loaded' | 'failed' {
    if (this.hasData) return 'loaded';
    if (!this.viewerCount) return 'idle';
    if (this.isReady) return 'loaded';
    return this.isLate ? 'failed' : 'loading';
  }

  /** Whether the cloud has sent the past of all lines, which it does again for each new stream. */
  get isReady(): boolean {
    return [...this.liveLines].every(([line, kind]) => this.graphs.lineOf(this.object.id, line, kind).isReady);
  }

  points(line: number): readonly ChartPoint[] {
    if (this.liveLines.get(line) !== 'line') return [];
    const allPoints = this.graphs.lineOf(this.object.id, line, 'line').points;
    // Another chart may have requested more of the past.
    const firstIndex = allPoints.findLastIndex(({ time }) => time <= this.from - spareTime);
    const points = firstIndex > 0 ? allPoints.slice(firstIndex) : allPoints;
    const lastPoint = points.at(-1);
    const value = this.valueNow(line) ?? lastPoint?.value;
    if (!lastPoint || lastPoint.time >= this.to || value === undefined || !this.isCurrent) return points;
    return [...points, { time: this.to, value }];
  }

  spans(line: number): readonly StateSpan[] {
    if (this.liveLines.get(line) !== 'band') return [];
    const { spans, isReady } = this.graphs.lineOf(this.object.id, line, 'band');
    const lastSpan = spans.at(-1);
    if (!lastSpan || lastSpan.to >= this.to || !isReady || this.graphs.isLost) return spans;
    return [...spans.slice(0, -1), { ...lastSpan, to: this.to }];
  }

  /**
   * Called by each view that shows the chart; during a page transition, there are two. Without any, for instance below
   * another page, the chart's lines leave the stream.
   */
  open(foreground: Pick<Foreground, 'poll'>): void {
    this.viewerCount++;
    if (this.viewerCount > 1) return;
    this.now = Date.now();
    const tick = () => runInAction(() => (this.now = Date.now()));
    const stopClock = foreground.poll(Math.max(1000, this.window / 3600), tick);
    let unsubscribe = () => {};
    const stopWatching = reaction(
      () => this.liveLines,
      (lines) => {
        unsubscribe();
        unsubscribe = this.graphs.show({ objectId: this.object.id, lines, window: this.window });
      },
      { fireImmediately: true, equals: compareStructural },
    );
    this.stopFollowing = () => {
      stopClock();
      stopWatching();
      unsubscribe();
    };
    this.startTimeLimit();
  }

  close(): void {
    this.viewerCount--;
    if (this.viewerCount > 0) return;
    clearTimeout(this.lateTimer);
    this.stopFollowing();
  }

  retry(): void {
    this.startTimeLimit();
    this.graphs.restart();
  }

  protected override ownGraph(): GraphPreset | undefined {
    return this.selection ? catalogIfLoaded()?.view(this.object.type, tileGraph) : super.ownGraph();
  }

  private get liveLines(): ReadonlyMap<number, 'line' | 'band'> {
    const { order, series } = this.graph;
    const lines = this.selection ? order.filter((line) => this.selection?.lines.includes(line)) : order;
    return new Map(lines.map((line) => [line, series.get(line)!.kind]));
  }

  /** Whether the cloud and the object are connected, so that the object's value is up to date. */
  private get isCurrent(): boolean {
    const status = this.object.valueAt('state.status');
    return typeof status === 'number' && status !== offline && !this.graphs.isLost;
  }

  /** The main line's value now: the object's reading, unless its unit differs (meters count energy and chart power). */
  private valueNow(line: number): number | undefined {
    const [unit, lineUnit] = [objectUnit(this.object), this.axisOf(line)?.unit];
    const isReading = line === this.firstOf('line') && !(unit && lineUnit && unit !== lineUnit);
    return isReading ? objectReading(this.object) : undefined;
  }

  private startTimeLimit() {
    clearTimeout(this.lateTimer);
    this.isLate = false;
    this.lateTimer = setTimeout(() => runInAction(() => (this.isLate = true)), timeLimit);
  }
}

export function liveChart(charts: Charts, object: CloudObject, selection?: LiveSelection): LiveHistory {
  charts.graphs ??= new LiveGraphs(charts.services.streams);
  return new LiveHistory(
    charts.graphs,
    object,
    selection,
    selection ? new HiddenLines() : charts.hiddenLinesOf(object.id),
  );
}
