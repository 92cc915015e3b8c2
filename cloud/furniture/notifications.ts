import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { readJsonPath, valueIn } from '../../src/core/json/read';
import { setJsonAtPath } from '../../src/core/json/write';
import { isKind, type KindName } from '../../src/core/model/kinds';
import { refuseOld } from '../answers';
import type { Furniture, OldEffect } from '../furniture';
import { oldStates, socketStates } from '../oldCodes';
import { radio, stateOf, terminal, wired } from '../oldDevices';
import { boolean, checked, flag, integer, isInteger, isText, oneOf } from '../oldEffects';
import { linkTo, type OldHome } from '../oldHome';
import { cottage } from '../sampleIds';

const door = 24_010;
const movement = 24_011;
const leak = 24_012;
const siren = 24_013;
const lamp = 24_014;
const valve = 24_015;
const guard = 24_002;

/** Lists show a reference instead of the programme of scripts, whose local id is derived from it. */
const reference = 24_004;
const scripts = 24_005;
const localIdOfScripts = 0x5000000 + reference;

/** State codes of programmes that watch sensors. */
const states = { alarm: 112, disarmed: 113, armed: 114, watching: 116 };
/** When the door opens and closes again, in milliseconds after the house was armed. */
const doorOpens = 20_000;
const doorCloses = 50_000;
const reportTime = 3000;

const phoneUser = (name: string, phone: string, ...[call, sms, report, security]: number[]): JsonMap => ({
  name,
  phone_number: phone,
  call_alarm: call!,
  sms_alarm: sms!,
  period_sms: report!,
  scurity_sms: security!,
});

export function otto(home: OldHome) {
  const put = (id: number, type: number, name: string, more: JsonMap) =>
    home.put(id, type, name, cottage, { 'config.flags': { enabled: 1, journal: 1 }, ...more });
  const stateNames = (alarm: string, normal: string): JsonMap => ({
    'config.state_name': [alarm, normal],
    ...stateOf(oldStates.normal, normal),
  });
  put(door, 1441, 'Back door', { ...wired(101), ...stateNames('Open', 'Closed') });
  put(movement, 1697, 'Movement in the garage', { ...radio(102), ...stateNames('Movement', 'Quiet') });
  put(leak, 1665, 'Leak in the laundry', { ...radio(103), ...stateNames('Water!', 'Dry') });
  put(siren, 7041, 'Siren', { ...terminal(7, 2), ...stateOf(oldStates.off) });
  put(lamp, 6944, 'Porch lamp', { ...terminal(7, 1), ...stateOf(socketStates.off, 'Off') });
  put(valve, 6753, 'Main water valve', { ...wired(104), ...stateOf(oldStates.on) });

  put(24_001, 32768, 'Notifications', {
    ...stateOf(oldStates.normal, 'Enabled'),
    'config.cfg_gnotif': 1,
    'config.cfg_alive': 7,
    'config.cfg_atime': [9, 5],
    'config.cfg_recal': 2,
    'config.cfg_retnorm': 1,
    'config.usr_tel': {
      0: phoneUser('Otto', '+79001234567', 1, 1, 1, 1),
      1: phoneUser('Ann', '+79007654321', 0, 1, 0, 1),
    },
  });
  put(guard, 32769, 'Guard', {
    ...stateOf(states.disarmed, 'Disarmed'),
    'config.flags': { enabled: 1, active: true, journal: 1, security_active: 0 },
    'config.arm_del': 30,
    'config.arm_mode_light': { mode: 1, arm_disarm: 2 },
    'config.arm_mode_sound': { mode: 0, arm_disarm: 60 },
    'config.notif_arm_disarm': 1,
    'config.sensors': [linkTo(door), linkTo(movement)],
    'config.light_device': linkTo(lamp),
    'config.sound_device': linkTo(siren),
    'config.extend_device': null,
  });
  put(24_003, 32771, 'Against leaks', {
    ...stateOf(states.watching, 'Watching'),
    'config.flags': { enabled: 1, active: true, journal: 1, inverse: 1, antijam: true },
    'config.antijam': { period_hours: 168, active_seconds: 30 },
    'config.pau_alarm_delay': 65_535,
    'config.sensors': [linkTo(leak)],
    'config.automatic_device': linkTo(valve),
  });
  put(reference, 28501, 'Scenes', stateOf(oldStates.normal, 'Evening'));
  put(scripts, 28502, 'Scenes', {
    ...stateOf(oldStates.normal, 'Evening'),
    local_id: localIdOfScripts,
    'state.active': '1207',
    'config.scripts': {
      1207: { title: 'Evening', rules: { 3401: { device: lamp, action: 'enable' } } },
      1208: {
        title: 'Nobody at home',
        rules: { 3402: { device: lamp, action: 'disable' }, 3403: { device: valve, action: 'disable' } },
      },
    },
  });
  home.unlist(scripts);
}

