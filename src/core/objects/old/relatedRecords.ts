import type { OldCabinetClient } from '../../api/oldCabinet';
import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { isKind } from '../../model/old/kinds';
import { DeviceRecord } from '../../model/old/records/devices';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { parseObjectRecord } from '../../model/old/records/parse';
import type { SystemRecord } from '../../model/old/records/systems';

/** Selects the devices that are part of a controller. */
const builtIn: JsonMap = { local_id_object_type: 0, local_id_object_group: [4, 5] };

/** The devices that a controller has built in. */
export async function fetchBuiltInDevices(
  oldCabinet: OldCabinetClient,
  { systemId }: SystemRecord,
): Promise<DeviceRecord[]> {
  const filter = { id_system: systemId ?? null, ...builtIn };
  const items = await oldCabinet.legacyListItems('objects/list', { start: 0, amount: 9999, filter });
  return items.map((item) => parseObjectRecord(item)).filter((record) => record instanceof DeviceRecord);
}

/** The programme that uses a device; undefined if the device names none. */
export async function fetchProgramme(
  oldCabinet: OldCabinetClient,
  device: ObjectRecord,
): Promise<ObjectRecord | undefined> {
  const { localId, id } = programmeNumbers(device);
  if (localId !== undefined) return parseObjectRecord(await fetchByLocalId(oldCabinet, device.systemId, localId));
  return id === undefined ? undefined : parseObjectRecord(await oldCabinet.getObject(id));
}

/** Whether a programme uses the device, even if the programme itself isn't known. */
export function isUsedByProgramme(device: ObjectRecord): boolean {
  const { localId, id } = programmeNumbers(device);
  return (localId ?? id) !== undefined;
}

/** The other channel of a room thermostat that measures on two, which have neighbouring numbers in the controller. */
export async function fetchOtherChannel(
  oldCabinet: OldCabinetClient,
  thermostat: ObjectRecord,
): Promise<JsonMap | undefined> {
  const { systemId, localId = 0 } = thermostat;
  const channel = channelOf(thermostat);
  const json = await fetchByLocalId(oldCabinet, systemId, channel === airChannel ? localId + 1 : localId - 1);
  const neighbour = parseObjectRecord(json);
  // It can also be another device, or belong to another thermostat.
  return isKind(neighbour, 'modbusThermostat') && channelOf(neighbour) !== channel ? json : undefined;
}

/** The channels of a room thermostat. */
export const airChannel = 1;
export const floorChannel = 2;

/** `airChannel`, `floorChannel`, or 0 for other devices. */
export const channelOf = ({ json }: ObjectRecord): number =>
  readJsonPath(['info', 'channel_index'], json, 'integer') ?? 0;

export const fetchByLocalId = (
  oldCabinet: OldCabinetClient,
  systemId: number | undefined,
  localId: number | undefined,
): Promise<JsonMap> => oldCabinet.getObjectByLocalId(systemId, localId, { quiet: 'exceptSessionEnd' });

/** The programme's number within the controller or in the cloud. Thermostats never name theirs. */
function programmeNumbers(device: ObjectRecord): { localId?: number; id?: number } {
  if (isKind(device, 'modbusThermostat')) return {};
  const read = (path: string) => readJsonPath(path.split('.'), device.json, 'integer');
  return {
    localId: read('config.program_local_id') ?? read('state.block_local_id'),
    id: isKind(device, 'mixer') ? read('lk.under_control.id') : undefined,
  };
}
