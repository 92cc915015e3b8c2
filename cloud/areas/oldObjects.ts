/*
 * Serves the old cabinet's object lists and runs its commands against the user's home. Named
 * commands from both interfaces pass through runCommand, which checks the object and hands the
 * remaining parameters to the home. Frames meant for a controller take another path: they are
 * checked one by one, then either alter a value in an object's configuration or activate a script,
 * whose single rule may switch a device. The frame helpers throw their refusals, because they run
 * several calls below the route.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { refuseOld } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { oldLinesOf } from '../oldChartLines';
import { oldStates } from '../oldCodes';
import { stateOf } from '../oldDevices';
import { groups, type OldHome } from '../oldHome';

/** The names of commands, separately for the two interfaces; one command belongs to both. */
const formCommands = [
  'add_sensors_to_reaction_on_sensors_program_3x_system',
  'add_sensors_to_security_program_3x_system',
  'change_name_3x_device',
  'delete_phone_notification_program_3x_system',
  'delete_sensors_from_reaction_on_sensors_program_3x_system',
  'delete_sensors_from_security_program_3x_system',
  'reaction_on_sensors_reset_alarm',
  'send_command_to_3x_system',
  'send_device_state',
  'send_gsm_parameters_to_3x_system',
  'send_heating_program_3x_system',
  'send_notification_program_3x_system',
  'send_opentherm_program_3x_system',
  'send_parameters_to_3x_camera',
  'send_parameters_to_3x_sensor',
  'send_parameters_to_3x_system',
  'send_phone_data_notification_program_3x_system',
  'send_reaction_on_sensors_program_3x_system',
  'send_security_program_3x_system',
  'send_shcedule_program_3x_system',
  'send_system_name',
  'send_system_time',
  'send_wifi_parameters_for_3x_system',
  'set_flags_to_3x_system_sensor',
  'set_flags_to_automatic_3x_device',
  'set_thermostat_modbus',
];
/**
 * These get the prefix v1/task/ and name their target object_id, while the form commands use task/
 * and id_object. That keeps the two routes for set_thermostat_modbus apart.
 */
const jsonCommands = [
  'set_counter',
  'set_lora_adapter',
  'set_mixer',
  'set_prog_therm',
  'set_pwm_adapter',
  'set_thermostat',
  'set_thermostat_modbus',
];
/** Command codes and the target in the frames that controllers take. */
const alterObject = 0x80000000;
/**
 * Goes with the object's local id as the target, whereas alterObject goes with wholeConfig. Both
 * codes are above the range of signed 32-bit integers, so compare them as plain numbers: a bitwise
 * operation would turn them negative.
 */
const commonCommand = 0x80000400;
const wholeConfig = 0x10000;

/** Routes for the old cabinet's lists, objects and commands. */
export function oldObjects(cloud: Cloud) {
  cloud.oldCabinet('objects/list', ({ user, params }) => user.oldHome.list(params));
  cloud.oldCabinet('objects/list_systems', ({ user, params }) =>
    user.oldHome.list(params, (_, group) => group === groups.system),
  );
  cloud.oldCabinet('objects/list_objects_with_more_info', ({ user, params }) =>
    user.oldHome.list(params, (_, group) => group === groups.programme),
  );

  cloud.oldCabinet(
    'objects/get_object',
    ['id_object'],
    ({ user, params }) => user.oldHome.get(params.id_object) ?? refuseOld('notFound'),
  );
  cloud.oldCabinet(
    'objects/get_object_by_local_id',
    ['local_id', 'id_system'],
    ({ user, params: { local_id, id_system } }) => {
      // Parameters that were not sent are passed on as null, because undefined is not a JSON
      // value. The first match is the answer.
      const record = user.oldHome.list({ local_id: local_id ?? null, id_system: id_system ?? null }).list[0];
      return record ?? refuseOld('notFound');
    },
  );
  cloud.oldCabinet('user/info_about_systems', [], ({ user }) => {
    const systems = [...user.oldHome.objects.values()].filter(({ group }) => group === groups.system);
    // Only a status of exactly 0 counts as offline, so a system without a status is counted as
    // online. The online count is the remainder, which keeps the two adding up to the total.
    const offline = systems.filter(({ json }) => json.system_connection_status === 0).length;
    return { count: systems.length, count_online: systems.length - offline, count_offline: offline };
  });
  for (const path of ['objects/delete_objects', 'task/delete_program_3x_system'])
    cloud.oldCabinet(path, ['id_objects'], ({ user, params }) => {
      // Both paths share this handler, and a list that is not an array is refused before anything
      // is removed.
      if (!Array.isArray(params.id_objects)) return refuseOld('malformed');
      for (const id of params.id_objects) user.oldHome.remove(Number(id));
      return {};
    });

  const runCommand = (name: string, { user, params }: Exchange, idKey: 'id_object' | 'object_id') => {
    // The id and the token are taken out, so that values holds just the command's own parameters.
    const { [idKey]: id, token: _, ...values } = params;
    if (!user.oldHome.objects.has(Number(id))) return refuseOld('notFound');
    // Both interfaces have this command; the older one only sets the radio adapter that serves the thermostat.
    const expectsAdapter = idKey === 'id_object';
    // The presence of the key decides, even if its value is null. With id_object the member
    // device_master is required, with object_id it must be absent.
    const setsAdapter = 'device_master' in values;
    if (name === 'set_thermostat_modbus' && setsAdapter !== expectsAdapter) return refuseOld('malformed');
    user.oldHome.runCommand(name, Number(id), values);
    return {};
  };
  for (const name of formCommands)
    cloud.oldCabinet(`task/${name}`, (exchange) => runCommand(name, exchange, 'id_object'));
  for (const name of jsonCommands)
    cloud.oldCabinet(`v1/task/${name}`, (exchange) => runCommand(name, exchange, 'object_id'));
  cloud.oldCabinet('qelvo4/send_command', ['commands_to_system'], ({ user, params }) => {
    runFrames(user.oldHome, params);
    return {};
  });

  cloud.oldCabinet(
    'projects/get_projects',
    ['list_raraz', 'list_amount', 'search_text'],
    ({ user: { oldHome }, params }) => {
      // Without an amount the page runs to the end of the list. With 5 projects, a start of 3 and
      // an amount of 10, the list has the last 2 while item_count remains 5.
      const from = Number(params.list_raraz ?? 0);
      const { projects } = oldHome;
      const list = projects.slice(from, from + Number(params.list_amount ?? projects.length));
      return { list, item_count: projects.length, list_raraz: from };
    },
  );
}

