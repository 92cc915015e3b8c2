import {
  buildLegacyCommand,
  type Commands,
  configurationTarget,
  legacyCommandCode,
  programmeCommands,
} from '../../api/old/commands';
import { classicProgramme, isKind, type KindName, kindCodeOf } from '../../model/old/kinds';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import type { ObjectHolder } from './objectHolder';

/** The commands that rename objects, by kind. The first match counts; other kinds are plain devices. */
const commands: readonly (readonly [KindName, string])[] = [
  ['system', 'send_system_name'],
  ['thermostat', 'set_thermostat'],
  ['modbusThermostat', 'set_thermostat_modbus'],
  ['notification', programmeCommands.notification],
  ['schedule', programmeCommands.schedule],
  ['security', programmeCommands.security],
  ['sensorReaction', programmeCommands.reactionOnSensors],
  ['programme', 'set_prog_therm'],
];

function commandFor(record: ObjectRecord): string {
  if (kindCodeOf(record) === classicProgramme) return programmeCommands.heating;
  return commands.find(([kind]) => isKind(record, kind))?.[1] ?? 'change_name_3x_device';
}

/** Renames an object. False after a failure, which restores the old name and tells the user. */
export function renameRecord(
  commands: Pick<Commands, 'sendCommand' | 'sendLegacyCommand'>,
  holder: ObjectHolder,
  name: string,
): Promise<boolean> {
  const { record } = holder;
  const values = { 'config.name': name };
  if (!isKind(record, 'scripts')) return holder.change(values, commandFor(record), { name });
  const change = { remove: false, path: 'name', value: JSON.stringify(name) };
  const frame = buildLegacyCommand(record, legacyCommandCode.alterObject, configurationTarget, change);
  return holder.changeBy(values, () => commands.sendLegacyCommand(record, frame).accepted);
}
