import { kindCodeOf } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

/** By the kind of the adapter. */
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

/** What an adapter and its boiler speak with each other; nothing where that has no name, or the device is no adapter. */
export const boilerBus = (adapter: ObjectRecord): string => buses[kindCodeOf(adapter) ?? 0] ?? '';
