import { compareStructural, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { Foreground } from '../../api/foreground';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { retryInForeground } from '../../loading';
import { logLine } from '../../log/logLine';
import { momentAt } from '../../model/moments';
import { intervalPresets } from '../../model/old/choices';
import type { ObjectHolder } from '../../objects/old/objectHolder';
import { Turns } from '../../turns';
import { type HistoryPlan, historyPlan } from './historyPlan';
import { type HistoryEntry, historyLegend } from './legend';
import { drawHistory, drawSmallHistory, type HistoryPicture } from './picture';
import { fetchSampledLines, fetchStoredLines, joinReadings, type RecordedLine } from './readings';
import { type ShownLine, shownLinesOf } from './shownLine';

/** A period by its index in `intervalPresets`, or days that the user has chosen. */
export type HistoryTime = { scale: number } | { from: Date; to: Date };

interface HistoryData {
  from: number;
  to: number;
  lines: readonly RecordedLine[];
}

const hour = 3_600_000;
const maxEarlierTime = 14 * 24 * hour;
const recordLifetime = 60_000;
/** A clock that seems to go back by less than this has only been read late. */
const maxClockJitter = 60_000;

export function historyLength(scale: number): number {
  return intervalPresets[scale]?.duration ?? hour;
}

/** The phone's local time, written as if it were UTC, as controllers do. */
export const toControllerTime = (moment: Date) => moment.getTime() - moment.getTimezoneOffset() * 60_000;

/**
 * The history of an object of the old cabinet. The object's kind determines the lines, the request and the time between
 * refreshes. All times are those of the controller's clock.
 */
export class OldHistory {
  time: HistoryTime;
  /** After a failed load, the drawn lines stay. */
  state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';
  isLoadingEarlier = false;
  /** Resets the plot's zoom and cursor when it grows. */
  version = 0;
  private hiddenIds: ReadonlySet<string> = new Set();
  private data: HistoryData | undefined = undefined;
  private isRefreshing = false;
  private requestedAt = 0;
  /** The objects whose lines were last loaded. */
  private loadedObjects: readonly number[] = [];
  private readonly turns = new Turns();

  constructor(
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest' | 'setMobileConfig'>,
    readonly holder: ObjectHolder,
    private readonly meter?: 'energy' | 'power',
    /** The object that tells the controller's time. */
    private readonly timekeeper = holder,
  ) {
    makeObservable<OldHistory, 'hiddenIds' | 'data' | 'plan' | 'shownLines'>(this, {
      time: observableRef,
      state: observable,
      isLoadingEarlier: observable,
      version: observable,
      hiddenIds: observableRef,
      data: observableRef,
      // Compared by structure: the object is refetched often, but its lines hardly ever change.
      plan: computed({ equals: compareStructural }),
      shownLines: computed,
      picture: computed,
    });
    this.time = { scale: this.isSmall ? 1 : (holder.record.scale ?? 0) };
  }

  /** Small cards offer six periods and no full screen. */
  get isSmall(): boolean {
    return this.plan.isSmall;
  }

  get from(): number {
    return this.data?.from ?? 0;
  }

  get to(): number {
    return this.data?.to ?? 0;
  }

  /** Undefined until the first data have arrived. */
  get picture(): HistoryPicture | undefined {
    const { data, plan, hiddenIds } = this;
    if (!data) return undefined;
    const visibleLines = this.shownLines.filter(({ id }) => !hiddenIds.has(id));
    return plan.isSmall ? drawSmallHistory(visibleLines, data.to) : drawHistory(visibleLines, data.to, plan);
  }

  /** Never rejects; `state` tells the result. A response for a previously chosen time is dropped. */
  async load(): Promise<void> {
    const turn = this.turns.next();
    const { from, to } = this.timeRange();
    this.loadedObjects = this.objectIds;
    runInAction(() => (this.state = 'loading'));
    try {
      const lines = await retryInForeground(() => this.fetchLines(from, to), turn);
      if (turn.isOver) return;
      runInAction(() => {
        this.data = { from, to, lines: linesSince(from, lines) };
        this.state = 'loaded';
        this.version++;
      });
    } catch {
      // The card shows the failure.
      if (!turn.isOver) runInAction(() => (this.state = 'failed'));
    }
  }

  /** Polls for new readings until the returned function is called. */
  follow(foreground: Pick<Foreground, 'poll'>): () => void {
    const { refreshInterval } = this.plan;
    const stopAsking = foreground.poll(refreshInterval, () => {
      // Skips the refresh right after a load. The difference is absolute, since a fast clock may have been corrected.
      if (Math.abs(Date.now() - this.requestedAt) > refreshInterval / 2) void this.refresh();
    });
    // An object that has joined since, such as a thermostat's floor, needs the whole time, not only new readings.
    const stopWatching = reaction(
      () => this.objectIds,
      (objects) => objects.some((id) => !this.loadedObjects.includes(id)) && void this.load(),
      { fireImmediately: true },
    );
    return () => {
      stopAsking();
      stopWatching();
    };
  }

  /**
   * Adds as much earlier time as is shown, at most two weeks. A small card adds one period, and shows two weeks at most.
   * Rejects if the request fails; it can be repeated.
   */
  async loadEarlier(): Promise<void> {
    const { data, time, state, isLoadingEarlier } = this;
    if (!data || state === 'loading' || isLoadingEarlier) return;
    const shownTime = data.to - data.from;
    const length =
      this.isSmall && 'scale' in time
        ? Math.min(historyLength(time.scale), maxEarlierTime - shownTime)
        : Math.min(shownTime, maxEarlierTime);
    if (length <= 0) return;
    const turn = this.turns.next();
    runInAction(() => (this.isLoadingEarlier = true));
    try {
      const earlier = await retryInForeground(() => this.fetchLines(data.from - length, data.from), turn);
      if (!turn.isOver)
        this.updateData((now) => ({ ...now, from: now.from - length, lines: joinLines(earlier, now.lines) }));
    } finally {
      runInAction(() => (this.isLoadingEarlier = false));
    }
  }

  /** Loads another time. The cloud stores a chosen period with the object. */
  loadTime(time: HistoryTime): Promise<void> {
    runInAction(() => (this.time = time));
    if ('scale' in time && !this.isSmall) {
      const { holder, oldCabinet } = this;
      holder.setValue('mobile_config.scale', time.scale);
      oldCabinet
        .setMobileConfig(holder.id, { scale: time.scale })
        .catch((failure: unknown) => logLine(`Chart period not remembered: ${failure}`));
    }
    return this.load();
  }

  toggle(id: string): void {
    const hidden = new Set(this.hiddenIds);
    if (!hidden.delete(id)) hidden.add(id);
    runInAction(() => (this.hiddenIds = hidden));
  }

  /** The legend at a moment, or with the latest values. */
  legendAt(moment?: number): readonly HistoryEntry[] {
    const { shownLines, hiddenIds, isSmall } = this;
    return historyLegend(shownLines, { moment, hiddenIds, isSmall });
  }

  private get plan(): HistoryPlan {
    return historyPlan(this.holder, this.meter);
  }

  private get objectIds(): readonly number[] {
    return [...this.plan.tables.keys()];
  }

  private get shownLines(): readonly ShownLine[] {
    return shownLinesOf(this.data?.lines ?? [], this.plan);
  }

  private timeRange(): { from: number; to: number } {
    const { time } = this;
    const now = this.controllerTime();
    if ('scale' in time) return { from: now - historyLength(time.scale), to: now };
    const [from, to] = [toControllerTime(time.from), toControllerTime(time.to)];
    return { from, to: now > from ? Math.min(now, to) : to };
  }

  /** The time of the controller's last report, by its own clock. */
  private controllerTime(): number {
    return momentAt('system_time', this.timekeeper.record.json) ?? toControllerTime(new Date());
  }

  private fetchLines(from: number, to: number): Promise<RecordedLine[]> {
    this.requestedAt = Date.now();
    const { source, isSmall, hasOneLine } = this.plan;
    const query = { objects: this.objectIds, from, to };
    return source === 'samples'
      ? fetchSampledLines(this.oldCabinet, query, hasOneLine)
      : fetchStoredLines(this.oldCabinet, query, isSmall);
  }

  private async refresh(): Promise<void> {
    const { data, state, version, isRefreshing } = this;
    if (!data || state !== 'loaded' || isRefreshing) return;
    // A chosen range of days needs no refresh once it is over.
    const isFixed = 'from' in this.time;
    if (isFixed && this.timeRange().to <= data.to) return;
    this.isRefreshing = true;
    try {
      // After a long pause, only a reloaded record tells the controller's current time.
      if (Date.now() - this.requestedAt > recordLifetime) await this.timekeeper.reload();
      const now = this.timeRange().to;
      // The controller's clock was set back: its new readings are earlier than the last ones.
      if (now < data.to - maxClockJitter) return await this.load();
      const to = Math.max(now, data.to);
      const lastTimes = data.lines.flatMap(
        ({ readings }) => readings.findLast(({ isFiller }) => !isFiller)?.time ?? [],
      );
      const newLines = await this.fetchLines(Math.max(Math.min(data.to, ...lastTimes), data.from), to);
      if (version !== this.version) return;
      this.updateData((now) => {
        // Earlier data that are still loading have to join without a gap.
        const keepsStart = isFixed || this.isSmall || this.isLoadingEarlier;
        const from = keepsStart ? now.from : now.from + to - now.to;
        return { from, to, lines: linesSince(from, joinLines(now.lines, newLines)) };
      });
    } catch (failure) {
      logLine(`Chart not refreshed: ${failure}`);
    } finally {
      this.isRefreshing = false;
    }
  }

  private updateData(change: (data: HistoryData) => HistoryData) {
    runInAction(() => (this.data = change(this.data!)));
  }
}

/** Drops earlier readings, except the one that held at `from`. */
function linesSince(from: number, lines: readonly RecordedLine[]): RecordedLine[] {
  return lines.map((line) => {
    const begin = line.readings.findLastIndex(({ time }) => time <= from);
    return begin > 0 ? { ...line, readings: line.readings.slice(begin) } : line;
  });
}

/** Joins the lines of two responses; a line may be in only one of them. */
function joinLines(earlier: readonly RecordedLine[], later: readonly RecordedLine[]): RecordedLine[] {
  const isSame = (one: RecordedLine) => (other: RecordedLine) =>
    one.object === other.object && one.index === other.index;
  const joined = earlier.map((line) => {
    const readings = joinReadings(line.readings, later.find(isSame(line))?.readings ?? []);
    return { ...line, readings };
  });
  return [...joined, ...later.filter((line) => !earlier.some(isSame(line)))];
}
