import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** Later dates than this are told in milliseconds, others in seconds. */
const leastMilliseconds = 100_000_000_000;

export const inMilliseconds = (moment: number): number => (moment < leastMilliseconds ? moment * 1000 : moment);

/**
 * A moment of an old-cabinet object, in milliseconds: what its controller's clock showed when it last told something,
 * or when it was last heard. A clock that was never set comes as 0, and tells nothing.
 */
export function momentAt(key: 'system_time' | 'system_connection_time', json: JsonMap): number | undefined {
  const moment = readJsonPath([key], json, 'integer');
  return moment ? inMilliseconds(moment) : undefined;
}
