import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { controllerGenerationOf } from '../model/controller';
import { isKind, type KindName } from '../model/kinds';
import type { ObjectRecord } from '../model/records/objectRecord';
import type { ObjectHolder } from './objectHolder';

/** A notice of each alarm, or of its end; an entry in the journal for each event; an alarm at a low battery. */
export type DeviceFlag = 'notif_alarm_alarm' | 'notif_norm_alarm' | 'journal' | 'battery_discharge_alarm';

/** Whether a device's controller can tell of alarms and their end. */
function hasNoticeFlags(device: ObjectRecord): boolean {
  const generation = controllerGenerationOf(device);
  return isKind(device, 'modbusThermostat') || (generation !== 'Amber' && generation !== 'Basalt');
}

/** Undefined when the device has no such switch. */
export function deviceFlag(device: ObjectRecord, flag: DeviceFlag): boolean | undefined {
  const read = (...keys: string[]) => readJsonPath(['config', ...keys], device.json, 'boolean');
  if (flag === 'journal') return read('flags', 'journal') ?? read('log') ?? false;
  if (flag !== 'battery_discharge_alarm' && !hasNoticeFlags(device)) return undefined;
  return read('flags', flag);
}

const groupedCommands: readonly (readonly [KindName, command: string, flags: readonly DeviceFlag[]])[] = [
  [
    'modbusThermostat',
    'set_thermostat_modbus',
    ['notif_alarm_alarm', 'notif_norm_alarm', 'journal', 'battery_discharge_alarm'],
  ],
  ['thermostat', 'set_thermostat', ['journal', 'battery_discharge_alarm']],
  ['counter', 'set_counter', ['journal']],
  ['mixerDrive', 'set_counter', ['journal']],
  ['pwmAdapter', 'set_counter', ['journal']],
  ['voltageAdapter', 'set_counter', ['journal']],
];

export function setDeviceFlag(holder: ObjectHolder, flag: DeviceFlag, isOn: boolean): void {
  const { record } = holder;
  const value = isOn ? 1 : 0;
  if (flag === 'journal' && isKind(record, 'boilerAdapter'))
    return holder.change({ 'config.log': value }, 'send_opentherm_program_3x_system', { log: value });

  const change = (command: string, params: JsonMap, version: 0 | 1) =>
    holder.change({ [`config.flags.${flag}`]: value }, command, params, version);
  const grouped = groupedCommands.find(([kind, , flags]) => isKind(record, kind) && flags.includes(flag));
  if (grouped) return change(grouped[1], { flags: { [flag]: value } }, 1);
  const isOutput = flag === 'journal' && isKind(record, 'actuator');
  change(isOutput ? 'set_flags_to_automatic_3x_device' : 'set_flags_to_3x_system_sensor', { [flag]: value }, 0);
}

/** The week of a thermostat's programme: a list for each of its rows. */
export function setThermostatWeek(programme: ObjectHolder, schedule: Json[][] | undefined): void {
  if (schedule) programme.change({ 'config.conf_schedule': schedule }, 'set_prog_therm', { schedule }, 1);
}
