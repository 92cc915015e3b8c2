import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { readJsonPath, valueIn } from '../../src/core/json/read';
import { isKind } from '../../src/core/model/kinds';
import { refuseOld } from '../answers';
import { oldNameFor } from '../catalog';
import { commandCodes, resultCodes, states } from '../codes';
import type { Command, Furniture, OldEffect } from '../furniture';
import { inputStates, oldStates, oldTypes, socketStates } from '../oldCodes';
import { lora, radio, stateOf, fluctuating, terminal, wired } from '../oldDevices';
import {
  boolean,
  checked,
  deviceMaster,
  flag,
  group,
  groupAt,
  integer,
  isInteger,
  isText,
  number,
  oneOf,
  text,
} from '../oldEffects';
import { linkTo, type OldHome } from '../oldHome';
import { cottage, workshop } from '../sampleIds';

const { aboveLimit, belowLimit, normal, alarm, off, on, noConnection } = oldStates;

const radioAdapters = [11_060, 11_061] as const;

const limits = (lower: number, upper: number): JsonMap => ({
  'config.pm_min': lower,
  'config.pm_max': upper,
  'config.pm_delay_alarm': 10,
  'config.pm_delay_norm': 0,
  'config.correction': 0,
  'config.flags': { enabled: 1, journal: 1, notif_norm_alarm: 0, notif_alarm_alarm: 1, battery_discharge_alarm: 1 },
});

/** Sensors with the readings around which they fluctuate. */
const sensors: readonly [id: number, type: number, name: string, mean: number, amplitude: number, more: JsonMap][] = [
  [11_001, 1889, 'Living room', 22.4, 0.4, { ...wired(21), ...limits(5, 30) }],
  [11_002, 1569, 'Bathroom humidity', 61, 4, { ...radio(14, 3), ...limits(20, 75) }],
  [11_003, 321, 'Backup battery', 94, 1.5, { ...terminal(2), ...limits(30, 100) }],
  [
    11_004,
    385,
    'Heating pressure',
    1.8,
    0.1,
    {
      ...terminal(5, 1),
      ...limits(1, 2.5),
      'config.unit': 'bar',
      'config.min_measure_value': 0,
      'config.max_measure_value': 6,
    },
  ],
  [
    11_005,
    1539,
    'Garage air',
    7,
    2,
    {
      ...wired(22),
      ...limits(0, 35),
      'config.pm_flags_b': { light_indication_enable: true, sound_indication_enable: true },
    },
  ],
  // Above its alarm limit.
  [11_006, 1889, 'Баня', 92, 1, { ...radio(15), ...limits(5, 85) }],
  [11_007, 1889, 'Cellar', 8.2, 0.3, { ...lora(31, 2), ...limits(2, 15), ...heardByAdapters(radioAdapters[1]) }],
  [11_073, 1890, 'Attic', 17.5, 0.3, { ...lora(33, 1), ...limits(5, 30), ...heardByAdapters(radioAdapters[0]) }],
  [11_008, 1889, 'Nursery, by Ann', 23.1, 0.3, { ...wired(5), ...limits(18, 26), ...sharedByAnn() }],
];

/** Sensors with two states. The first name is that of the alarm. */
const contacts: readonly [id: number, type: number, name: string, code: number, names: string[], more: JsonMap][] = [
  [11_020, 738, 'Mains power', normal, ['No power', 'Power is on'], { ...terminal(1), 'config.pm_delay_alarm': 5 }],
  [11_021, 1441, 'Front door', normal, ['Open', 'Closed'], wired(23, 1)],
  [11_022, 714, 'Terrace window', alarm, ['Open', 'Closed'], radio(16, 4)],
  [11_023, 1665, 'Leak under the sink', normal, ['Water!', 'Dry'], radio(17, 1)],
  [11_024, 1697, 'Movement in the hall', normal, ['Movement', 'Quiet'], radio(18, 2)],
  [11_025, 1857, 'Smoke upstairs', normal, ['Smoke!', 'Clear'], radio(19, 3)],
  [11_026, 1537, 'Gas in the kitchen', normal, ['Gas!', 'Clear'], wired(24)],
  [11_027, 1473, 'Water in the well', normal, ['Low', 'Enough'], terminal(3, 1)],
  [11_028, 1761, 'Pressure in the pipes', normal, ['Too low', 'Normal'], terminal(3, 2)],
  [
    11_029,
    417,
    'Калитка',
    normal,
    ['Открыта', 'Закрыта'],
    { ...terminal(3, 3), 'lk_settings.state_color': { cnx: '#4caf50', brk: '#ff9800' } },
  ],
  [11_030, 416, 'Letter box', inputStates.open, ['Letters', 'Empty'], { ...wired(23, 2), 'info.type.base': 80 }],
  [11_031, 1441, 'Workshop door', noConnection, ['Open', 'Closed'], { ...wired(7), system: workshop }],
];

