import { kindCodeOf } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

/** By the adapter's kind code. */
const buses: Readonly<Record<number, string>> = {
  1: 'OpenTherm',
  2: 'eBus',
  3: 'OpenTherm',
  4: 'eBus',
  5: 'Navien',
  29: 'Lemax',
  30: 'Arderia',
  31: 'Rinnai',
  32: 'BSB',
};

/** The protocol between an adapter and its boiler. Empty if it has no name, or if the device is no adapter. */
export const boilerBus = (adapter: ObjectRecord): string => buses[kindCodeOf(adapter) ?? 0] ?? '';
