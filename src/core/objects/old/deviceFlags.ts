import { bind, type Bound } from '../../bound';
import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { hasEarlyController } from '../../model/old/controller';
import { isKind, type KindName } from '../../model/old/kinds';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import type { ObjectHolder } from './objectHolder';

/**
 * A switch of a device: a notice of each alarm, or of its end; a journal entry for each event; an alarm at a low
 * battery; whether the device works at all.
 */
export type DeviceFlag = 'notif_alarm_alarm' | 'notif_norm_alarm' | 'journal' | 'battery_discharge_alarm' | 'enabled';

/** Whether the device's controller can send notices of alarms and of their end. */
export function hasNoticeFlags(device: ObjectRecord): boolean {
  return isKind(device, 'modbusThermostat') || !hasEarlyController(device);
}

/** Whether a flag is set; undefined if the device doesn't have it. */
export function deviceFlag(device: ObjectRecord, flag: DeviceFlag): boolean | undefined {
  const read = (...keys: string[]) => readJsonPath(['config', ...keys], device.json, 'flag');
  if (flag === 'journal') return read('flags', 'journal') ?? read('log') ?? false;
  if (flag.startsWith('notif') && !hasNoticeFlags(device)) return undefined;
  return read('flags', flag);
}

const noticeFlags = ['notif_alarm_alarm', 'notif_norm_alarm'] as const;

/** The command that changes some flags of a kind of device. */
interface FlagCommand {
  kind: KindName;
  command: string;
  flags: readonly DeviceFlag[];
  /** Sent as true or false, not as 1 or 0. */
  isBoolean?: boolean;
  /** The command takes the flag itself, not a map of flags. */
  isFlat?: boolean;
}

/** The first match counts; `otherFlags` is for all other flags. */
const flagCommands: readonly FlagCommand[] = [
  {
    kind: 'modbusThermostat',
    command: 'set_thermostat_modbus',
    flags: [...noticeFlags, 'journal', 'battery_discharge_alarm'],
  },
  { kind: 'thermostat', command: 'set_thermostat', flags: noticeFlags, isBoolean: true },
  { kind: 'thermostat', command: 'set_thermostat', flags: ['journal', 'battery_discharge_alarm'] },
  { kind: 'mixer', command: 'set_mixer', flags: ['journal'], isBoolean: true },
  ...(['counter', 'mixingUnit', 'pwmAdapter', 'voltageAdapter'] as const).map((kind): FlagCommand => ({
    kind,
    command: 'set_counter',
    flags: ['journal'],
  })),
  { kind: 'actuator', command: 'set_flags_to_automatic_3x_device', flags: ['journal'], isFlat: true },
];
const otherFlags: Omit<FlagCommand, 'kind' | 'flags'> = { command: 'set_flags_to_3x_system_sensor', isFlat: true };

/** Sets a flag. False after a failure, which restores the old value and tells the user. */
export function setDeviceFlag(holder: ObjectHolder, flag: DeviceFlag, isOn: boolean): Promise<boolean> {
  const { record } = holder;
  const flagNumber = isOn ? 1 : 0;
  if (flag === 'journal' && isKind(record, 'boilerAdapter')) {
    // Some adapters report it in both places.
    const hasFlag = readJsonPath(['config', 'flags', 'journal'], record.json, 'boolean') !== undefined;
    const values = { 'config.log': flagNumber, ...(hasFlag && { 'config.flags.journal': flagNumber }) };
    return holder.change(values, 'send_opentherm_program_3x_system', { log: flagNumber });
  }

  const { command, isBoolean, isFlat } =
    flagCommands.find(({ kind, flags }) => isKind(record, kind) && flags.includes(flag)) ?? otherFlags;
  const value = isBoolean ? isOn : flagNumber;
  const params: JsonMap = isFlat ? { [flag]: value } : { flags: { [flag]: value } };
  return holder.change({ [`config.flags.${flag}`]: value }, command, params, isFlat ? 0 : 1);
}

export function bindDeviceFlag(holder: ObjectHolder, flag: DeviceFlag): Bound<boolean> {
  return bind(
    () => deviceFlag(holder.record, flag),
    (isOn) => void setDeviceFlag(holder, flag, isOn),
  );
}