const inputTypes = [
  { name: '4–20 mA', config_type: 1, system_type: 1001, range: [4, 20] },
  { name: '0–5 V', config_type: 2, system_type: 1002, range: [0, 5] },
  { name: 'Pt100', config_type: 3, system_type: 2003, range: [-200, 850] },
  { name: 'Thermocouple J', config_type: 4, system_type: 2006, range: [-200, 1200] },
  { name: 'Contact', config_type: 5, system_type: 3000, range: undefined },
  { name: 'Contact with colours', config_type: 6, system_type: 3001, range: undefined },
] as const;

/** An input of a measuring block, with a sensor of this type connected to it. */
function inputSensor(channel: number, systemType: number, more: JsonMap): JsonMap {
  const { config_type: configType } = inputTypes.find((known) => known.system_type === systemType)!;
  return {
    ...wired(30, channel),
    ...limits(0, 100),
    'info.type': { system_type: systemType, config_type: configType },
    'lk.config_types_list': inputTypes.map(({ name, config_type, system_type }) => ({
      name,
      config_type,
      system_type,
    })),
    'config.read': { filter: 1, period: 15 },
    ...more,
  };
}

const inputSensors: typeof sensors = [
  [
    11_010,
    1893,
    'Oil in the tank',
    640,
    6,
    inputSensor(1, 1001, {
      'config.remap': { linear_min: 0, linear_max: 1000, units: 'l' },
      'config.pm_min': 150,
      'config.pm_max': 950,
    }),
  ],
  [
    11_011,
    1893,
    'Fireplace',
    312,
    9,
    inputSensor(2, 2006, { 'config.cold_side': { channel_num: 0, value: 21.5 }, 'config.pm_max': 600 }),
  ],
  [11_012, 1891, 'Solar panel', 54, 3, inputSensor(4, 2003, { 'info.addr': 33 })],
];

const outputs: readonly [id: number, type: number, name: string, code: number, more: JsonMap][] = [
  [11_040, 7041, 'Garden lights', off, { ...terminal(6, 1), 'config.delay_lk': 0 }],
  [11_041, 6753, 'Water valve', on, { ...wired(41), 'config.delay_lk': 0 }],
  [11_042, 6944, 'Christmas tree', socketStates.on, { ...radio(42), connection: 1, 'config.delay_lk': 0 }],
  [11_043, 6946, 'Gate', off, { ...wired(43, 1), 'config.delay_lk': 5 }],
  [11_044, 6947, 'Towel rail', on, { ...wired(43, 2), 'config.delay_lk': 3600 }],
  // The heating programme controls it.
  [11_045, 7041, 'Heating pump', on, { ...terminal(6, 2), 'lk.control_locked': 1, 'state.block_local_id': 201 }],
  [
    11_046,
    6948,
    'Radiator valve',
    on,
    { ...lora(32, 3), ...heardByAdapters(...radioAdapters), 'config.delay_lk': 0, ...firmware() },
  ],
];

function heardByAdapters(...adapterIds: number[]): JsonMap {
  return { 'lk.devices': adapterIds.map(linkTo), 'config.device_master': { auto: true, local_id: adapterIds[0]! } };
}

function firmware(offeredVersion?: string): JsonMap {
  return {
    'info.hw_version': '1.2',
    'info.boot_fw_version': '0.9',
    'info.fw_version': '2.4',
    firmware_info: {
      need_upd: Boolean(offeredVersion),
      version: offeredVersion ?? '2.4',
      version_date: '14.10.2026',
      description: 'Steadier radio link',
    },
  };
}

function sharedByAnn(): JsonMap {
  return {
    security: 'r',
    owner_status: false,
    owner_info: { name: 'Ann', email: 'ann@home.test' },
    'lk.share_status': 2,
    system: 3990,
    system_name: "Ann's house",
    system_ident: '000039905VR0',
    system_info_dev: 0x40,
    system_vermain: '2.6.12',
    system_connection_status: 1,
  };
}

const phases = ['phase_a', 'phase_b', 'phase_c'] as const;

