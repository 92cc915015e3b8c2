import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { isKind, type KindName } from '../../src/core/model/kinds';
import { refuseOld } from '../answers';
import type { Furniture, OldEffect } from '../furniture';
import { oldStates, oldTypes } from '../oldCodes';
import { radio, stateOf, fluctuating, terminal, wired } from '../oldDevices';
import {
  boolean,
  checked,
  flag,
  group,
  groupAt,
  integer,
  isInteger,
  isNumber,
  linked,
  number,
  oneOf,
  week,
} from '../oldEffects';
import {
  approach,
  currentCell,
  mixerSettings,
  programmeStateOf,
  programmeStates,
  simulateHeating,
  simulateMixer,
  defaultCircuitSettings,
  sampleWeek,
} from '../oldHeating';
import { linkTo, type OldHome } from '../oldHome';
import { cottage, cottageHeating, workshop } from '../sampleIds';

const classicHeating = 3201;
const boiler = 3103;

const heater = 12_030;
const roomSensor = 12_040;
const streetSensor = 12_041;
const tankSensor = 12_042;
const floorSensor = 12_043;
const floorMixer = 12_013;

const devices: readonly [id: number, type: number, name: string, more: JsonMap][] = [
  [heater, 7041, 'Hall heaters', { ...terminal(6, 3), 'lk.control_locked': 1, 'state.block_local_id': 201 }],
  [12_031, 7041, 'Floor pump', terminal(7, 3)],
  [12_032, 6947, 'Radiator pump', wired(81, 1)],
  [12_033, 6947, 'Hot water pump', wired(81, 2)],
  [12_034, 6753, 'Sprinklers', wired(82)],
  [12_035, 6946, 'Spare relay', wired(83)],
  [roomSensor, 1889, 'Hall air', radio(84)],
  [streetSensor, 1889, 'Street', wired(85)],
  [tankSensor, 1889, 'Hot water tank', wired(86)],
  [floorSensor, 1889, 'Warm floor flow', wired(87)],
];

const pumpsByCircuit: Readonly<Record<number, number>> = { 12_010: 12_031, 12_011: 12_032, 12_012: 12_033 };

