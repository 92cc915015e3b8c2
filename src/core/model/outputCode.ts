import { readJsonPath } from '../json/read';
import { kindCodeOf } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

/** Maps the wireless socket's codes for offline, off and on to those of all other outputs. */
const socketCodes: Readonly<Record<number, number>> = { 1: 255, 3: 30, 4: 31 };

export const isSocket = (record: ObjectRecord) => kindCodeOf(record) === 6944;

/** The state code of a switched output: 30 is off, 31 on, 255 offline. */
export function outputCode(record: ObjectRecord): number | undefined {
  const read = (...keys: string[]) => readJsonPath(keys, record.json, 'integer');
  const code = read('state', 'state', 'val') ?? read('state', 'state', 'code');
  if (!isSocket(record)) return code;
  return read('connection') === 0 ? 255 : socketCodes[code ?? 0];
}