/** Adds an electricity meter: type 6 has one phase, type 7 three. */
function putMeter(home: OldHome, id: number, type: 6 | 7, name: string, system: number, address: number) {
  const meterPhases = type === 6 ? phases.slice(0, 1) : phases;
  home.put(id, type, name, system, {
    ...wired(address),
    'info.hw_version': type === 6 ? 'M1-5(60)' : 'M3-5(100)',
    'config.urat': 1,
    'config.irat': 1,
    'config.correction': 0,
    'config.flags': { enabled: 1, journal: 1 },
    'config.month_expense': { notifications: true, max: 450 },
    'lk_settings.amount_tariffs': 2,
    'lk_settings.tariff_1': { price: 6.5, raraz: 420, end: 1380 },
    'lk_settings.tariff_2': { price: 2.75, raraz: 1380, end: 420 },
    'lk_settings.tariff_3': { price: 4.1, raraz: 0, end: 0 },
    ...stateOf(normal),
  });
  for (const phase of meterPhases) home.set(id, `config.${phase}`, { notifications: false, min: 0, max: 11 });
  const simulate = () => {
    let total = 0;
    for (const [index, phase] of meterPhases.entries()) {
      const power = fluctuating(id + index, 1.4 - 0.5 * index, 0.25, 2);
      const voltage = fluctuating(id + 3 * index, 229, 2);
      total += power;
      home.set(id, `state.${phase}`, {
        power_value: power,
        voltage_value: voltage,
        current_value: Number(((1000 * power) / voltage).toFixed(2)),
      });
    }
    home.set(id, 'state.total_power_value', Number(total.toFixed(2)));
  };
  home.simulations.push(simulate);
  simulate();
}

/** Updates the reading and the state of a sensor, by its correction and limits. */
function updateReading(home: OldHome, id: number, mean: number, amplitude: number) {
  const config = valueIn(home.objects.get(id)?.json, 'config');
  const numberAt = (key: string) => readJsonPath([key], config, 'number');
  const value = Number((fluctuating(id, mean, amplitude) + (numberAt('correction') ?? 0)).toFixed(1));
  let code: number = normal;
  if (value > (numberAt('pm_max') ?? Infinity)) code = aboveLimit;
  else if (value < (numberAt('pm_min') ?? -Infinity)) code = belowLimit;
  const unit = unitOf(home.objects.get(id)?.json);
  home.setAll(id, { 'state.value.val': value, ...stateOf(code, `${value} ${unit}`) });
}

const searchTime = 3000;

/** Adds a sensor some time after a controller was told to look for it. */
export function findSensor(home: OldHome, system: number, type: number, mean: number, overrides: JsonMap = {}) {
  setTimeout(() => {
    // A controller that is offline, or has been removed by now, finds none.
    if (home.objects.get(system)?.json.system_connection_status !== 1) return;
    const id = home.newId();
    home.put(id, type, oldNameFor(type, home.language), system, { ...radio(id % 90), ...limits(5, 80), ...overrides });
    const simulate = () => updateReading(home, id, mean, 0.4);
    home.simulations.push(simulate);
    simulate();
  }, searchTime);
}

const units: Readonly<Record<number, string>> = {
  [oldTypes.batterySensor]: '%',
  [oldTypes.humiditySensor]: '%',
  [oldTypes.carbonMonoxideSensor]: 'ppm',
};

/** The unit of a sensor's readings, in the cloud's texts. */
const unitOf = (json: JsonMap | undefined) =>
  readJsonPath(['config', 'remap', 'units'], json, 'text') ??
  readJsonPath(['config', 'unit'], json, 'text') ??
  units[Number(json?.cloud_type)] ??
  '°C';

function updateStateName(home: OldHome, id: number) {
  const json = home.objects.get(id)?.json;
  const names = readJsonPath(['config', 'state_name'], json, 'texts');
  const code = Number(valueIn(json, 'state.state.val'));
  if (!names || code === noConnection) return;
  const normalCode = isKind({ json: json! }, 'measuringBlock') ? inputStates.open : normal;
  home.set(id, 'lk.state_name', names[code === normalCode ? 1 : 0] ?? '');
}