export function otto(home: OldHome) {
  for (const [id, type, name, more] of devices) {
    const isSensor = type === oldTypes.temperatureSensor;
    home.put(id, type, name, cottage, {
      ...stateOf(isSensor ? oldStates.normal : oldStates.off),
      'config.flags': { enabled: 1, journal: 1 },
      ...more,
    });
  }
  home.set(roomSensor, 'state.value.val', 17.6);

  const classic: JsonMap = {
    flags: {
      active: true,
      enabled: 1,
      control_from_schedule: 0,
      control_opentherm: 0,
      inversion_of_control: 0,
      exist: 1,
    },
    boil_device: linkTo(heater),
    pump_device: linkTo(12_035),
    sensor_temperature: linkTo(roomSensor),
    sensor_environment: linkTo(streetSensor),
    pau_therm_pre_eco: 18,
    pau_therm_pre_std: 21,
    pau_therm_pre_comf: 23,
    pau_therm_pre_usr: 20,
    pau_therm_value: 18,
    pau_therm_hyst: 0.5,
    pau_therm_del_pump: 120,
    pau_therm_time: sampleWeek(0, 2, 24),
  };
  for (const [name, value] of Object.entries(classic)) home.set(classicHeating, `config.${name}`, value);

  home.put(12_002, oldTypes.roomProgramme, 'Hall', cottage, {
    config: { ...defaultCircuitSettings(oldTypes.roomProgramme), name: 'Hall', boil_device: linkTo(boiler) },
  });
  home.set(12_002, 'config.air_sensors_group.sensor0', linkTo(roomSensor));
  home.put(12_003, 32772, 'Watering', cottage, {
    'config.flags.active': true,
    'config.automatic_device': linkTo(12_034),
    'config.pau_shedl_time': Array.from({ length: 336 }, (_, cell) => Number([12, 13, 40].includes(cell % 48))),
  });

  home.set(cottageHeating, 'config.wrapper_global_control_state', {});
  home.set(cottageHeating, 'config.conf_schedule', sampleWeek(0, 2, 48));
  home.put(12_010, oldTypes.mixingCircuit, 'Warm floor', cottageHeating);
  home.put(12_011, oldTypes.directCircuit, 'Radiators', cottageHeating);
  home.put(12_012, oldTypes.hotWaterCircuit, 'Hot water', cottageHeating);
  home.put(12_020, oldTypes.boilerCircuit, 'Workshop boiler', workshop);

  simulateHeating(home);
  for (const [id, pump] of Object.entries(pumpsByCircuit)) home.set(Number(id), 'config.pump_device', linkTo(pump));
  for (const id of [12_010, 12_011]) {
    home.set(id, 'config.air_sensors_group.sensor0', linkTo(roomSensor));
    home.set(id, 'config.out_sensors_group.sensor0', linkTo(streetSensor));
  }
  home.set(12_010, 'config.boil_device', linkTo(floorMixer));
  home.put(floorMixer, 8, 'Floor mixer', cottage, {
    ...wired(88),
    ...stateOf(oldStates.normal),
    ...mixerSettings(38),
    'lk.control_locked': 1,
    'lk.under_control': { id: 12_010 },
  });
  home.set(12_010, 'config.agent_sensors_group.sensor0', linkTo(floorSensor));
  home.set(12_010, 'config.mode', 5);
  home.set(12_011, 'config.set_relative', 0.5);
  home.set(12_012, 'config.agent_sensors_group.sensor0', linkTo(tankSensor));
  home.set(12_020, 'state', { state: 20, value: 55, aim_value: 41.5, aim_type: 1, status: { heating: false } });
  home.set(12_020, 'lk.state_name', 'No connection');

  const simulate = () => {
    simulateClassicProgramme(home);
    simulateMixer(home, floorMixer);
    home.set(streetSensor, 'state.value.val', fluctuating(3, -4, 1));
    home.set(tankSensor, 'state.value.val', valueIn(home.objects.get(12_012)?.json, 'state.aim_value') ?? null);
    home.set(floorSensor, 'state.value.val', valueIn(home.objects.get(12_010)?.json, 'state.agent_value') ?? null);
    for (const id of [roomSensor, streetSensor, tankSensor, floorSensor])
      home.set(id, 'lk.state_name', `${String(valueIn(home.objects.get(id)?.json, 'state.value.val'))} °C`);
  };
  home.simulations.push(simulate);
  simulate();
}

const presetsByCell = ['pau_therm_pre_eco', 'pau_therm_pre_std', 'pau_therm_pre_comf', 'pau_therm_pre_usr'];

/** Simulates the older heating programme, which keeps one temperature by switching a relay. */
function simulateClassicProgramme(home: OldHome) {
  const json = home.objects.get(classicHeating)?.json;
  const config = json?.config;
  if (!isJsonMap(config)) return;
  if (valueIn(config, 'flags.control_from_schedule') === 1)
    config.pau_therm_value = config[presetsByCell[currentCell(config.pau_therm_time)] ?? ''] ?? 18;
  const target = Number(config.pau_therm_value);
  const current = Number(valueIn(home.objects.get(roomSensor)?.json, 'state.value.val'));
  const isManual = valueIn(config, 'flags.active') === false;
  const isHeating = !isManual && current < target + (valueIn(json, 'state.status.heating') === true ? 0.3 : -0.3);
  home.set(
    roomSensor,
    'state.value.val',
    approach(current, isHeating ? target + 0.6 : Math.min(current, target) - 0.6),
  );
  if (!isManual) home.setAll(heater, stateOf(isHeating ? oldStates.on : oldStates.off));
  const automaticState = isHeating ? programmeStates.heating : programmeStates.holdsTemperature;
  home.setAll(classicHeating, programmeStateOf(isManual ? programmeStates.manual : automaticState));
  home.set(classicHeating, 'state.status.heating', isHeating);
}

