import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { putBuderusDevices, putModules } from '../buderus';
import type { Furniture, OldEffect } from '../furniture';
import type { Home } from '../home';
import { oldStates, oldTypes } from '../oldCodes';
import { radio, stateOf, fluctuating, wired } from '../oldDevices';
import {
  boolean,
  checked,
  deviceMaster,
  flag,
  group,
  groupAt,
  integer,
  isInteger,
  linked,
  number,
  oneOf,
  onlyFor,
} from '../oldEffects';
import { approach, factoryPid, mixerSettings, simulateHeating, simulateMixer } from '../oldHeating';
import { linkTo, type OldHome } from '../oldHome';
import { cottage, cottageHeating } from '../sampleIds';

/** The state code of an adapter whose boiler has stopped. */
const boilerError = 254;

const boiler = 3103;
const oldBoiler = 13_010;
const pwmAdapter = 13_003;
const [firstCircuit, secondCircuit, heatPumpCircuit] = [13_020, 13_021, 13_022];

export function ann(home: Home) {
  putModules(home);
}

const brandsOfAdapter: JsonMap = {
  3: { name: 'Norte', models: { 1: { name: 'Comfort 24', flag: 7 }, 2: { name: 'Solo 18', flag: 1 } } },
  7: { name: 'Aldo', models: { 1: { name: 'Turbo 32', flag: 3 } } },
};
const products: JsonMap = {
  3: { name: 'Norte', products: { 1: { name: 'Heat pump 9' }, 2: { name: 'Heat pump 12' } } },
  5: { name: 'Volt & Sons', products: { 1: { name: 'Electric boiler 6' } } },
};

const versions = (version: string): JsonMap => ({
  'info.hw_version': '1.4',
  'info.boot_fw_version': '1.0',
  'info.fw_version': version,
  firmware_info: { need_upd: true, version: '21', version_date: '11.11.2026', description: 'Knows more boilers' },
});

const boilerSettings: JsonMap = {
  log: 0,
  crash_temperature: 50,
  press_min: 0.8,
  press_max: 2.5,
  pza_curve_number: 5,
  relay_mode: 0,
  pza: 0,
  aux_sensor: 0,
  flame: 100,
  channel_1_min_temperature: 30,
  channel_1_max_temperature: 80,
  heat_water_min_temperature: 35,
  heat_water_max_temperature: 60,
  heat_water: 1,
  set_heat_water_temperature: 50,
  set_channel_1_temperature: 60,
  channel_1_status: 1,
  channel_2_status: 0,
  bypass_mode: 0,
  boiler_mode: 0,
  room_setpoint: 21,
  room_temperature: 254,
  boiler_model: 1,
  boiler_brand: 3,
  boiler_model_front: 1,
};

const boilers: readonly [id: number, more: JsonMap][] = [
  [boiler, { ...wired(91), ...versions('12'), ...stateOf(oldStates.normal) }],
  [
    oldBoiler,
    {
      ...wired(92),
      ...versions('12'),
      ...stateOf(boilerError, 'Boiler error'),
      error_description: {
        status: 1,
        code: 'E47',
        details: 'Мы ещё не знаем, что значит эта ошибка.<br>Посмотрите в инструкции котла.',
        common: [],
      },
    },
  ],
];