export function otto(home: OldHome) {
  const put = (id: number, type: number, name: string, { system = cottage, ...more }: JsonMap) =>
    home.put(id, type, name, Number(system), more);

  for (const [id, type, name, mean, amplitude, more] of [...sensors, ...inputSensors]) {
    put(id, type, name, more);
    home.simulations.push(() => updateReading(home, id, mean, amplitude));
  }
  for (const [id, type, name, code, names, more] of contacts) {
    put(id, type, name, { 'config.pm_delay_alarm': 0, ...stateOf(code), 'config.state_name': names, ...more });
    home.simulations.push(() => updateStateName(home, id));
  }
  const garage = 11_013;
  put(
    garage,
    1893,
    'Garage door',
    inputSensor(3, 3001, {
      ...stateOf(inputStates.open),
      'config.state_name': ['Closed', 'Open'],
      'config.colors': { cnx: '#4caf50FF', brk: '#f44336FF' },
    }),
  );
  home.simulations.push(() => updateStateName(home, garage));

  for (const [id, type, name, code, more] of outputs) {
    put(id, type, name, { ...stateOf(code, code === socketStates.on ? 'On' : undefined), ...more });
    home.simulations.push(() => switchOffInTime(home, id));
  }
  putMeter(home, 11_050, 7, 'House meter', cottage, 51);
  putMeter(home, 11_051, 6, 'Guest house meter', cottage, 52);

  const [upstairs, garden] = radioAdapters;
  put(upstairs, 9, 'Radio upstairs', {
    ...wired(61),
    ...stateOf(normal),
    'config.radio_network': true,
    ...firmware('2.5'),
  });
  put(garden, 9, 'Radio in the garden', {
    ...wired(62),
    ...stateOf(normal),
    'config.radio_network': true,
    ...firmware(),
  });
  home.set(upstairs, 'lk.devices', [linkTo(11_046)]);
  home.set(garden, 'lk.devices', [linkTo(11_046), linkTo(11_007)]);

  put(11_070, 353, 'Key fob', { ...radio(71, 3), 'config.device': linkTo(11_043) });
  put(11_071, 1633, 'Otto’s key', { ...wired(0, 0), 'info.ident': '01A3F52C00000057' });
  put(11_072, 1633, 'Ключ Марии', { ...wired(0, 3), 'info.ident': '01B7710E000000C9' });

  for (const simulate of home.simulations) simulate();
}

const rebootTime = 15_000;

/** The controller goes offline right after its answer, and comes back in its former state. */
const reboot: Command = (home, system) => {
  const id = Number(system.id);
  const status = valueIn(system, 'state.status') ?? null;
  setTimeout(() => home.set(id, 'state.status', states.noConnection), 2 * home.pace);
  setTimeout(() => home.set(id, 'state.status', status), rebootTime);
  return { code: resultCodes.done };
};

export const commands: Furniture['commands'] = { [commandCodes.reboot]: reboot };

const isColour = (value: Json | undefined) => typeof value === 'string' && /^#[\da-f]{6}$/.test(value);
const bothColours = (first: string, second: string, toValues: (first: string, second: string) => JsonMap) =>
  checked(
    (value) => isJsonMap(value) && isColour(value[first]) && isColour(value[second]) && Object.keys(value).length === 2,
    (value) => toValues(String((value as JsonMap)[first]), String((value as JsonMap)[second])),
  );

const stateName = checked(
  (value) => Array.isArray(value) && value.length === 2 && value.every(isText),
  (value) => ({ 'config.state_name': value }),
);

const inputType = checked(
  (value) => inputTypes.some(({ config_type: type }) => type === value),
  (value) => {
    const { system_type: systemType, range } = inputTypes.find(({ config_type: type }) => type === value)!;
    return {
      'info.type.config_type': value,
      'info.type.system_type': systemType,
      ...(range && { 'config.pm_min': range[0], 'config.pm_max': range[1] }),
    };
  },
);

const dayMinutes = 24 * 60;

/** The zones of the tariffs must cover the whole day. */
const tariffs = checked(
  (value) => Array.isArray(value) && value.length > 0 && value.length < 4 && value.every(isZone),
  (value) => {
    const coveredMinutes = new Set<number>();
    const zonesByPath: JsonMap = {};
    for (const { number: place, ...zone } of value as JsonMap[]) {
      const begin = Number(zone.raraz);
      const length = (Number(zone.end) - begin + dayMinutes) % dayMinutes || dayMinutes;
      // An end of 23:59 lasts until midnight
      for (let minute = 0; minute <= length; minute++) coveredMinutes.add((begin + minute) % dayMinutes);
      zonesByPath[`lk_settings.tariff_${Number(place)}`] = zone;
    }
    if (coveredMinutes.size < dayMinutes) throw refuseOld('malformed', { name: 'tariffs' });
    return zonesByPath;
  },
);

const isMinute = (value: Json | undefined) =>
  isInteger(value ?? null) && Number(value) >= 0 && Number(value) < dayMinutes;
const isZone = (zone: Json, index: number) =>
  isJsonMap(zone) &&
  zone.number === index + 1 &&
  typeof zone.price === 'number' &&
  isMinute(zone.raraz) &&
  isMinute(zone.end) &&
  Object.keys(zone).length === 4;

