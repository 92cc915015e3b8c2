import { readJsonPath } from '../json/read';
import { kindCodeOf } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

/** What the wireless socket calls out of reach, off and on, in the codes of all other outputs. */
const socketCodes: Readonly<Record<number, number>> = { 1: 255, 3: 30, 4: 31 };

export const isSocket = (record: ObjectRecord) => kindCodeOf(record) === 6944;

/** The code of what a switched output does: 30 is off, 31 on, 255 out of reach. */
export function outputCode(record: ObjectRecord): number | undefined {
  const read = (...keys: string[]) => readJsonPath(keys, record.json, 'integer');
  const code = read('state', 'state', 'val') ?? read('state', 'state', 'code');
  if (!isSocket(record)) return code;
  return read('connection') === 0 ? 255 : socketCodes[code ?? 0];
}
