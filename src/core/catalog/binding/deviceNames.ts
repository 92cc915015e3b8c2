import type { CloudObject } from '../../objects/cloudObject';
import { uniqueNames } from '../../texts/uniqueNames';
import { connectionLabel, serialNumber, typeTitle } from './facts';

/** Display names of a controller's devices, by id. Those with equal names also show where they are connected. */
export function deviceNames(devices: readonly CloudObject[]): ReadonlyMap<number, string> {
  const names = uniqueNames(devices, (device) => device.name.trim() || (typeTitle(device) ?? ''), connectionLabel);
  return new Map(devices.map(({ id }, at) => [id, names[at]!]));
}

/** What tells objects apart beside their names: the type, or the connection if the object still has its type's name. */
export function detailBesideName(object: CloudObject): string | undefined {
  const title = typeTitle(object);
  return title?.startsWith(object.name) ? (connectionLabel(object) ?? title) : (title ?? connectionLabel(object));
}

/** If there are several controllers: the name of an object's controller, or a controller's own serial number. */
export function controllerLabel(object: CloudObject, controllerNames: ReadonlyMap<number, string>): string | undefined {
  if (controllerNames.size < 2) return undefined;
  return object.isSystem ? serialNumber(object) : controllerNames.get(object.systemId ?? -1);
}
