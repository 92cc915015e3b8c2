import type { Port } from '../../../../controls/hardware/ports';
import { readJsonPath } from '../../../../core/json/read';
import { typeCode } from '../../../../core/model/typeCode';
import type { CloudObject } from '../../../../core/objects/cloudObject';

const connectionOf = (device: CloudObject) =>
  ['port', 'address', 'channel'].map((key) => readJsonPath(['connection', key], device.ownJson, 'integer') ?? Infinity);

/** The devices of a controller, sorted by port, those without one last. */
export function devicesOf(system: CloudObject, objects: readonly CloudObject[]): CloudObject[] {
  return objects
    .filter(({ id, type, systemId }) => id !== system.id && systemId === system.id && typeCode(type).kind === 1)
    .map((device) => ({ device, place: connectionOf(device) }))
    .toSorted((one, other) => {
      const firstDifference = one.place.findIndex((value, part) => value !== other.place[part]);
      return firstDifference < 0 ? 0 : one.place[firstDifference]! < other.place[firstDifference]! ? -1 : 1;
    })
    .map(({ device }) => device);
}

/** A port with the address 0 takes devices with any address. */
export function isOnPort(device: CloudObject, { type, address }: Port): boolean {
  const [devicePort, deviceAddress] = connectionOf(device);
  return devicePort === type && (address === 0 || deviceAddress === address);
}
