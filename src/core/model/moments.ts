import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** Timestamps from this value on are in milliseconds, smaller ones in seconds. */
const leastMilliseconds = 100_000_000_000;

export const inMilliseconds = (moment: number): number => (moment < leastMilliseconds ? moment * 1000 : moment);

/**
 * A time of an old-cabinet object in milliseconds: the controller's clock in its last report, or when the cloud last
 * heard from it. Undefined if the controller's clock was never set, which the cloud sends as 0.
 */
export function momentAt(key: 'system_time' | 'system_connection_time', json: JsonMap): number | undefined {
  const moment = readJsonPath([key], json, 'integer');
  return moment ? inMilliseconds(moment) : undefined;
}