/** Arms or disarms the house; arming waits for a delay, so that everybody can leave. */
const setArmed = checked(
  (value) => value === 0 || value === 1,
  (value, { home, object }) => {
    const attempt = Symbol('attempt');
    lastAttempts.set(object, attempt);
    const isLatest = () => lastAttempts.get(object) === attempt;
    if (value === 0)
      setTimeout(() => showGuardState(home, object, states.disarmed, 'Disarmed', 'disarmed'), reportTime);
    else {
      const delay = 1000 * (readJsonPath(['config', 'arm_del'], object, 'integer') ?? 0);
      setTimeout(() => isLatest() && arm(home, object, isLatest), Math.max(reportTime, delay));
    }
    return undefined;
  },
);
const lastAttempts = new WeakMap<JsonMap, symbol>();

/** Arms the house. Some time later, its back door opens and closes again. */
function arm(home: OldHome, programme: JsonMap, isLatest: () => boolean) {
  showGuardState(home, programme, states.armed, 'Armed', 'armed');
  setTimeout(() => {
    if (!isLatest() || !guards(programme, door)) return;
    home.setAll(door, stateOf(oldStates.alarm, 'Open'));
    showGuardState(home, programme, states.alarm, 'Alarm', 'alarm, Back door is open');
  }, doorOpens);
  setTimeout(() => home.setAll(door, stateOf(oldStates.normal, 'Closed')), doorCloses);
}

/** Shows a new state of the guard, and reports it in the journal and to phones. */
function showGuardState(home: OldHome, programme: JsonMap, code: number, stateName: string, event: string) {
  const id = Number(programme.id);
  home.set(id, 'config.flags.security_active', Number(code !== states.disarmed));
  home.setAll(id, stateOf(code, stateName));
  home.journal.report(Number(programme.id_system), {
    text: `${String(programme.name)}: ${event}`,
    objectId: id,
    category: { filter: 'system_event', code: 1 },
    isNotice: true,
  });
}

const guards = (programme: JsonMap, sensor: number) =>
  (readJsonPath(['config', 'sensors'], programme, 'list') ?? []).some((link) => valueIn(link, '->') === sensor);

/** A device, given by its id as a string; "delete" removes it. */
const deviceById =
  (path: string): OldEffect =>
  (value, { home }) => {
    if (value === 'delete') return { [path]: null };
    const device = typeof value === 'string' && /^\d+$/.test(value) ? home.objects.get(Number(value))?.json : undefined;
    return device && isKind({ json: device }, 'actuator') ? { [path]: linkTo(Number(value)) } : refuseValue(value);
  };
function refuseValue(value: Json): never {
  throw refuseOld('malformed', { value });
}

const isAny = (home: OldHome, id: Json, kinds: readonly KindName[]) => {
  const json = home.objects.get(Number(id))?.json;
  return json !== undefined && kinds.some((kind) => isKind({ json }, kind));
};
const sensorKinds: readonly KindName[] = ['discreteSensor', 'climateSensor', 'analogSensor', 'carbonMonoxideSensor'];

/** Changes sensors when the controller reports, so that simultaneous commands both take effect. */
function changeSensors(object: JsonMap, change: (links: Json[]) => Json[]): undefined {
  setTimeout(() => {
    const links = readJsonPath(['config', 'sensors'], object, 'list') ?? [];
    setJsonAtPath(object, ['config', 'sensors'], change(links));
  }, reportTime);
}

/** Adds sensors to a programme. The command names them by ids of this type. */
const addSensors = (type: 'number' | 'string'): OldEffect =>
  checked(
    (value) => Array.isArray(value) && value.every((id) => typeof id === type),
    (value, { home, object }) => {
      const ids = value as Json[];
      if (!ids.every((id) => isAny(home, id, sensorKinds))) return refuseValue(value);
      return changeSensors(object, (links) => {
        const knownIds = links.map((link) => valueIn(link, '->'));
        const addedIds = ids.map(Number).filter((id) => !knownIds.includes(id));
        return [...links, ...addedIds.map(linkTo)];
      });
    },
  );
