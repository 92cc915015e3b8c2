import type { CloudObject } from '../../objects/cloudObject';
import { uniqueNames } from '../../texts/uniqueNames';
import { connectionLabel, typeTitle } from './facts';

/** Display names of a controller's devices, by id. Those with equal names also show where they are connected. */
export function deviceNames(devices: readonly CloudObject[]): ReadonlyMap<number, string> {
  const names = uniqueNames(devices, (device) => device.name || (typeTitle(device) ?? ''), connectionLabel);
  return new Map(devices.map(({ id }, at) => [id, names[at]!]));
}