/** When outputs will switch themselves off, by their records. */
const offTimes = new WeakMap<JsonMap, number>();
const switchStates = (json: JsonMap) => (json.cloud_type === oldTypes.wirelessSocket ? socketStates : { off, on });

function switchOffInTime(home: OldHome, id: number) {
  const json = home.objects.get(id)?.json;
  if (!json || (offTimes.get(json) ?? Infinity) > Date.now()) return;
  offTimes.delete(json);
  home.setAll(id, stateOf(switchStates(json).off, 'Off'));
}

const switchOutput: OldEffect = checked(
  (value) => typeof value === 'boolean',
  (isOn, { object, params: { delay } }) => {
    const codes = switchStates(object);
    if (isOn && delay) offTimes.set(object, Date.now() + 1000 * (Number(delay) + 3));
    else offTimes.delete(object);
    return isOn ? stateOf(codes.on, 'On') : stateOf(codes.off, 'Off');
  },
);

/** The delay before switching off: a string is stored; a number comes with "state", and applies once. */
const delay: OldEffect = (value, { params: { state } }) => {
  if (state === undefined && typeof value === 'string' && /^\d+$/.test(value))
    return { 'config.delay_lk': Number(value) };
  if (state === true && isInteger(value)) return undefined;
  throw refuseOld('malformed', { name: 'delay' });
};

const phase = (name: string) => groupAt(`config.${name}`, { notifications: boolean, min: number, max: number });

export const oldCommands: Furniture['oldCommands'] = {
  send_device_state: { state: switchOutput, delay },
  set_flags_to_automatic_3x_device: { journal: flag('config.flags.journal') },
  set_flags_to_3x_system_sensor: {
    enabled: flag('config.flags.enabled'),
    journal: flag('config.flags.journal'),
    notif_norm_alarm: flag('config.flags.notif_norm_alarm'),
    notif_alarm_alarm: flag('config.flags.notif_alarm_alarm'),
    battery_discharge_alarm: flag('config.flags.battery_discharge_alarm'),
    light_indication_enable: boolean('config.pm_flags_b.light_indication_enable'),
    sound_indication_enable: boolean('config.pm_flags_b.sound_indication_enable'),
  },
  send_parameters_to_3x_sensor: {
    pm_min: number('config.pm_min'),
    pm_max: number('config.pm_max'),
    pm_delay_alarm: integer('config.pm_delay_alarm'),
    correction: number('config.correction'),
    pm_type: oneOf('cloud_type', 417, 738, 1441, 1473, 1537, 1665, 1697, 1761, 1857),
    state_name: stateName,
    state_color: bothColours('cnx', 'brk', (cnx, brk) => ({ 'lk_settings.state_color': { cnx, brk } })),
    unit: text('config.unit'),
    min_measure_value: number('config.min_measure_value'),
    max_measure_value: number('config.max_measure_value'),
    device_master: deviceMaster,
    sensor_config_type: inputType,
    sensor_read_filter: oneOf('config.read.filter', 0, 1, 2, 3),
    sensor_read_period: integer('config.read.period'),
    sensor_linear_remap: group({ min: number('config.remap.linear_min'), max: number('config.remap.linear_max') }),
    sensor_remap_units: text('config.remap.units'),
    sensor_cold_side_conf: group({
      channel_num: checked(
        (value) => typeof value === 'string' && /^[0-8]$/.test(value),
        (value) => ({ 'config.cold_side.channel_num': Number(value) }),
      ),
      value: number('config.cold_side.value'),
    }),
    sensor_brk_cnx_colors: bothColours('cnx_na_rgb', 'brk_na_rgb', (cnx, brk) => ({
      'config.colors': { cnx: `${cnx}FF`, brk: `${brk}FF` },
    })),
  },
  set_counter: {
    urat: number('config.urat'),
    irat: number('config.irat'),
    correction: number('config.correction'),
    flags: groupAt('config.flags', { journal: flag }),
    month_expense: groupAt('config.month_expense', { notifications: boolean, max: number }),
    phase_a: phase('phase_a'),
    phase_b: phase('phase_b'),
    phase_c: phase('phase_c'),
    amount_tariffs: oneOf('lk_settings.amount_tariffs', 1, 2, 3),
    tariffs,
  },
  set_lora_adapter: { radio_network: boolean('config.radio_network') },
};

/** Adds a meter that the controller has found. */
export function addMeter(home: OldHome, system: number) {
  putMeter(home, home.newId(), 6, oldNameFor(6, home.language), system, 53);
}