/** A device, given by its id as a string, as in older commands. */
const deviceByText = (path: string, ...kinds: KindName[]) =>
  checked(
    (value) => value === 'delete' || (typeof value === 'string' && /^\d+$/.test(value)),
    (value, { home }) => {
      const json = home.objects.get(Number(value))?.json;
      if (value !== 'delete' && !(json && kinds.some((kind) => isKind({ json }, kind))))
        throw refuseOld('malformed', { value });
      return { [path]: json ? linkTo(Number(value)) : null };
    },
  );

const switched: KindName[] = ['actuator', 'voltageAdapter'];
const heaters: KindName[] = ['actuator', 'boilerAdapter', 'mixerDrive', 'pwmAdapter', 'voltageAdapter'];
const thermometers: KindName[] = ['climateSensor', 'measuringBlock', 'thermostat', 'modbusThermostat'];
const noControlIds = { [-1]: null, [-2]: 254 };

const versionOf = (text: Json | undefined) =>
  String(text ?? '')
    .split('.')
    .map(Number);

/** Accepts a parameter only since a firmware version or, if `isNew` is false, only before it. */
function since(version: string, isSince: boolean, effect: OldEffect): OldEffect {
  return (value, context) => {
    const system = context.home.objects.get(Number(context.object.id_system))?.json;
    const [systemVersion, requiredVersion] = [versionOf(system?.system_vermain), versionOf(version)];
    const differingPart = requiredVersion.findIndex((part, index) => part !== (systemVersion[index] ?? 0));
    const isRecent =
      [0x50, 0x70].includes(Number(system?.system_info_dev)) ||
      differingPart < 0 ||
      (systemVersion[differingPart] ?? 0) > requiredVersion[differingPart]!;
    if (isRecent !== isSince) throw refuseOld('malformed', { version });
    return typeof effect === 'string' ? { [effect]: value } : effect(value, context);
  };
}

/** Applies a setting of the programme of all circuits to each circuit, too. */
const toCircuits =
  (effect: OldEffect, path: string): OldEffect =>
  (value, context) => {
    const changes = typeof effect === 'string' ? { [effect]: value } : effect(value, context);
    for (const { json, parent } of context.home.objects.values())
      if (parent === context.object.id) setTimeout(() => context.home.set(Number(json.id), path, value), 3000);
    return changes;
  };

const preset = (name: string) =>
  groupAt(`config.${name}`, {
    value: number,
    aim_stuff: flag,
    setpoint_type: flag,
    tune: (path) => oneOf(path, 0, 1, 2, 3, 4, 5, 6, 7, 8),
    pid_set: boolean,
    hyst: number,
    otc_line: integer,
    shift: number,
    thermostat_status: boolean,
  });
const sensors = (name: string) =>
  groupAt(`config.${name}`, {
    sensor0: (path) => linked(path, thermometers),
    sensor1: (path) => linked(path, thermometers),
    calc: (path) => oneOf(path, 0, 1, 2, 3),
  });
const heatRequest = groupAt('config.heat_request', {
  mode: (path) => oneOf(path, 0, 1, 2, 3),
  temperature: number,
  correction: number,
  receiver: (path) => linked(path, ['circuit', 'heating', ...heaters]),
  delay_raraz_heating_request: integer,
  hr_delay_down: integer,
  delay_stop_heating_request: integer,
});
const legionellaPeriod = (name: string) =>
  groupAt(`config.${name}`, {
    week_day: (path) => oneOf(path, 1, 2, 3, 4, 5, 6, 7),
    raraz_hour: integer,
    raraz_minute: integer,
    delay_minutes: integer,
    max_worktime_minutes: integer,
  });
const nullable = (isValid: (value: Json) => boolean) => (path: string) =>
  checked(
    (value) => value === null || isValid(value),
    (value) => ({ [path]: value }),
  );
const weatherRule = (path: string) =>
  groupAt(path, {
    active: nullable((value) => typeof value === 'boolean'),
    mode: nullable(isInteger),
    temperature: nullable(isNumber),
  });