/** Runs the frames for each controller. Throws a refusal at the first malformed one. */
function runFrames(home: OldHome, { commands_to_system: systems }: JsonMap) {
  if (!isJsonMap(systems)) throw refuseOld('malformed');
  for (const [system, commands] of Object.entries(systems)) {
    if (!home.objects.has(Number(system)) || !Array.isArray(commands)) throw refuseOld('malformed');
    for (const command of commands) {
      // Each command needs a whole number as its id, although the id is not used further.
      if (!isJsonMap(command) || !Number.isInteger(command.id)) throw refuseOld('malformed');
      runFrame(home, Number(system), command.command);
    }
  }
}

function runFrame(home: OldHome, system: number, frame: Json | undefined) {
  if (!isJsonMap(frame) || !isJsonMap(frame.json) || !isJsonMap(frame.json.object)) throw refuseOld('malformed');
  // An object without an id is looked up with a local id of null.
  const { id: localId = null } = frame.json.object;
  const record = home.list({ id_system: system, local_id: localId }).list[0];
  const isAlteration = frame.cmd_id === alterObject && frame.targ_id === wholeConfig;
  const isCommand = frame.cmd_id === commonCommand && frame.targ_id === localId;
  // The form of the frame is checked before the missing record is considered. A malformed frame is
  // therefore refused even for an unknown object, while a well-formed one for an unknown object is
  // ignored.
  if (frame.tmt_sec !== 10 || !(isAlteration || isCommand)) throw refuseOld('malformed');
  if (!record) return;
  if (isAlteration) alterValue(home, record, frame.json);
  else activateScript(home, record, frame.json);
}

/** Changes or removes a value. Ids in its path are quoted, as in scripts."12".title. */
function alterValue(home: OldHome, record: JsonMap, { path, value, remove }: JsonMap) {
  // Path segments are words or quoted digits, separated by dots. Once the quotes are removed,
  // scripts."12".title becomes config.scripts.12.title.
  if (typeof path !== 'string' || !/^(\w+|"\d+")(\.(\w+|"\d+"))*$/.test(path)) throw refuseOld('malformed');
  // Removal is expressed as undefined, and the value is not parsed then. Otherwise the value must
  // be a string of JSON, so the text "5" sets the number 5.
  const newValue = remove === true ? undefined : parseJson(value);
  home.alter(Number(record.id), `config.${path.replaceAll('"', '')}`, newValue);
}

/** Activates a script, or runs only one of its rules. */
function activateScript(home: OldHome, record: JsonMap, { command, argument }: JsonMap) {
  // The argument is JSON within a string. If it holds null, the empty map takes its place and the
  // missing script is refused below instead of failing here.
  const { script, rule } = (parseJson(argument) ?? {}) as JsonMap;
  if (command !== 'activate' || typeof script !== 'string') throw refuseOld('malformed');
  // An unknown script is ignored, not refused.
  const scriptRecord = valueIn(record, `config.scripts.${script}`);
  if (!scriptRecord) return;
  // Without a rule the script itself becomes the active one. With a rule the active script stays
  // as it is, and an unknown rule is run as an empty map, which has no effect because its action
  // is missing.
  if (rule === undefined) home.alter(Number(record.id), 'state.active', script);
  else runRule(home, record, (valueIn(scriptRecord, `rules.${String(rule)}`) ?? {}) as JsonMap);
}

/** Switches the rule's device on or off. */
function runRule(home: OldHome, { id_system: system }: JsonMap, { device = null, action }: JsonMap) {
  // The device is named by its local id, so it is searched within the system of the object that
  // holds the script.
  const drivenDevice = home.list({ id_system: system!, local_id: device }).list[0];
  if (!drivenDevice || (action !== 'enable' && action !== 'disable')) return;
  const [line] = oldLinesOf(drivenDevice);
  // Some devices have their own codes for on and off, given by their first line; the general codes
  // are the fallback. A code of 0 is kept, since ?? replaces only null and undefined.
  const state = action === 'enable' ? (line?.onState ?? oldStates.on) : (line?.usualValue ?? oldStates.off);
  // A state may consist of several values, so each path that stateOf gives is altered separately.
  for (const [path, value] of Object.entries(stateOf(state))) home.alter(Number(drivenDevice.id), path, value);
}

/**
 * Text that is missing or is not valid JSON ends in the same refusal, so that callers never see a
 * SyntaxError.
 */
function parseJson(text: Json | undefined): Json {
  if (typeof text !== 'string') throw refuseOld('malformed');
  try {
    return JSON.parse(text) as Json;
  } catch {
    throw refuseOld('malformed');
  }
}