/** Simulates a boiler, by the settings of its adapter. */
function simulateBoiler(home: OldHome, id: number) {
  const json = home.objects.get(id)?.json;
  const read = (path: string) => valueIn(json, path);
  const hasStopped = read('error_description.status') === 1;
  const heats = !hasStopped && read('config.channel_1_status') === 1;
  const target = heats ? Number(read('config.set_channel_1_temperature') ?? 55) : 25;
  const current = Number(read('state.coolant_temperature') ?? 52);
  const isBurning = heats && current < target + (read('state.flame') === 1 ? 0.5 : -0.5);
  const makesWater = !hasStopped && read('config.heat_water') === 1;
  const state: JsonMap = {
    coolant_temperature: approach(current, isBurning ? target + 1 : target - 1),
    pressure: fluctuating(id, 1.6, 0.1),
    hot_water_supply_temperature: makesWater
      ? fluctuating(id, Number(read('config.set_heat_water_temperature')), 0.8)
      : 32767,
    hot_water_supply_expense: makesWater ? 0 : 255,
    flame_mode: isBurning ? Math.min(Number(read('config.flame') ?? 100), fluctuating(id, 60, 8, 0)) : 0,
    flame: isBurning ? 1 : 0,
    channel_1: heats ? 1 : 0,
    heat_water: 0,
    link_to_boiler_from__pot_sta_flag: 1,
    link_to_system: 1,
    boiler_ch1_actual_agent_limit_min: 30,
    boiler_ch1_actual_agent_limit_max: 85,
  };
  for (const [name, value] of Object.entries(state)) home.set(id, `state.${name}`, value);
  const shownState = hasStopped
    ? stateOf(boilerError, 'Boiler error')
    : stateOf(oldStates.normal, isBurning ? 'Heating' : 'Ready');
  home.setAll(id, shownState);
}

const thermostatLimits = (min: number, max: number): JsonMap => ({
  'config.pm_min': min,
  'config.pm_max': max,
  'config.pm_delay_alarm': 60,
  'config.correction': 0,
  'config.flags': { enabled: 1, journal: 1, notif_norm_alarm: 0, notif_alarm_alarm: 1, battery_discharge_alarm: 1 },
});

/** Room thermostats, with their usual reading. The one in the bath has a second channel for the floor. */
const thermostats: readonly [id: number, mean: number, more: JsonMap][] = [
  [13_030, 21.8, { ...radio(93, 3), ...thermostatLimits(16, 27), 'config.prog_therm': linkTo(secondCircuit) }],
  [
    3104,
    23,
    {
      ...thermostatLimits(15, 30),
      'config.display': { auto: true, delay: 15, brightness: 60 },
      'config.sa_mode': {
        enabled: false,
        type: 2,
        timings: { period: 15, on: 5 },
        relay_inversion: false,
        floor_temp_limit: 28,
      },
      'config.prog_therm': linkTo(secondCircuit),
      'config.second_prog_therm': null,
    },
  ],
  [3105, 27, thermostatLimits(18, 25)],
];

const adapterSettings: JsonMap = {
  'config.min': 10,
  'config.max': 90,
  'config.value': 55,
  'config.emergency': 40,
  'config.enable': true,
  'config.product': 1,
  'config.vendor': 3,
  'config.flags': { enabled: 1, journal: 0 },
  allowed_products: products,
};

export function otto(home: OldHome) {
  home.put(oldBoiler, 4, 'Old boiler', cottage);
  for (const [id, more] of boilers) {
    for (const [name, value] of Object.entries(boilerSettings)) home.set(id, `config.${name}`, value);
    home.set(id, 'allowed_boiler_models', { 0: 'Not chosen', 1: 'Norte Comfort 24', 2: 'Aldo Turbo 32' });
    home.set(id, 'allowed_boiler_models_front', brandsOfAdapter);
    home.setAll(id, more);
    home.simulations.push(() => simulateBoiler(home, id));
  }

  home.put(pwmAdapter, 1480, 'Heat pump', cottage, {
    ...wired(94),
    ...adapterSettings,
    ...stateOf(3, 'Error'),
    ...versions('7'),
    'lk.control_locked': 1,
    'state.block_local_id': heatPumpCircuit,
    'state.error_code': -3112,
    'state.input_units': 'V',
    'state.output_units': '%',
  });
  home.put(13_004, 1481, 'Solar pump', cottage, {
    ...wired(95),
    ...adapterSettings,
    ...stateOf(oldStates.normal, 'Works'),
    ...versions('7'),
    'state.error_code': 0,
  });
  home.simulations.push(() => {
    for (const id of [pwmAdapter, 13_004]) {
      home.set(id, 'state.output', fluctuating(id, Number(valueIn(home.objects.get(id)?.json, 'config.value')), 2));
      home.set(id, 'state.input', fluctuating(id, id === pwmAdapter ? 4.6 : 38, 0.4));
    }
  });

  home.put(13_001, 8, 'Mixer in the annexe', cottage, {
    ...wired(96),
    ...stateOf(oldStates.normal),
    ...mixerSettings(45.6),
  });
  home.put(13_002, 160, 'Mixing unit', cottage, {
    ...radio(97, 3),
    ...stateOf(oldStates.normal),
    ...mixerSettings(42),
  });
  for (const id of [13_001, 13_002]) home.simulations.push(() => simulateMixer(home, id));

  home.put(13_030, 1890, 'Спальня', cottage);
  for (const [id, mean, more] of thermostats) {
    home.setAll(id, more);
    home.simulations.push(() => {
      const correction = Number(valueIn(home.objects.get(id)?.json, 'config.correction') ?? 0);
      const value = Number((fluctuating(id, mean, 0.4) + correction).toFixed(1));
      home.setAll(id, { ...stateOf(oldStates.normal, `${value} °C`), 'state.value.val': value });
    });
  }
  putBuderusDevices(home, cottage);
  putCascade(home);
  for (const simulate of home.simulations) simulate();
}

