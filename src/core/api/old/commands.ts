import { makeAutoObservable, runInAction } from 'mobx';
import { definedMembers } from '../../json/definedMembers';
import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { TimeoutFailure } from '../errors';
import type { OldCabinetClient } from '../oldCabinet';

interface CommandedObject {
  readonly json: JsonMap;
}

/** The API version of each named command of the old cabinet, unless the caller names another. */
const commandVersions: Readonly<Record<string, 0 | 1>> = {
  add_sensors_to_reaction_on_sensors_program_3x_system: 0,
  add_sensors_to_security_program_3x_system: 0,
  change_name_3x_device: 0,
  delete_phone_notification_program_3x_system: 0,
  delete_sensors_from_reaction_on_sensors_program_3x_system: 0,
  delete_sensors_from_security_program_3x_system: 0,
  photo_from_3x_camera: 0,
  reaction_on_sensors_reset_alarm: 0,
  send_command_to_3x_system: 0,
  send_device_state: 0,
  send_gsm_parameters_to_3x_system: 0,
  send_heating_program_3x_system: 0,
  send_notification_program_3x_system: 0,
  send_opentherm_program_3x_system: 0,
  send_parameters_to_3x_camera: 0,
  send_parameters_to_3x_sensor: 0,
  send_parameters_to_3x_system: 0,
  send_phone_data_notification_program_3x_system: 0,
  send_reaction_on_sensors_program_3x_system: 0,
  send_security_program_3x_system: 0,
  send_shcedule_program_3x_system: 0,
  send_system_name: 0,
  send_system_time: 0,
  send_wifi_parameters_for_3x_system: 0,
  set_counter: 1,
  set_flags_to_3x_system_sensor: 0,
  set_flags_to_automatic_3x_device: 0,
  set_lora_adapter: 1,
  set_mixer: 1,
  set_prog_therm: 1,
  set_pwm_adapter: 1,
  set_thermostat: 1,
  set_thermostat_modbus: 1,
};

function versionOf(command: string, params: JsonMap): 0 | 1 {
  // Only the choice of a thermostat's master adapter uses the older version.
  if (command === 'set_thermostat_modbus' && 'device_master' in params) return 0;
  return commandVersions[command] ?? 0;
}

/** The command that changes a programme's own settings, by kind. */
export const programmeCommands = {
  heating: 'send_heating_program_3x_system',
  notification: 'send_notification_program_3x_system',
  schedule: 'send_shcedule_program_3x_system',
  security: 'send_security_program_3x_system',
  reactionOnSensors: 'send_reaction_on_sensors_program_3x_system',
} as const;

/** The parameter that links a programme or device to another one, or removes the link. */
export const idOrDelete = (device: { readonly id: number } | null | undefined): string =>
  device ? String(device.id) : 'delete';

export const legacyCommandCode = {
  /** Changes a value of an object's configuration. */
  alterObject: 0x80000000,
  /** Sends a command to a programme, such as "activate". */
  programme: 0x80000400,
} as const;

/** How long a controller may take for a framed command. */
const commandSeconds = 10;

/** The target of every change of a configuration. */
export const configurationTarget = 65536;

/** The change in a framed command; `value` and `argument` are JSON texts. */
export interface LegacyChange {
  remove?: boolean;
  path?: string;
  value?: string;
  command?: string;
  argument?: string;
}

export interface LegacyFrame {
  cmd_id: number;
  targ_id: number;
  tmt_sec: number;
  json: JsonMap;
}

/** A framed command in flight. The controller's answer doesn't arrive here; it shows in the object's own data. */
export class LegacyCommandHandle {
  hasFailed = false;

  /**
   * @param accepted resolves once the cloud has accepted the command, rejects if it refuses
   * @param outcome rejects if the request fails, or after the controller's time limit
   */
  constructor(
    readonly id: number,
    readonly accepted: Promise<unknown>,
    readonly outcome: Promise<never>,
  ) {
    makeAutoObservable(this, { id: false, accepted: false, outcome: false });
    outcome.catch(() => runInAction(() => (this.hasFailed = true)));
  }
}

/** Sends commands to the old cabinet's controllers. Single failures show no notice: the calling page shows them. */
export class Commands {
  constructor(private readonly oldCabinet: OldCabinetClient) {}

  sendCommand(
    object: CommandedObject,
    command: string,
    params: JsonMap,
    version: 0 | 1 = versionOf(command, params),
  ): Promise<JsonMap> {
    const id = readJsonPath(['id'], object.json, 'integer') ?? null;
    return version === 0
      ? this.oldCabinet.legacyRequest(`task/${command}`, { params: { ...params, id_object: id } })
      : this.oldCabinet.legacyRequest(`v1/task/${command}`, { params: { ...params, object_id: id }, version });
  }

  sendLegacyCommand(object: CommandedObject, frame: LegacyFrame): LegacyCommandHandle {
    const id = Math.floor(Math.random() * 2 ** 32);
    const system = String(readJsonPath(['id_system'], object.json, 'integer'));
    const params = { commands_to_system: { [system]: [{ id, command: { ...frame } }] } };
    const accepted = this.oldCabinet.legacyRequest('qelvo4/send_command', { params });
    const waitForEnd = async (): Promise<never> => {
      await accepted;
      const limit = frame.tmt_sec * 1000;
      await new Promise((resolve) => setTimeout(resolve, limit));
      throw new TimeoutFailure(limit);
    };
    return new LegacyCommandHandle(id, accepted, waitForEnd());
  }
}

/** Builds a framed command for an object of a controller. */
export function buildLegacyCommand(
  { json }: CommandedObject,
  code: number,
  target: number,
  { remove, path, value, command, argument }: LegacyChange,
): LegacyFrame {
  const name = readJsonPath(['config', 'name'], json, 'text') || readJsonPath(['name'], json, 'text') || '';
  const object = { id: readJsonPath(['local_id'], json, 'integer') ?? null, name };
  const change = definedMembers({ remove, path, value, command, argument });
  return {
    cmd_id: code,
    targ_id: target,
    tmt_sec: commandSeconds,
    json: { object, ...change },
  };
}
