import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import type { Hub } from '../../../core/hub';
import { readJsonPath } from '../../../core/json/read';
import { inputSensors } from '../../../core/model/old/inputSensors';
import { isKind } from '../../../core/model/old/kinds';
import type { SystemRecord } from '../../../core/model/old/records/systems';

/** The sensor types that an input can have. */
export const inputChoices = [{ type: 0, name: 'Not configured' }, ...inputSensors];

export const inputCount = (system: SystemRecord) => (isKind(system, 'system14726') ? 1 : 5);

const systemIdOf = ({ systemId, id }: SystemRecord) => systemId ?? id;
const sensorTerminals = { iface_type: 0, iface_port: 3 };

/** In milliseconds. After this time, the cloud has the types that were sent. */
const reportTime = 20_000;

type SentInputs = Hub['sentInputs'];

/** The type of the sensor at each input, 0 for none: as the cloud has it, or as it has just been sent. */
export async function readInputs(
  oldCabinet: Pick<OldCabinetClient, 'legacyListItems'>,
  system: SystemRecord,
  sentInputs: SentInputs,
): Promise<readonly number[]> {
  const sent = sentInputs.get(systemIdOf(system));
  if (sent && performance.now() - sent.sentAt < reportTime) return sent.types;
  const filter = { id_system: systemIdOf(system), ...sensorTerminals };
  const devices = await oldCabinet.legacyListItems('objects/list', { start: 0, amount: 20, filter });
  return Array.from({ length: inputCount(system) }, (_, at) => {
    const device = devices.find((json) => readJsonPath(['info', 'channel_index'], json, 'integer') === at + 1);
    return readJsonPath(['cloud_type'], device, 'integer') ?? readJsonPath(['type'], device, 'integer') ?? 0;
  });
}

export async function sendInputs(
  oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
  system: SystemRecord,
  types: readonly number[],
  sentInputs: SentInputs,
): Promise<void> {
  const devices = types.map((type, at) => ({ channel_index: at + 1, type }));
  const params = { id_system: systemIdOf(system), devices };
  await oldCabinet.legacyRequest('task/send_for_3x_system_sensor_types', { params, quiet: true });
  sentInputs.set(systemIdOf(system), { types, sentAt: performance.now() });
}