function putCascade(home: OldHome) {
  home.put(firstCircuit, oldTypes.boilerCircuit, 'First boiler', cottageHeating);
  home.put(secondCircuit, oldTypes.boilerCircuit, 'Second boiler', cottageHeating);
  home.put(heatPumpCircuit, oldTypes.boilerCircuit, 'Heat pump circuit', cottageHeating);
  home.set(cottageHeating, 'config.wrapper_global_control_state', {});
  home.set(cottageHeating, 'config.flags.accept_heat_requests', true);
  home.set(cottageHeating, 'config.boiler_cascade', {
    list: [firstCircuit, secondCircuit],
    rotation_period: 7,
    additions_delay: 15,
    deletion_delay: 10,
    boiler_on_off_delay: 5,
    hysteresis: 3,
    emergency_size: 0,
  });
  home.set(cottageHeating, 'config.hydraulic_separator_sensors_group', { sensor0: null, sensor1: null, calc: 1 });
  simulateHeating(home);
  for (const [id, source] of [
    [firstCircuit, boiler],
    [secondCircuit, oldBoiler],
    [heatPumpCircuit, pwmAdapter],
  ] as const) {
    home.set(id, 'config.boil_device', linkTo(source));
    home.set(id, 'config.in_rotation', id !== heatPumpCircuit);
  }
}

const thermometers = ['climateSensor', 'measuringBlock', 'thermostat', 'modbusThermostat'] as const;

const isCascadeEntry = (value: Json) =>
  isJsonMap(value) &&
  isInteger(value.object_id ?? null) &&
  typeof value.rotation === 'boolean' &&
  Object.keys(value).length === 2;

/** The boilers of the cascade in order, and whether each takes part in the rotation. */
const cascadeList = checked(
  (value) => Array.isArray(value) && value.every(isCascadeEntry),
  (value, { home }) => {
    const entries = value as JsonMap[];
    setTimeout(() => {
      for (const { object_id: id, rotation } of entries) home.set(Number(id), 'config.in_rotation', rotation!);
    }, 3000);
    return { 'config.boiler_cascade.list': entries.map(({ object_id: id }) => id!) };
  },
);

const roomSensor: OldEffect = (value, context): JsonMap | undefined => {
  if (value === -1 || value === -2)
    return { 'config.room_temperature': value === -2 ? 254 : null, 'config.room_temperature_device': null };
  const effect = linked('config.room_temperature_device', thermometers, {});
  return { 'config.room_temperature': null, ...(typeof effect === 'string' ? {} : effect(value, context)) };
};

const circuitLink = (path: string) => linked(path, ['circuit']);
/** A flag that can be a number or a boolean. */
const eitherFlag = (path: string) => oneOf(path, 0, 1, false, true);

const thermostatParams: Readonly<Record<string, OldEffect>> = {
  flags: groupAt('config.flags', {
    journal: flag,
    notif_norm_alarm: eitherFlag,
    notif_alarm_alarm: eitherFlag,
    battery_discharge_alarm: flag,
  }),
  correction: number('config.correction'),
  pm_min: number('config.pm_min'),
  pm_max: number('config.pm_max'),
  pm_delay_alarm: integer('config.pm_delay_alarm'),
  prog_therm_id: circuitLink('config.prog_therm'),
  device_master: deviceMaster,
};

