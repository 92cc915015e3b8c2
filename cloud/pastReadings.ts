import type { JsonMap } from '../src/core/json/json';
import type { Curve } from './curves';
import { getOrCreate } from './getOrCreate';

const minute = 60_000;

interface ReadingLine {
  /** The number of the chart line. */
  index: number;
  curve: Curve;
  min?: number;
  max?: number;
}

/** Generates the past readings of objects from daily curves, so that they lead to the current values. */
export class PastReadings {
  /** By object and chart line, the value around which the readings vary. */
  private readonly baseValues = new WeakMap<JsonMap, Map<number, number>>();

  valueAt(object: JsonMap, time: number, currentValue: number, line: ReadingLine): number {
    const { index, curve, min = -Infinity, max = Infinity } = line;
    const now = Date.now();
    const id = Number(object.id);
    const currentBase = currentValue - curve(now, id);
    const baseValues = getOrCreate(this.baseValues, object, () => new Map<number, number>());
    const base = getOrCreate(baseValues, index, () => currentBase);
    // Recent changes of the value fade away towards the past
    const value = base + curve(time, id) + (currentBase - base) * Math.exp((time - now) / (20 * minute));
    return Number(Math.min(max, Math.max(min, value)).toFixed(2));
  }
}
