import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { getOrCreate } from './getOrCreate';
import { habitAt, type Line, lineOf, often, setLinesOf } from './habits';
import { StepHistory } from './stepHistory';

const minute = 60_000;
const statePath = 'state.status';
const states = { lost: 0, notConnected: 1, connected: 3, normal: 7, alarm: 8 };

const read = (object: JsonMap, path: string) => readJsonPath(path.split('.'), object, 'number');

/** A value from a time on; without a value nothing is known. */
export interface Span {
  from: number;
  value?: number;
  /** Whether it changed too often to list. */
  isFrequent?: boolean;
}

/**
 * The history of a home's objects. Changes of states and settings are recorded as they happen. Earlier ones, and all
 * readings, are generated from the habits of a house, so that they lead to the current values.
 */
export class Past {
  private histories = new WeakMap<JsonMap, Map<string, StepHistory>>();
  private readonly levels = new WeakMap<JsonMap, Map<number, number>>();

  constructor(private readonly systemOf: (object: JsonMap) => JsonMap | undefined) {}

  /** Forgets recorded changes, as if the current values had held for hours. */
  settle() {
    this.histories = new WeakMap();
  }

  /** Records changes. Must be called before and after each change of an object. */
  note(object: JsonMap) {
    this.stateOf(object).note(read(object, statePath));
    for (const line of setLinesOf(object)) this.settingOf(object, line).note(read(object, line.path));
  }

  /** The states of an object, in order. */
  spans(object: JsonMap, from: number, to: number): Span[] {
    const history = this.stateOf(object);
    const system = this.systemStateOf(object);
    const times = [from, ...history.changesIn(from, to)];
    for (let time = minute * Math.ceil((from + 1) / minute); time < to; time += minute) times.push(time);
    const spans: Span[] = [];
    for (const time of times.toSorted((one, other) => one - other)) {
      const value = system?.at(time) === states.lost ? undefined : history.at(time);
      const span = value === often ? { from: time, isFrequent: true } : { from: time, value };
      const last = spans.at(-1);
      if (!last || last.value !== span.value || last.isFrequent !== span.isFrequent) spans.push(span);
    }
    return spans;
  }

  /** The times of the changes of state that were recorded. */
  newStates(object: JsonMap, from: number, to: number): number[] {
    return this.stateOf(object).changesIn(from, to);
  }

  /** The value of a chart line at a time, if it is known. */
  valueAt(object: JsonMap, line: number, time: number): number | undefined {
    const known = lineOf(object, line);
    if (!known || this.systemStateOf(object)?.at(time) === states.lost) return undefined;
    if (known.isSet) return this.settingOf(object, known).at(time);
    const { path, usual, curve, least = -Infinity, most = Infinity } = known;
    const now = Date.now();
    const id = Number(object.id);
    const shown = (read(object, path) ?? usual) - curve(now, id);
    const level = getOrCreate(
      getOrCreate(this.levels, object, () => new Map()),
      line,
      () => shown,
    );
    // Recent changes of the value fade away towards the past
    const value = level + curve(time, id) + (shown - level) * Math.exp((time - now) / (20 * minute));
    return Number(Math.min(most, Math.max(least, value)).toFixed(2));
  }

  /** Whether a chart line shows a setting. */
  isSet(object: JsonMap, line: number): boolean {
    return lineOf(object, line)?.isSet === true;
  }

  private stateOf(object: JsonMap): StepHistory {
    const now = read(object, statePath);
    const isUsual = now !== states.lost && now !== states.notConnected && now !== states.alarm;
    const usual = isUsual ? now : this.systemOf(object) === object ? states.connected : states.normal;
    return this.historyOf(object, statePath, now, (time) => habitAt(object, time) ?? usual);
  }

  private settingOf(object: JsonMap, { path, usual, curve }: Line): StepHistory {
    const now = read(object, path) ?? usual;
    const level = now - curve(Date.now(), 0);
    return this.historyOf(object, path, now, (time) => level + curve(time, 0));
  }

  private historyOf(object: JsonMap, path: string, ...about: ConstructorParameters<typeof StepHistory>): StepHistory {
    return getOrCreate(
      getOrCreate(this.histories, object, () => new Map()),
      path,
      () => new StepHistory(...about),
    );
  }

  /** The states of an object's controller. While it is offline, nothing is known of the object. */
  private systemStateOf(object: JsonMap): StepHistory | undefined {
    const system = this.systemOf(object);
    return system && system !== object ? this.stateOf(system) : undefined;
  }
}