export const oldCommands: Furniture['oldCommands'] = {
  set_thermostat: thermostatParams,
  set_thermostat_modbus: {
    ...thermostatParams,
    second_prog_therm_id: circuitLink('config.second_prog_therm'),
    display: groupAt('config.display', { auto: boolean, delay: integer, brightness: integer }),
    sa_mode: groupAt('config.sa_mode', {
      enabled: boolean,
      type: (path) => oneOf(path, 0, 1, 2),
      timings: (path) => groupAt(path, { period: integer, on: integer }),
      relay_inversion: boolean,
      floor_temp_limit: number,
    }),
  },
  set_mixer: {
    ...onlyFor(['mixer'], {
      config_value: number('config.value'),
      config_regulation: boolean('config.control.regulation'),
      flags: groupAt('config.flags', { journal: boolean, debug_journal: boolean }),
    }),
    ...onlyFor(['mixingUnit'], {
      value: number('config.value'),
      control: groupAt('config.control', { regulation: boolean }),
    }),
    min: number('config.min'),
    max: number('config.max'),
    full_open_seconds: integer('config.full_open_seconds'),
    pwm_period_seconds: integer('config.pwm_period_seconds'),
    emerg_open_percent: integer('config.emerg_open_percent'),
    pid: groupAt('config.pid', { xp: number, ti: number, td: number }),
    config_pid: checked(
      (value) => value === 'default',
      () => ({ 'config.pid': factoryPid() }),
    ),
  },
  set_pwm_adapter: {
    min: number('config.min'),
    max: number('config.max'),
    value: number('config.value'),
    emergency: number('config.emergency'),
    enable: boolean('config.enable'),
    product_id: integer('config.product'),
    vendor_id: integer('config.vendor'),
  },
  send_opentherm_program_3x_system: {
    log: flag('config.log'),
    reset_error: checked(
      (value) => value === 1,
      () => ({ error_description: { status: 0, code: '', details: '', common: [] } }),
    ),
    bypass_mode: flag('config.bypass_mode'),
    channel_1_status: flag('config.channel_1_status'),
    channel_2_status: flag('config.channel_2_status'),
    heat_water: flag('config.heat_water'),
    flame: integer('config.flame'),
    crash_temperature: number('config.crash_temperature'),
    set_heat_water_temperature: number('config.set_heat_water_temperature'),
    set_channel_1_temperature: number('config.set_channel_1_temperature'),
    room_setpoint: integer('config.room_setpoint'),
    room_temperature: roomSensor,
    channel_1_min_temperature: number('config.channel_1_min_temperature'),
    channel_1_max_temperature: number('config.channel_1_max_temperature'),
    heat_water_min_temperature: number('config.heat_water_min_temperature'),
    heat_water_max_temperature: number('config.heat_water_max_temperature'),
    press_min: number('config.press_min'),
    press_max: number('config.press_max'),
    pza_curve_number: integer('config.pza_curve_number'),
    boiler_mode: oneOf('config.boiler_mode', 0, 1, 2),
    boiler_brand: integer('config.boiler_brand'),
    boiler_model: integer('config.boiler_model'),
    boiler_model_front: integer('config.boiler_model_front'),
  },
  set_prog_therm: {
    cascade_params: group({
      list: cascadeList,
      rotation_period: integer('config.boiler_cascade.rotation_period'),
      additions_delay: integer('config.boiler_cascade.additions_delay'),
      deletion_delay: integer('config.boiler_cascade.deletion_delay'),
      boiler_on_off_delay: integer('config.boiler_cascade.boiler_on_off_delay'),
      hysteresis: integer('config.boiler_cascade.hysteresis'),
      emergency_size: integer('config.boiler_cascade.emergency_size'),
    }),
    hydraulic_separator_sensors_group: groupAt('config.hydraulic_separator_sensors_group', {
      sensor0: (path) => linked(path, thermometers),
      sensor1: (path) => linked(path, thermometers),
      calc: (path) => oneOf(path, 0, 1, 2, 3),
    }),
  },
};