const removeSensors = checked(
  (value) => Array.isArray(value) && value.every(isInteger),
  (value, { object }) =>
    changeSensors(object, (links) => links.filter((link) => !(value as Json[]).includes(valueIn(link, '->') ?? null))),
);

/** How a guard signals arming and disarming; a command must have both values. */
const confirmation = (path: string, fits: (value: Json) => boolean) =>
  checked(
    (value) =>
      isJsonMap(value) &&
      Object.keys(value).length === 2 &&
      [0, 1].includes(value.mode as number) &&
      fits(value.arm_disarm ?? null),
    (value) => ({ [path]: value }),
  );

const isSlot = (value: Json) => isInteger(value) && Number(value) >= 0 && Number(value) < 10;
const readWithNumber = checked(
  (value) => value === 0 || value === 1,
  () => undefined,
);

export const oldCommands: Furniture['oldCommands'] = {
  send_notification_program_3x_system: {
    cfg_gnotif: checked(
      (value) => value === 0 || value === 1,
      (value) => ({
        'config.cfg_gnotif': value,
        ...(value ? stateOf(oldStates.normal, 'Enabled') : stateOf(oldStates.off, 'Disabled')),
      }),
    ),
    cfg_alive: oneOf('config.cfg_alive', 0, 1, 2, 3, 4, 5, 6, 7, 9),
    cfg_recal: oneOf('config.cfg_recal', 0, 1, 2, 3, 4, 5),
    cfg_retnorm: flag('config.cfg_retnorm'),
    cfg_atime: checked(
      (value) =>
        Array.isArray(value) &&
        value.length === 2 &&
        isInteger(value[0]!) &&
        isInteger(value[1]!) &&
        Number(value[0]) < 24 &&
        Number(value[1]) < 60,
      (value) => ({ 'config.cfg_atime': value }),
    ),
  },
  // A command has all the data of a user
  send_phone_data_notification_program_3x_system: {
    number: checked(isSlot, (slot, { params }) => {
      const { name, phone, call_alarm: call, sms_alarm: sms, period_sms: report, scurity_sms: security } = params;
      const flags = [call, sms, report, security].map((value) => value ?? null);
      if (!isText(name ?? null) || !isText(phone ?? null) || !flags.every((value) => value === 0 || value === 1))
        return refuseValue(slot);
      return { [`config.usr_tel.${Number(slot)}`]: phoneUser(String(name), String(phone), ...flags.map(Number)) };
    }),
    name: checked(isText, () => undefined),
    phone: checked(
      (value) => /^\+?\d{3,15}$/.test(String(value)),
      () => undefined,
    ),
    call_alarm: readWithNumber,
    sms_alarm: readWithNumber,
    period_sms: readWithNumber,
    scurity_sms: readWithNumber,
  },
  delete_phone_notification_program_3x_system: {
    number: checked(isSlot, (slot) => ({ [`config.usr_tel.${Number(slot)}`]: null })),
  },
  send_security_program_3x_system: {
    security_active: setArmed,
    arm_del: checked(
      (value) => isInteger(value) && Number(value) >= 0 && Number(value) <= 9999,
      (value) => ({ 'config.arm_del': value }),
    ),
    arm_mode_light: confirmation('config.arm_mode_light', (value) => value === 1 || value === 2),
    arm_mode_sound: confirmation('config.arm_mode_sound', isInteger),
    id_light_device: deviceById('config.light_device'),
    id_sound_device: deviceById('config.sound_device'),
    id_extend_device: deviceById('config.extend_device'),
  },
  add_sensors_to_security_program_3x_system: { sensors: addSensors('number') },
  delete_sensors_from_security_program_3x_system: { sensors: removeSensors },
  send_reaction_on_sensors_program_3x_system: {
    active: boolean('config.flags.active'),
    inverse: flag('config.flags.inverse'),
    pau_alarm_delay: checked(
      (value) => isInteger(value) && Number(value) >= 0 && Number(value) <= 65_535,
      (value) => ({ 'config.pau_alarm_delay': value }),
    ),
    antijam: checked(
      (value) => value === 0 || value === 1,
      (value) => ({ 'config.flags.antijam': value === 1 }),
    ),
    period_hours: integer('config.antijam.period_hours'),
    active_seconds: integer('config.antijam.active_seconds'),
    id_automatic_device: deviceById('config.automatic_device'),
  },
  reaction_on_sensors_reset_alarm: {},
  add_sensors_to_reaction_on_sensors_program_3x_system: { sensors: addSensors('string') },
  delete_sensors_from_reaction_on_sensors_program_3x_system: { sensors: removeSensors },
};
