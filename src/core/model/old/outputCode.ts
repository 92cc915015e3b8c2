import { readJsonPath } from '../../json/read';
import { kindCodeOf } from './kinds';
import { deviceStates } from './records/devices';
import type { ObjectRecord } from './records/objectRecord';

/** Wireless sockets have state codes of their own. */
export const socketStates = { offline: 1, off: 3, on: 4 };
const statesOfSockets: Readonly<Record<number, number>> = {
  [socketStates.offline]: deviceStates.offline,
  [socketStates.off]: deviceStates.off,
  [socketStates.on]: deviceStates.on,
};

const wirelessSocket = 6944;
export const isSocket = (record: ObjectRecord) => kindCodeOf(record) === wirelessSocket;

/** The state code of a switched output, one of `deviceStates`. */
export function outputCode(record: ObjectRecord): number | undefined {
  const read = (...keys: string[]) => readJsonPath(keys, record.json, 'integer');
  const code = read('state', 'state', 'val') ?? read('state', 'state', 'code');
  if (!isSocket(record)) return code;
  return read('connection') === 0 ? deviceStates.offline : statesOfSockets[code ?? 0];
}
