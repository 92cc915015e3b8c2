import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { type Line, lineOf, settingLinesOf } from './chartLines';
import { states } from './codes';
import { frequentChanges, scheduledState } from './dailyStates';
import { getOrCreate } from './getOrCreate';
import { PastReadings } from './pastReadings';
import { StepHistory } from './stepHistory';

const minute = 60_000;
const statePath = 'state.status';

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
 * readings, are generated from daily curves and states, so that they lead to the current values.
 */
export class Past {
  private histories = new WeakMap<JsonMap, Map<string, StepHistory>>();
  private readonly pastReadings = new PastReadings();

  constructor(private readonly systemOf: (object: JsonMap) => JsonMap | undefined) {}

  /** Forgets recorded changes, as if the current values had held for hours. */
  forgetChanges() {
    this.histories = new WeakMap();
  }

  /** Records changes. Must be called before and after each change of an object. */
  record(object: JsonMap) {
    this.stateOf(object).record(read(object, statePath));
    for (const line of settingLinesOf(object)) this.settingOf(object, line).record(read(object, line.path));
  }

  /** The states of an object, in order. */
  spans(object: JsonMap, from: number, to: number): Span[] {
    const history = this.stateOf(object);
    const system = this.systemStateOf(object);
    const times = [from, ...history.changesIn(from, to)];
    for (let time = minute * Math.ceil((from + 1) / minute); time < to; time += minute) times.push(time);
    const spans: Span[] = [];
    for (const time of times.toSorted((one, other) => one - other)) {
      const value = system?.valueAt(time) === states.noConnection ? undefined : history.valueAt(time);
      const span = value === frequentChanges ? { from: time, isFrequent: true } : { from: time, value };
      const last = spans.at(-1);
      if (!last || last.value !== span.value || last.isFrequent !== span.isFrequent) spans.push(span);
    }
    return spans;
  }

  /** The times of the changes of state that were recorded. */
  recordedStateTimes(object: JsonMap, from: number, to: number): number[] {
    return this.stateOf(object).changesIn(from, to);
  }

  /** The value of a chart line at a time, if it is known. */
  valueAt(object: JsonMap, lineNumber: number, time: number): number | undefined {
    const line = lineOf(object, lineNumber);
    if (!line || this.systemStateOf(object)?.valueAt(time) === states.noConnection) return undefined;
    if (line.isSetting) return this.settingOf(object, line).valueAt(time);
    const currentValue = read(object, line.path) ?? line.usualValue;
    return this.pastReadings.valueAt(object, time, currentValue, { ...line, index: lineNumber });
  }

  /** Whether a chart line shows a setting. */
  isSetting(object: JsonMap, lineNumber: number): boolean {
    return lineOf(object, lineNumber)?.isSetting === true;
  }

  private stateOf(object: JsonMap): StepHistory {
    const current = read(object, statePath);
    const isUsual = current !== states.noConnection && current !== states.notConnected && current !== states.alarm;
    const usualState = isUsual ? current : this.systemOf(object) === object ? states.connected : states.normal;
    return this.historyOf(object, statePath, current, (time) => scheduledState(object, time) ?? usualState);
  }

  private settingOf(object: JsonMap, { path, usualValue, curve }: Line): StepHistory {
    const current = read(object, path) ?? usualValue;
    const base = current - curve(Date.now(), 0);
    return this.historyOf(object, path, current, (time) => base + curve(time, 0));
  }

  private historyOf(object: JsonMap, path: string, ...args: ConstructorParameters<typeof StepHistory>): StepHistory {
    return getOrCreate(
      getOrCreate(this.histories, object, () => new Map()),
      path,
      () => new StepHistory(...args),
    );
  }

  /** The states of an object's controller. While it is offline, nothing is known of the object. */
  private systemStateOf(object: JsonMap): StepHistory | undefined {
    const system = this.systemOf(object);
    return system && system !== object ? this.stateOf(system) : undefined;
  }
}
