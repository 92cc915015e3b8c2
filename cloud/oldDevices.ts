import type { JsonMap } from '../src/core/json/json';
import { oldStates } from './oldCodes';

/** The connection of an old-cabinet device, by dotted paths as `put` takes them. */
const connectionAt = (group: number, port: number, address?: number, channel?: number): JsonMap => ({
  'info.iface': { group, port },
  ...(address !== undefined && { 'info.addr': address, 'info.ident': `00A7${String(address).padStart(4, '0')}C1` }),
  ...(channel !== undefined && { 'info.channel_index': channel }),
});

export const terminal = (port: number, channel?: number) => connectionAt(0, port, undefined, channel);
export const wired = (address: number, channel?: number) => connectionAt(1, 1, address, channel);

/** @param battery 1 (empty) to 4 (full) */
const wireless = (port: number, address: number, battery = 4): JsonMap => ({
  ...connectionAt(2, port, address),
  'state.power.quality': battery,
  addr: String(address),
  ident: `00A7${String(address).padStart(4, '0')}C1`,
  percent_level: 100 - address,
  signal_level: -40 - address,
  battery_charge: battery,
});
export const radio = (address: number, battery?: number) => wireless(10, address, battery);
export const lora = (address: number, battery?: number) => wireless(11, address, battery);

/** The current reading of a device, which fluctuates around a value with a period of ten minutes. */
export function fluctuating(id: number, mean: number, amplitude: number, digits = 1): number {
  return Number((mean + amplitude * Math.sin(Date.now() / 95_000 + id)).toFixed(digits));
}

/** The next reading on the way to a target, and past it, so that readings never stand still. */
export function approach(current: number, target: number): number {
  const gap = target - current;
  const step = Math.sign(gap) * Math.max(0.1, Math.min(2, 0.15 * Math.abs(gap)));
  return Number((current + step).toFixed(1));
}

const stateNames: Readonly<Record<number, string>> = {
  [oldStates.aboveLimit]: 'Above the limit',
  [oldStates.belowLimit]: 'Below the limit',
  [oldStates.normal]: 'Normal',
  [oldStates.alarm]: 'Alarm',
  [oldStates.off]: 'Off',
  [oldStates.on]: 'On',
  [oldStates.noConnection]: 'No connection',
};

/** The members of a record that hold a device's state, by dotted path. */
export const stateOf = (code: number, name = stateNames[code] ?? ''): JsonMap => ({
  'state.state.val': code,
  'lk.state': code,
  'lk.state_name': name,
});