const curvePoints = checked(
  (value) =>
    Array.isArray(value) &&
    value.every((point) => isJsonMap(point) && isNumber(point.aim_value ?? null) && isNumber(point.out_value ?? null)),
  (value) => ({ 'config.otc_editable_points': value }),
);
const weekOfModes: OldEffect = (value, context) => {
  const slots = Array.isArray(value) && value.length === 168 ? 168 : 336;
  const effect = week('config.conf_schedule', slots, 5);
  return typeof effect === 'string' ? undefined : effect(value, context);
};
const enabledFlag = checked(
  (value) => typeof value === 'boolean',
  (value) => ({ 'state.status.enabled': value, 'state.status.disabled': !value, 'config.flags.enable': value }),
);
const automaticFlag = checked(
  (value) => typeof value === 'boolean',
  (value) => ({ 'state.status.automatic_mode': value, 'state.status.manual_mode': !value }),
);

export const oldCommands: Furniture['oldCommands'] = {
  set_prog_therm: {
    mode: toCircuits(oneOf('config.mode', 0, 1, 2, 3, 4, 5, 6, 7, 8), 'config.mode'),
    set_relative: number('config.set_relative'),
    set_enable: toCircuits(enabledFlag, 'config.flags.enable'),
    set_active: toCircuits(automaticFlag, 'config.flags.active'),
    schedule: weekOfModes,
    flags: groupAt('config.flags', {
      enable: boolean,
      active: boolean,
      auto_activate: boolean,
      hot_water_priority: boolean,
      accept_heat_requests: boolean,
      inverse: boolean,
      allow_disable_heat: boolean,
      pump_active_always: boolean,
      pump_antijam: boolean,
      use_otc_agent_limit: boolean,
      antifreeze: boolean,
      antilegionella: boolean,
    }),
    flags_extend: groupAt('config.flags_extend', { agent_sensor_is_floor: boolean }),
    notify: groupAt('config.notify', { emergency: boolean, stable: boolean }),
    auto_act_delay_min: integer('config.auto_activate_delay_minutes'),
    conf_econom: preset('conf_econom'),
    conf_standard: preset('conf_standard'),
    conf_comfort: preset('conf_comfort'),
    conf_temporary: preset('conf_temporary'),
    conf_pid: groupAt('config.conf_pid', { xp: number, ti: number, td: number }),
    boil_device_id: linked('config.boil_device', heaters, noControlIds),
    pump_device_id: linked('config.pump_device', switched, noControlIds),
    error_device_id: linked('config.error_device', heaters),
    crash_device_id: linked('config.crash_device', switched),
    error_inverse_mode: boolean('config.error_inverse_mode'),
    reserv_setpoint: number('config.reserv_setpoint'),
    turn_on_if_error: boolean('config.turn_on_if_error'),
    turn_on_if_no_link: boolean('config.turn_on_if_no_link'),
    turn_on_if_other: boolean('config.turn_on_if_other'),
    wait_heat_request_before_off_seconds: integer('config.wait_heat_request_before_off_seconds'),
    control_devices_settings: groupAt('config.control_devices_settings', {
      control_type: (path) => oneOf(path, 0, 1, 2),
      valve_full_open_seconds: integer,
    }),
    regulation_hysteresis: number('config.regulation_hysteresis'),
    pid_regulation: groupAt('config.pid_regulation', {
      mode: flag,
      pwm_period_minutes: integer,
      min_active_seconds: integer,
    }),
    pump_mode: oneOf('config.pump_mode', 0, 1, 2),
    pump_runout_sec: integer('config.pump_runout_seconds'),
    pump_inverse_mode: boolean('config.pump_inverse_mode'),
    pump_antijam: groupAt('config.pump_antijam', { period_hours: integer, active_seconds: integer }),
    warm_period: groupAt('config.warm_period', {
      status: boolean,
      raraz_month: integer,
      raraz_day: integer,
      end_month: integer,
      end_day: integer,
    }),
    agent_sensors_group: sensors('agent_sensors_group'),
    air_sensors_group: sensors('air_sensors_group'),
    out_sensors_group: sensors('out_sensors_group'),
    agent_limit: groupAt('config.agent_limit', {
      min: integer,
      max: integer,
      control_lower_coolant: boolean,
      delta_min: number,
      control_lower_coolant_in_summer_mode: boolean,
      control_upper_coolant: boolean,
      delta_max: number,
      otc_line: integer,
      otc_shift: number,
    }),
    otc_editable: curvePoints,
    auto_mode_conf: group({
      allow_auto_mode: nullable((value) => typeof value === 'boolean')('config.auto_mode_conf.allow_auto_mode'),
      control_mode: oneOf('config.auto_mode_conf.control_mode', 0, 1),
      warm_weather_mode: weatherRule('config.auto_mode_conf.warm_weather_mode'),
      cold_weather_mode: weatherRule('config.auto_mode_conf.cold_weather_mode'),
    }),
    thermostat: groupAt('config.thermostat', {
      enabled: boolean,
      device: (path) => linked(path, ['device']),
      thermostat_mode: (path) => oneOf(path, 1, 2),
    }),
    heat_request: since('2.6.12', false, heatRequest),
    heat_request_v1: since('2.6.12', true, heatRequest),
    antifreeze: groupAt('config.antifreeze', { lo_value: integer, hi_value: integer }),
    delay_emergency_mode_minutes: integer('config.delay_emergency_mode_minutes'),
    crash_inverse_mode: boolean('config.crash_inverse_mode'),
    conf_crash: groupAt('config.conf_crash', {
      active_minutes: integer,
      period_minutes: integer,
      mixer_open_percent: integer,
      value_bypass: integer,
    }),
    antilegionella_hi_value: integer('config.antilegionella_hi_value'),
    antilegionella_period_hours: integer('config.antilegionella_period_hours'),
    antilegionella_period: since('2.5.0', false, legionellaPeriod('antilegionella_period')),
    antilegionella_period_new: since('2.5.0', true, legionellaPeriod('antilegionella_period_new')),
  },
  send_heating_program_3x_system: {
    active: boolean('config.flags.active'),
    control_from_schedule: flag('config.flags.control_from_schedule'),
    control_opentherm: flag('config.flags.control_opentherm'),
    inversion_of_control: flag('config.flags.inversion_of_control'),
    pau_therm_value: number('config.pau_therm_value'),
    pau_therm_pre_eco: number('config.pau_therm_pre_eco'),
    pau_therm_pre_std: number('config.pau_therm_pre_std'),
    pau_therm_pre_comf: number('config.pau_therm_pre_comf'),
    pau_therm_pre_usr: number('config.pau_therm_pre_usr'),
    pau_therm_hyst: number('config.pau_therm_hyst'),
    pau_therm_del_pump: integer('config.pau_therm_del_pump'),
    pau_therm_time: week('config.pau_therm_time', 168, 5),
    id_boil_device: deviceByText('config.boil_device', 'actuator', 'boilerAdapter'),
    id_pump_device: deviceByText('config.pump_device', ...switched),
    id_sensor_temperature: deviceByText('config.sensor_temperature', ...thermometers),
  },
  send_shcedule_program_3x_system: {
    active: boolean('config.flags.active'),
    pau_shedl_time: week('config.pau_shedl_time', 336, 1),
    id_automatic_device: deviceByText('config.automatic_device', 'actuator'),
  },
  send_opentherm_program_3x_system: {
    log: flag('config.log'),
    reset_error: checked(
      (value) => value === 1,
      () => ({ error_description: { status: 0, code: '', details: '', common: [] } }),
    ),
    relay_mode: flag('config.relay_mode'),
    aux_sensor: flag('config.aux_sensor'),
    pza: flag('config.pza'),
    pza_curve_number: integer('config.pza_curve_number'),
    id_sensor_environment: deviceByText('config.sensor_environment', ...thermometers),
  },
  set_mixer: { full_open_seconds: integer('config.full_open_seconds') },
};
