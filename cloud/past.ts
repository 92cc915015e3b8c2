import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { habitAt, type Line, lineOf, often, setLinesOf } from './habits';

const minute = 60_000;
const day = 24 * 60 * minute;
const statePath = 'state.status';
const states = { lost: 0, notConnected: 1, connected: 3, normal: 7, alarm: 8 };

const read = (object: JsonMap, path: string) => readJsonPath(path.split('.'), object, 'number');

/** A state or a setting: it holds until something changes it. What lies before the first change is usual. */
class Held {
  private readonly made = Date.now();
  private readonly changes: { time: number; value: number | undefined }[] = [];
  private begin?: number;

  constructor(
    private readonly first: number | undefined,
    private readonly usual: (time: number) => number | undefined,
  ) {}

  note(value: number | undefined) {
    const last = this.changes.at(-1) ?? { value: this.first };
    if (last.value !== value) this.changes.push({ time: Date.now(), value });
  }

  at(time: number): number | undefined {
    const last = this.changes.findLast((change) => change.time <= time);
    return last ? last.value : time >= this.since() ? this.first : this.usual(time);
  }

  changesIn(from: number, to: number): number[] {
    return this.changes.map(({ time }) => time).filter((time) => time > from && time < to);
  }

  /** The first value has held for as long as the day's course left it alone. */
  private since(): number {
    if (this.begin !== undefined) return this.begin;
    const last = this.usual(this.made);
    let begin = this.made;
    while (this.made - begin < day && this.usual(begin - minute) === last) begin -= minute;
    return (this.begin = begin);
  }
}

/** From this time on a value held, or nothing is known. */
export interface Span {
  from: number;
  value?: number;
  /** It changed too often to tell. */
  isFrequent?: boolean;
}

/**
 * What the objects of a home have shown. Changes of states and settings are kept as they happen; what lies before
 * them, and all readings, follow the habits of a house and lead to what an object shows now.
 */
export class Past {
  private held = new WeakMap<JsonMap, Map<string, Held>>();
  private readonly levels = new WeakMap<JsonMap, Map<number, number>>();

  constructor(private readonly systemOf: (object: JsonMap) => JsonMap | undefined) {}

  /** What an object shows now, it has shown for hours. */
  settle() {
    this.held = new WeakMap();
  }

  /** To be called before and after each change of an object. */
  note(object: JsonMap) {
    this.stateOf(object).note(read(object, statePath));
    for (const line of setLinesOf(object)) this.settingOf(object, line).note(read(object, line.path));
  }

  /** The states of an object, in order. */
  spans(object: JsonMap, from: number, to: number): Span[] {
    const held = this.stateOf(object);
    const times = [from, ...held.changesIn(from, to)];
    for (let time = minute * Math.ceil((from + 1) / minute); time < to; time += minute) times.push(time);
    const spans: Span[] = [];
    for (const time of times.toSorted((one, other) => one - other)) {
      const value = this.isReached(object, time) ? held.at(time) : undefined;
      const span = value === often ? { from: time, isFrequent: true } : { from: time, value };
      const last = spans.at(-1);
      if (!last || last.value !== span.value || last.isFrequent !== span.isFrequent) spans.push(span);
    }
    return spans;
  }

  /** What a line of numbers showed, if anything. */
  valueAt(object: JsonMap, line: number, time: number): number | undefined {
    const known = lineOf(object, line);
    if (!known || !this.isReached(object, time)) return undefined;
    if (known.isSet) return this.settingOf(object, known).at(time);
    const { path, usual, curve, least = -Infinity, most = Infinity } = known;
    const now = Date.now();
    const id = Number(object.id);
    const shown = (read(object, path) ?? usual) - curve(now, id);
    const level = kept(
      kept(this.levels, object, () => new Map()),
      line,
      () => shown,
    );
    // What has moved it lately fades away into the past
    const value = level + curve(time, id) + (shown - level) * Math.exp((time - now) / (20 * minute));
    return Number(Math.min(most, Math.max(least, value)).toFixed(2));
  }

  /** Whether a line shows what somebody sets. */
  isSet(object: JsonMap, line: number): boolean {
    return lineOf(object, line)?.isSet === true;
  }

  private stateOf(object: JsonMap): Held {
    const now = read(object, statePath);
    const isUsual = now !== states.lost && now !== states.notConnected && now !== states.alarm;
    const usual = isUsual ? now : this.systemOf(object) === object ? states.connected : states.normal;
    return this.heldAt(object, statePath, now, (time) => habitAt(object, time) ?? usual);
  }

  private settingOf(object: JsonMap, { path, usual, curve }: Line): Held {
    const now = read(object, path) ?? usual;
    const level = now - curve(Date.now(), 0);
    return this.heldAt(object, path, now, (time) => level + curve(time, 0));
  }

  private heldAt(object: JsonMap, path: string, ...about: ConstructorParameters<typeof Held>): Held {
    return kept(
      kept(this.held, object, () => new Map()),
      path,
      () => new Held(...about),
    );
  }

  /** While its controller was out of reach, nobody heard of a device. */
  private isReached(object: JsonMap, time: number): boolean {
    const system = this.systemOf(object);
    return !system || system === object || this.stateOf(system).at(time) !== states.lost;
  }
}

interface Keeper<K, V> {
  get(key: K): V | undefined;
  set(key: K, value: V): unknown;
}

function kept<K, V>(all: Keeper<K, V>, key: K, make: () => V): V {
  let found = all.get(key);
  if (found === undefined) all.set(key, (found = make()));
  return found;
}
