import type { Port } from '../../../../controls/hardware/ports';
import { readJsonPath } from '../../../../core/json/read';
import { deviceKind, typeCode } from '../../../../core/model/typeCode';
import type { CloudObject } from '../../../../core/objects/cloudObject';

/** The port, address and channel of a device. Unknown ones are infinite, and so the last in order. */
const connectionOf = (device: CloudObject) =>
  ['port', 'address', 'channel'].map((key) => readJsonPath(['connection', key], device.ownJson, 'integer') ?? Infinity);

/** The devices of a controller, sorted by port, those without one last. */
export function devicesOf(system: CloudObject, objects: readonly CloudObject[]): CloudObject[] {
  return objects
    .filter(
      ({ id, type, systemId }) => id !== system.id && systemId === system.id && typeCode(type).kind === deviceKind,
    )
    .map((device) => ({ device, connection: connectionOf(device) }))
    .toSorted((one, other) => compareConnections(one.connection, other.connection))
    .map(({ device }) => device);
}

function compareConnections(one: readonly number[], other: readonly number[]): number {
  for (const [part, value] of one.entries()) {
    const otherValue = other[part]!;
    if (value !== otherValue) return value < otherValue ? -1 : 1;
  }
  return 0;
}

/** A port with the address 0 takes devices with any address. */
export function isOnPort(device: CloudObject, { type, address }: Port): boolean {
  const [devicePort, deviceAddress] = connectionOf(device);
  return devicePort === type && (address === 0 || deviceAddress === address);
}
