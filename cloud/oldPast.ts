import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { hourOf } from './curves';
import { getOrCreate } from './getOrCreate';
import { fails, type OldLine, oldLinesOf, styles } from './oldHabits';
import { StepHistory } from './stepHistory';

const minute = 60_000;
const hour = 60 * minute;

const ranges: Readonly<Record<string, { least: number; most?: number }>> = {
  '%': { least: 0, most: 100 },
  W: { least: 0 },
  kW: { least: 0 },
  kWh: { least: 0 },
  bar: { least: 0 },
};

/** Stands for a missing value. */
export const noValue = 32767;
const noFlow = 255;

export interface OldReading {
  time: number;
  value: number;
  /** Whether the sensor has failed; the value is then an error code. */
  isFault?: boolean;
}
const sensorFault = 17;

/** The history of the objects of an old-cabinet home, like that of the new cabinet in "past.ts". */
export class OldPast {
  private readonly histories = new WeakMap<JsonMap, Map<OldLine['index'], StepHistory>>();
  private readonly levels = new WeakMap<JsonMap, Map<OldLine['index'], number>>();
  private readonly lostAt = new WeakMap<JsonMap, number>();

  constructor(private readonly systemOf: (record: JsonMap) => JsonMap | undefined) {}

  /** Records states and settings. Must be called on every read. */
  note(record: JsonMap) {
    for (const line of oldLinesOf(record))
      if (line.style !== styles.line) this.historyOf(record, line).note(shownBy(record, line));
  }

  /** Readings at each step; of states and settings also at each change. */
  readings(record: JsonMap, line: OldLine, from: number, to: number, step: number): OldReading[] {
    const times = line.style === styles.line ? [] : this.historyOf(record, line).changesIn(from, to);
    const end = Math.min(to, this.lastHeard(record));
    for (let time = step * Math.ceil(from / step); time <= end; time += step) times.push(time);
    const found = times.toSorted((one, other) => one - other).map((time) => this.readingAt(record, line, time));
    return found.filter(({ value }, index) => value !== noValue || found[index - 1]?.value !== noValue);
  }

  readingAt(record: JsonMap, line: OldLine, time: number): OldReading {
    if (line.style !== styles.line) return { time, value: this.historyOf(record, line).at(time)! };
    const now = Date.now();
    const id = Number(record.id);
    const current = shownBy(record, line);
    if (current === noValue || current === noFlow) return { time, value: current };
    // There are no data for an hour each night
    if (Math.floor(hourOf(time)) === 3 && now - time > hour) return { time, value: noValue };
    if (fails(time, id) && now - time > hour) return { time, value: sensorFault, isFault: true };
    const shown = current - line.curve(now, id);
    const level = getOrCreate(
      getOrCreate(this.levels, record, () => new Map()),
      line.index,
      () => shown,
    );
    const value = level + line.curve(time, id) + (shown - level) * Math.exp((time - now) / (20 * minute));
    const { least = -Infinity, most = Infinity } = ranges[line.unit] ?? {};
    return { time, value: Number(Math.min(most, Math.max(least, value)).toFixed(2)) };
  }

  private historyOf(record: JsonMap, line: OldLine): StepHistory {
    const make = () => {
      const now = shownBy(record, line);
      const isSetting = line.style === styles.level;
      const shift = isSetting ? now - line.curve(Date.now(), 0) : 0;
      return new StepHistory(now, (time) => shift + line.curve(time, isSetting ? 0 : Number(record.id)));
    };
    return getOrCreate(
      getOrCreate(this.histories, record, () => new Map()),
      line.index,
      make,
    );
  }

  /** The time of an object's last reading, if its controller is offline. */
  private lastHeard(record: JsonMap): number {
    const system = this.systemOf(record);
    if (system?.system_connection_status !== 0) return Infinity;
    return getOrCreate(this.lostAt, system, () => Date.now() - 3 * hour);
  }
}

function shownBy(record: JsonMap, { path, usual, curve, style }: OldLine): number {
  const shown = path === undefined ? undefined : readJsonPath(path.split('.'), record, 'number');
  if (shown !== undefined) return shown;
  return style === styles.states ? curve(Date.now(), Number(record.id)) : usual;
}
