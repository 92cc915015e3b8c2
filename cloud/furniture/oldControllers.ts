import type { Json, JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { refuseOld } from '../answers';
import type { Furniture, OldEffect } from '../furniture';
import { oldStates, oldTypes } from '../oldCodes';
import { radio, stateOf } from '../oldDevices';
import { checked, flag, integer, isInteger, isText, oneOf } from '../oldEffects';
import { clockOffset, linkTo, type OldHome } from '../oldHome';
import { cottage, workshop } from '../sampleIds';
import { wifiPasswords } from '../wifi';
import { findSensor } from './devices';

const wifiType = 32773;
const gsmType = 32774;
/** The type of a controller that has never been online. */
const neverOnline = 14719;

const networks = [...Object.keys(wifiPasswords), 'Neighbours'].map((ssid, at) => ({ ssid, dbm: -48 - 9 * at }));

/** Codes that a controller sends to a boiler, by brand and model. */
const boilers: JsonMap = {
  Norte: { 'Comfort 24': [1, 7, 0, 2], 'Solo 18': [1, 8, 0, 2] },
  'Volt & Sons': { 'Electric boiler 6': [2, 1, 0, 5] },
};

/** The version of each controller type, in hexadecimal digits, and whether it has Wi-Fi. */
const models: Readonly<Record<number, { version: number; hasWifi: boolean }>> = {
  [neverOnline]: { version: 0x30, hasWifi: false },
  14720: { version: 0x30, hasWifi: false },
  14721: { version: 0x31, hasWifi: false },
  14722: { version: 0x32, hasWifi: true },
  14723: { version: 0x33, hasWifi: true },
  14725: { version: 0x40, hasWifi: true },
  14726: { version: 0x40, hasWifi: true },
  14727: { version: 0x40, hasWifi: true },
};

/** The ids of a controller's Wi-Fi and GSM links, which are in no list. */
const linkIdsOf = (system: number) => ({ wifi: 1_000_000 + 2 * system, gsm: 1_000_001 + 2 * system });

function putLinks(home: OldHome, system: number, hasWifi: boolean, isOnline: boolean) {
  const { wifi, gsm } = linkIdsOf(system);
  const put = (id: number, type: number, name: string, more: JsonMap) => {
    home.put(id, type, name, system, more);
    home.unlist(id);
  };
  if (hasWifi)
    put(wifi, wifiType, 'Wi-Fi', {
      type: 'wifi',
      use_inet: isOnline ? 'connect' : 'disconnect',
      level: isOnline ? 3 : 0,
      'config.cfg_wifi_ssid': 'Home',
      'config.cfg_wifi_psw': wifiPasswords.Home!,
      'info.wifi_list': networks,
    });
  put(gsm, gsmType, 'GSM', {
    type: 'gsm',
    use_inet: isOnline && !hasWifi ? 'connect' : 'disconnect',
    level: isOnline ? 4 : 0,
    'config.phone_number': '+79001234567',
    'config.cfg_balussd': '*100#',
    'config.cfg_mphone': 0,
    'info.info_operator': 'Home Mobile',
    'info.info_bal': 'Balance: 150.00',
  });
  home.set(system, 'system_connection', hasWifi ? [linkTo(wifi), linkTo(gsm)] : [linkTo(gsm)]);
}

/** Adds a controller's readings, settings and links. */
function furnishController(home: OldHome, system: number, kind: number, isOnline = true) {
  const { hasWifi } = models[kind]!;
  const values: JsonMap = {
    system_connection_status: isOnline ? 1 : 0,
    system_connection_time: Math.floor(Date.now() / 1000) - (isOnline ? 40 : 9000),
    system_connection_delta: isOnline ? '40 seconds ago' : '2 hours 30 minutes ago',
    'info.imei': `86123${String(4_567_890_000 + system)}`,
    'info.info_verrf': '2.4',
    'info.info_time': Math.floor((Date.now() + clockOffset) / 1000),
    'config.cfg_lk': hasWifi ? 4 : 1,
    'config.cfg_ext': 0,
    'config.cfg_radio': 1,
    'config.cfg_button': 0,
    'config.cfg_psw': '0000',
    'config.timezone': 12,
    'config.time_source_gsm': 0,
    'config.time_source_ntp': 1,
    'config.time_source_lk': 1,
    alert_to_mail: true,
    alert_type: 3,
    alert_to_push: true,
    push_alert_type: 1,
    ...(hasWifi && {
      'info.info_mac': `a0:20:a6:${(system >> 8).toString(16).padStart(2, '0')}:1f:${(system & 255).toString(16).padStart(2, '0')}`,
      'info.wifi_list': networks,
      'config.cfg_wifi_ssid': 'Home',
      'config.cfg_wifi_psw': wifiPasswords.Home!,
    }),
    ...((kind === 14726 || kind === 14727) && { available_boilers: boilers, 'config.cfg_boiler': [1, 7, 0, 2] }),
  };
  home.setAll(system, values);
  putLinks(home, system, hasWifi, isOnline);
}

export function putController(home: OldHome, id: number, kind: number, name: string, ident: string) {
  home.put(id, kind, name, id, {
    system_name: name,
    system_ident: ident,
    system_info_dev: models[kind]!.version,
    system_vermain: '2.6.12',
    system_vermain_ts: Date.parse('2024-08-12') / 1000,
    'info.ident': ident,
    'info.info_vermain': 'Aug 12 2024',
  });
  furnishController(home, id, kind, kind !== neverOnline);
}

export function otto(home: OldHome) {
  keepTime(home);
  furnishController(home, cottage, 14727);
  furnishController(home, workshop, 14727, false);
  const others: [id: number, kind: number, name: string, ident: string][] = [
    [23_010, 14720, 'Summer house', '861230000023010'],
    [23_020, 14723, 'Garage', '000230200VK3'],
    [23_030, 14726, 'Bathhouse', '000230300VR0'],
    [23_040, neverOnline, 'Boathouse', '861230000023040'],
  ];
  for (const [id, kind, name, ident] of others) {
    putController(home, id, kind, name, ident);
    if (kind === neverOnline) continue;
    home.put(id + 1, oldTypes.temperatureSensor, `${name}, air`, id, {
      ...radio(4 + id / 1000, 3),
      'state.value.val': 17.5,
      'value.val': 17.5,
      ...stateOf(oldStates.normal, '17.5 °C'),
    });
  }
}

/** Advances the controllers' clocks, whatever time they were set to. */
function keepTime(home: OldHome) {
  let lastUpdate = Date.now();
  home.simulations.push(() => {
    const seconds = Math.floor((Date.now() - lastUpdate) / 1000);
    lastUpdate += 1000 * seconds;
    for (const [id, { json }] of home.objects) {
      const time = valueIn(json, 'info.info_time');
      if (id === json.id_system && typeof time === 'number') home.set(id, 'info.info_time', time + seconds);
    }
  });
}

/** A setting that the controller and its link both contain. */
const onControllerAndLink =
  (link: 'wifi' | 'gsm', path: string, fits: (value: Json) => boolean): OldEffect =>
  (value, { home, object }) => {
    if (!fits(value)) throw refuseOld('malformed', { value });
    const system = Number(object.id_system);
    for (const id of [system, linkIdsOf(system)[link]])
      if (id !== object.id && home.objects.has(id)) home.alter(id, path, value);
    return { [path]: value };
  };
const accepting = (...values: Json[]): OldEffect =>
  checked(
    (value) => values.includes(value),
    () => undefined,
  );

const systemCommands: Readonly<Record<string, (home: OldHome, object: JsonMap) => JsonMap | undefined>> = {
  ust: (home, { id_system: system }) => {
    findSensor(home, Number(system), oldTypes.temperatureSensor, 21.5);
    return undefined;
  },
  reboot: () => undefined,
  drop_settings: () => ({
    'config.cfg_ext': 0,
    'config.cfg_radio': 1,
    'config.cfg_button': 0,
    'config.cfg_psw': '0000',
  }),
  balance: (home, { id_system: system }) => {
    const { gsm } = linkIdsOf(Number(system));
    if (home.objects.has(gsm)) home.alter(gsm, 'info.info_bal', `Balance: ${(150 - Math.random() * 20).toFixed(2)}`);
    return undefined;
  },
};

const isPassword = (value: Json) => typeof value === 'string' && /^\d{4}$/.test(value);
const isBoiler = (value: Json) => Array.isArray(value) && value.every(Number.isInteger);

export const oldCommands: Furniture['oldCommands'] = {
  send_command_to_3x_system: {
    command: (value, { home, object }) => {
      if (!isText(value) || !Object.hasOwn(systemCommands, String(value))) throw refuseOld('malformed', { value });
      return systemCommands[String(value)]!(home, object);
    },
  },
  send_parameters_to_3x_system: {
    cfg_radio: flag('config.cfg_radio'),
    cfg_ext: flag('config.cfg_ext'),
    cfg_button: flag('config.cfg_button'),
    cfg_lk: oneOf('config.cfg_lk', 0, 1, 2, 3, 4, 5),
    timezone: integer('config.timezone'),
    time_source_ntp: flag('config.time_source_ntp'),
    time_source_gsm: flag('config.time_source_gsm'),
    cfg_psw: checked(isPassword, (value) => ({ 'config.cfg_psw': value })),
    cfg_boiler: checked(isBoiler, (value) => ({ 'config.cfg_boiler': value })),
  },
  send_system_time: { time: checked(isInteger, (value) => ({ 'info.info_time': value })) },
  send_gsm_parameters_to_3x_system: {
    phone_number: onControllerAndLink('gsm', 'config.phone_number', isText),
    wait_code: accepting(1),
    time_for_wait: accepting(1000),
    cfg_balussd: onControllerAndLink('gsm', 'config.cfg_balussd', isText),
    cfg_mphone: onControllerAndLink('gsm', 'config.cfg_mphone', (value) => value === 0 || value === 1),
  },
  send_wifi_parameters_for_3x_system: {
    cfg_wifi_ssid: onControllerAndLink('wifi', 'config.cfg_wifi_ssid', (value) => isText(value) && value !== ''),
    cfg_wifi_psw: onControllerAndLink('wifi', 'config.cfg_wifi_psw', isText),
    command: accepting('update_networks'),
  },
};
