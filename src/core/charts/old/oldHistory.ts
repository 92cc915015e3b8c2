import { compareStructural, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { Foreground } from '../../api/foreground';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { retryInForeground } from '../../loading';
import { logLine } from '../../log/logLine';
import { intervalPresets } from '../../model/choices';
import { momentAt } from '../../model/moments';
import type { ObjectHolder } from '../../objects/objectHolder';
import { translate } from '../../texts/translate';
import { Turns } from '../../turns';
import { type HistoryPlan, historyPlan } from './historyPlan';
import { type HistoryLine, numberedLine } from './lineTables';
import {
  codeOf,
  colourOf,
  drawHistory,
  hasStates,
  type HistoryPicture,
  type ShownLine,
  stateOf,
  stripOf,
} from './picture';
import {
  askSamples,
  askStored,
  joinReadings,
  type Reading,
  type RecordedLine,
  withoutIsolatedFillers,
} from './readings';

/** A period by its index in `intervalPresets`, or days that the user has chosen. */
export type HistoryTime = { scale: number } | { from: Date; to: Date };

/** One line of the legend, at a moment or with its latest value. */
export interface HistoryEntry {
  id: string;
  name: string;
  /** A value with its unit, or the name of a state. */
  text: string;
  colour?: string;
  isStates: boolean;
  isHidden: boolean;
}

interface Drawn {
  from: number;
  to: number;
  lines: readonly RecordedLine[];
}

const hour = 3_600_000;
const maxEarlierTime = 14 * 24 * hour;
const recordLifetime = 60_000;
const none = '-';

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
  private hidden: ReadonlySet<string> = new Set();
  private drawn: Drawn | undefined = undefined;
  private isRefreshing = false;
  private askedAt = 0;
  /** The objects whose lines were last loaded. */
  private loaded: readonly number[] = [];
  private readonly turns = new Turns();

  constructor(
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest' | 'setMobileConfig'>,
    readonly holder: ObjectHolder,
    private readonly meter?: 'energy' | 'power',
    /** The object that tells the controller's time. */
    private readonly timekeeper = holder,
  ) {
    makeObservable<OldHistory, 'hidden' | 'drawn' | 'plan' | 'shown'>(this, {
      time: observableRef,
      state: observable,
      isLoadingEarlier: observable,
      version: observable,
      hidden: observableRef,
      drawn: observableRef,
      // Compared by structure: the object is refetched often, but its lines hardly ever change.
      plan: computed({ equals: compareStructural }),
      shown: computed,
      picture: computed,
    });
    this.time = { scale: this.isSmall ? 1 : (holder.record.scale ?? 0) };
  }

  /** Small cards offer six periods and no full screen. */
  get isSmall(): boolean {
    return this.plan.isSmall;
  }

  get from(): number {
    return this.drawn?.from ?? 0;
  }

  get to(): number {
    return this.drawn?.to ?? 0;
  }

  /** Undefined until the first data have arrived. */
  get picture(): HistoryPicture | undefined {
    const { drawn, plan, hidden } = this;
    return (
      drawn &&
      drawHistory(
        this.shown.filter(({ id }) => !hidden.has(id)),
        drawn.to,
        plan,
      )
    );
  }

  /** Never rejects; `state` tells the result. A response for a previously chosen time is dropped. */
  async load(): Promise<void> {
    const turn = this.turns.next();
    const { from, to } = this.window();
    this.loaded = this.objects;
    runInAction(() => (this.state = 'loading'));
    try {
      const lines = await retryInForeground(() => this.ask(from, to), turn);
      if (turn.isOver) return;
      runInAction(() => {
        this.drawn = { from, to, lines: linesSince(from, lines) };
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
    const { pause } = this.plan;
    const stopAsking = foreground.poll(pause, () => {
      // Skips the refresh right after a load. The difference is absolute, since a fast clock may have been corrected.
      if (Math.abs(Date.now() - this.askedAt) > pause / 2) void this.refresh();
    });
    // An object that has joined since, such as a thermostat's floor, needs the whole time, not only new readings.
    const stopWatching = reaction(
      () => this.objects,
      (objects) => objects.some((id) => !this.loaded.includes(id)) && void this.load(),
      { fireImmediately: true },
    );
    return () => {
      stopAsking();
      stopWatching();
    };
  }

  /** Adds as much earlier time as is shown, at most two weeks. Rejects if the request fails; it can be repeated. */
  async loadEarlier(): Promise<void> {
    const { drawn, isLoadingEarlier } = this;
    if (!drawn || isLoadingEarlier) return;
    const length = Math.min(drawn.to - drawn.from, maxEarlierTime);
    const since = this.version;
    runInAction(() => (this.isLoadingEarlier = true));
    try {
      const earlier = await this.ask(drawn.from - length, drawn.from);
      const isOver = since !== this.version;
      if (!isOver) this.add((now) => ({ ...now, from: now.from - length, lines: joinLines(earlier, now.lines) }));
    } finally {
      runInAction(() => (this.isLoadingEarlier = false));
    }
  }

  /** Loads another time. The cloud stores a chosen period with the object. */
  choose(time: HistoryTime): Promise<void> {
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
    const hidden = new Set(this.hidden);
    if (!hidden.delete(id)) hidden.add(id);
    runInAction(() => (this.hidden = hidden));
  }

  /** Values first, then states; the boiler's errors come last in each group. */
  legendAt(moment?: number): readonly HistoryEntry[] {
    const isLast = ({ index }: ShownLine) => index === 9;
    const inOrder = [...this.shown].sort(
      (one, other) => Number(hasStates(one)) - Number(hasStates(other)) || Number(isLast(one)) - Number(isLast(other)),
    );
    return inOrder.flatMap((line) => {
      const { id, look, readings } = line;
      if (!readings.length || (look.isErrors && !stripOf(line, this.to).length)) return [];
      const reading = readingAt(readings, moment);
      const isHidden = this.hidden.has(id);
      const { text, colour } = this.describe(line, reading);
      // A hidden line needs a text, so that it can be found.
      const word = !text && !look.name && isHidden ? (look.otherState?.text ?? '') : text;
      return { id, name: look.name, text: word, colour, isStates: hasStates(line), isHidden };
    });
  }

  private get plan(): HistoryPlan {
    return historyPlan(this.holder, this.meter);
  }

  private get objects(): readonly number[] {
    return [...this.plan.tables.keys()];
  }

  /** The loaded lines that are to be shown, in the order of the tables. */
  private get shown(): readonly ShownLine[] {
    const { tables, hasOthers, isSmall } = this.plan;
    const found = (this.drawn?.lines ?? []).flatMap((line): ShownLine[] => {
      const look = tables.get(line.object)?.get(line.index) ?? (hasOthers ? numberedLine(line.index) : undefined);
      if (!look) return [];
      const readings = measured(look, isSmall ? withoutIsolatedFillers(line.readings) : line.readings);
      return [{ ...line, readings, id: `${line.object}-${line.index}`, look }];
    });
    const order = [...tables].flatMap(([object, table]) => Array.from(table.keys(), (index) => `${object}-${index}`));
    const placeOf = ({ id, index }: ShownLine) => (order.includes(id) ? order.indexOf(id) : order.length + index);
    return found.sort((one, other) => placeOf(one) - placeOf(other));
  }

  private describe(line: ShownLine, reading: Reading | undefined): Pick<HistoryEntry, 'text' | 'colour'> {
    const { look } = line;
    if (!reading) return { text: '', colour: hasStates(line) ? undefined : look.colour };
    const { fault, value, error, isAlarm } = reading;
    if (fault !== undefined) return { text: `${translate('No data')} (E${fault.toFixed(0)})`, colour: look.colour };
    if (!hasStates(line)) return { text: error ?? valueText(look, value), colour: colourOf(look, isAlarm) };
    const code = codeOf(look, reading);
    if (code === undefined) return { text: none };
    const state = stateOf(look, code);
    if (!state) return { text: this.isSmall ? String(code) : '', colour: look.colour };
    return { ...state, text: (look.isErrors && error) || state.text };
  }

  private window(): { from: number; to: number } {
    const { time } = this;
    const now = this.clock();
    if ('scale' in time) return { from: now - historyLength(time.scale), to: now };
    const [from, to] = [toControllerTime(time.from), toControllerTime(time.to)];
    return { from, to: now > from ? Math.min(now, to) : to };
  }

  /** The time of the controller's last report, by its own clock. */
  private clock(): number {
    return momentAt('system_time', this.timekeeper.record.json) ?? toControllerTime(new Date());
  }

  private ask(from: number, to: number): Promise<RecordedLine[]> {
    this.askedAt = Date.now();
    const { source, isSmall, isSingle } = this.plan;
    const question = { objects: this.objects, from, to };
    return source === 'samples'
      ? askSamples(this.oldCabinet, question, isSingle)
      : askStored(this.oldCabinet, question, isSmall);
  }

  private async refresh(): Promise<void> {
    const { drawn, state, version, isRefreshing } = this;
    if (!drawn || state !== 'loaded' || isRefreshing) return;
    // A chosen range of days needs no refresh once it is over.
    const isFixed = 'from' in this.time;
    if (isFixed && this.window().to <= drawn.to) return;
    this.isRefreshing = true;
    try {
      // After a long pause, only a reloaded record tells the controller's current time.
      if (Date.now() - this.askedAt > recordLifetime) await this.timekeeper.reload();
      const to = Math.max(this.window().to, drawn.to);
      const ends = drawn.lines.flatMap(({ readings }) => readings.findLast(({ isFiller }) => !isFiller)?.time ?? []);
      const news = await this.ask(Math.max(Math.min(drawn.to, ...ends), drawn.from), to);
      if (version !== this.version) return;
      this.add((now) => {
        const from = isFixed ? now.from : now.from + to - now.to;
        return { from, to, lines: linesSince(from, joinLines(now.lines, news)) };
      });
    } catch (failure) {
      logLine(`Chart not refreshed: ${failure}`);
    } finally {
      this.isRefreshing = false;
    }
  }

  private add(change: (drawn: Drawn) => Drawn) {
    runInAction(() => (this.drawn = change(this.drawn!)));
  }
}

/** Drops earlier readings, except the one that held at `from`. */
function linesSince(from: number, lines: readonly RecordedLine[]): RecordedLine[] {
  return lines.map((line) => {
    const begin = line.readings.findLastIndex(({ time }) => time <= from);
    return begin > 0 ? { ...line, readings: line.readings.slice(begin) } : line;
  });
}

function readingAt(readings: readonly Reading[], moment = Infinity): Reading | undefined {
  return readings.findLast(({ time }) => time <= moment);
}

/** Boilers write 255 for a flow or a pressure that they don't measure. */
function measured({ scale }: HistoryLine, readings: readonly Reading[]): readonly Reading[] {
  if (scale !== 'flow' && scale !== 'pressure') return readings;
  const real = readings.map((reading) => (reading.value === 255 ? { ...reading, value: undefined } : reading));
  return real.some(({ value, fault }) => value !== undefined || fault !== undefined) ? real : [];
}

function valueText({ decimals, unit = '' }: HistoryLine, value: number | undefined): string {
  if (value === undefined) return none;
  return (decimals === undefined ? String(Number(value.toFixed(3))) : value.toFixed(decimals)) + unit;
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
