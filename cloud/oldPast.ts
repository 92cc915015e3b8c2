import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { hourOf } from './curves';
import { getOrCreate } from './getOrCreate';
import { failureCurve, type OldLine, oldLinesOf, styles } from './oldChartLines';
import { PastReadings } from './pastReadings';
import { StepHistory } from './stepHistory';

const minute = 60_000;
const hour = 60 * minute;

const rangesByUnit: Readonly<Record<string, { min: number; max?: number }>> = {
  '%': { min: 0, max: 100 },
  W: { min: 0 },
  kW: { min: 0 },
  kWh: { min: 0 },
  bar: { min: 0 },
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
  private readonly pastReadings = new PastReadings();
  private readonly lostAt = new WeakMap<JsonMap, number>();

  constructor(private readonly systemOf: (record: JsonMap) => JsonMap | undefined) {}

  /** Records states and settings. Must be called on every read. */
  record(record: JsonMap) {
    for (const line of oldLinesOf(record))
      if (line.style !== styles.line) this.historyOf(record, line).record(currentValue(record, line));
  }

  /** Readings at each step; of states and settings also at each change. */
  readings(record: JsonMap, line: OldLine, from: number, to: number, step: number): OldReading[] {
    const times = line.style === styles.line ? [] : this.historyOf(record, line).changesIn(from, to);
    const lastTime = Math.min(to, this.lastReadingTime(record));
    for (let time = step * Math.ceil(from / step); time <= lastTime; time += step) times.push(time);
    const readings = times.toSorted((one, other) => one - other).map((time) => this.readingAt(record, line, time));
    return readings.filter(({ value }, index) => value !== noValue || readings[index - 1]?.value !== noValue);
  }

  readingAt(record: JsonMap, line: OldLine, time: number): OldReading {
    if (line.style !== styles.line) return { time, value: this.historyOf(record, line).valueAt(time)! };
    const current = currentValue(record, line);
    if (current === noValue || current === noFlow) return { time, value: current };
    const isRecent = Date.now() - time <= hour;
    // There are no data for an hour each night
    if (!isRecent && Math.floor(hourOf(time)) === 3) return { time, value: noValue };
    if (!isRecent && failureCurve(time, Number(record.id))) return { time, value: sensorFault, isFault: true };
    const value = this.pastReadings.valueAt(record, time, current, { ...line, ...rangesByUnit[line.unit] });
    return { time, value };
  }

  private historyOf(record: JsonMap, line: OldLine): StepHistory {
    const createHistory = () => {
      const current = currentValue(record, line);
      const isSetting = line.style === styles.level;
      const difference = isSetting ? current - line.curve(Date.now(), 0) : 0;
      return new StepHistory(current, (time) => difference + line.curve(time, isSetting ? 0 : Number(record.id)));
    };
    return getOrCreate(
      getOrCreate(this.histories, record, () => new Map()),
      line.index,
      createHistory,
    );
  }

  /** The time of an object's last reading, if its controller is offline. */
  private lastReadingTime(record: JsonMap): number {
    const system = this.systemOf(record);
    if (system?.system_connection_status !== 0) return Infinity;
    return getOrCreate(this.lostAt, system, () => Date.now() - 3 * hour);
  }
}

function currentValue(record: JsonMap, { path, usualValue, curve, style }: OldLine): number {
  const stored = path === undefined ? undefined : readJsonPath(path.split('.'), record, 'number');
  if (stored !== undefined) return stored;
  return style === styles.states ? curve(Date.now(), Number(record.id)) : usualValue;
}
