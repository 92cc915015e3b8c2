import { idOrDelete, programmeCommands } from '../../../core/api/old/commands';
import { bind, type Bound } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { linkedRecords } from '../../../core/model/old/records/parse';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

/** The commands of a programme that watches sensors. */
interface AlarmCommands {
  change: string;
  addSensors: string;
  removeSensors: string;
  /** Converts the id of an added sensor into the form that the command takes. */
  sensorParam: (id: number) => number | string;
}

const guardCommands: AlarmCommands = {
  change: programmeCommands.security,
  addSensors: 'add_sensors_to_security_program_3x_system',
  removeSensors: 'delete_sensors_from_security_program_3x_system',
  sensorParam: (id) => id,
};
const reactionCommands: AlarmCommands = {
  change: programmeCommands.reactionOnSensors,
  addSensors: 'add_sensors_to_reaction_on_sensors_program_3x_system',
  removeSensors: 'delete_sensors_from_reaction_on_sensors_program_3x_system',
  sensorParam: String,
};
const commandsOf = ({ record }: ObjectHolder) => (isKind(record, 'security') ? guardCommands : reactionCommands);

/** The sensors that a programme watches. */
export const sensorsOf = ({ record }: ObjectHolder): ObjectRecord[] => linkedRecords(record, 'config', 'sensors') ?? [];

export function addSensors(holder: ObjectHolder, added: readonly ObjectRecord[]): Promise<boolean> {
  const commands = commandsOf(holder);
  const sensors = [...sensorsOf(holder), ...added].map(({ json }) => json);
  const params = { sensors: added.map(({ id }) => commands.sensorParam(id)) };
  return holder.change({ 'config.sensors': sensors }, commands.addSensors, params, undefined, { isMerged: true });
}

export function removeSensor(holder: ObjectHolder, { id }: ObjectRecord): Promise<boolean> {
  const sensors = sensorsOf(holder).filter((sensor) => sensor.id !== id);
  const left = sensors.map(({ json }) => json);
  const { removeSensors } = commandsOf(holder);
  return holder.change({ 'config.sensors': left }, removeSensors, { sensors: [id] }, undefined, { isMerged: true });
}

export type DeviceRole = 'automatic_device' | 'extend_device' | 'light_device' | 'sound_device';

/** Sets the device that a programme switches, or clears it with `null`. */
export function setAlarmDevice(holder: ObjectHolder, role: DeviceRole, device: ObjectRecord | null): void {
  const params = { [`id_${role}`]: idOrDelete(device) };
  void holder.change({ [`config.${role}`]: device?.json ?? null }, commandsOf(holder).change, params);
}

type Signal = 'arm_mode_light' | 'arm_mode_sound';

/** Whether the siren or the lamp of a guard confirms that the house has been armed or disarmed. */
export const bindConfirmation = (holder: ObjectHolder, signal: Signal): Bound<boolean> =>
  bind(
    () => readJsonPath(['config', signal, 'mode'], holder.record.json, 'flag'),
    (isOn) => setSignal(holder, signal, { mode: Number(isOn) }),
  );

/** How long the siren sounds, or whether the lamp blinks. */
export const bindBehaviour = (holder: ObjectHolder, signal: Signal): Bound<number> =>
  bind(
    () => readJsonPath(['config', signal, 'arm_disarm'], holder.record.json, 'integer'),
    (value) => setSignal(holder, signal, { arm_disarm: value }),
  );

/** The guard accepts both values only together. Changing them as one value also keeps the requests in order. */
function setSignal(holder: ObjectHolder, signal: Signal, change: { mode: number } | { arm_disarm: number }): void {
  const read = (key: string) => readJsonPath(['config', signal, key], holder.record.json, 'integer') ?? null;
  const readBoth = () => ({ mode: read('mode'), arm_disarm: read('arm_disarm') });
  const stored = readJsonPath(['config', signal], holder.record.json, 'map');
  void holder.changeWhole(`config.${signal}`, { ...stored, ...change }, guardCommands.change, () => ({
    [signal]: readBoth(),
  }));
}
