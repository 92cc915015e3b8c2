import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { readJsonPath, valueIn } from '../src/core/json/read';
import { classicProgramme, isKind, type KindName } from '../src/core/model/kinds';
import { oldTypes } from './oldCodes';
import { fluctuating } from './oldDevices';
import type { OldHome } from './oldHome';

const modes = { summer: 0, economy: 1, standard: 2, comfort: 3, temporary: 4, schedule: 5, disabled: 7 } as const;
/** The settings of each mode that has a temperature. */
const presetSections: Readonly<Record<number, string>> = {
  [modes.economy]: 'conf_econom',
  [modes.standard]: 'conf_standard',
  [modes.comfort]: 'conf_comfort',
  [modes.temporary]: 'conf_temporary',
};
/** The modes that the values of a week's cells stand for. */
const cellModes = [modes.economy, modes.standard, modes.comfort, modes.summer, modes.disabled];

/** The states of programmes: code and text. */
export const programmeStates = {
  manual: [3, 'Manual mode'],
  disinfecting: [18, 'Antilegionella'],
  summer: [19, 'Summer mode'],
  holdsTemperature: [20, 'Keeps the temperature'],
  heating: [21, 'Heating'],
  off: [23, 'Off'],
  inCascade: [26, 'In the cascade'],
  waitsForRequest: [30, 'Waits for a request'],
} as const;
type ProgrammeState = (typeof programmeStates)[keyof typeof programmeStates];

/** The members of a programme's record that hold its state, by dotted path. */
export const programmeStateOf = ([code, text]: ProgrammeState): JsonMap => ({
  'state.state': code,
  'lk.state': code,
  'lk.state_name': text,
});

const coolantMedium = 0;
const airMedium = 1;

/** A week from Monday on: `low` at night and in working hours, otherwise `high`. */
export function sampleWeek(low: number, high: number, slots: 24 | 48): number[] {
  return Array.from({ length: 7 * slots }, (_, cell) => {
    const hour = ((cell % slots) * 24) / slots;
    const isWorkday = cell < 5 * slots;
    return hour < 6 || hour >= 23 || (isWorkday && hour >= 9 && hour < 17) ? low : high;
  });
}

/** The value of a week's current cell. */
export function currentCell(week: Json | undefined): number {
  const cells = Array.isArray(week) ? week : [];
  const now = new Date();
  const hours = 24 * ((now.getDay() + 6) % 7) + now.getHours() + now.getMinutes() / 60;
  return Number(cells[Math.floor((hours * cells.length) / 168)] ?? 0);
}

/** The initial "config" of a circuit or of a newer programme. */
export function defaultCircuitSettings(type: number): JsonMap {
  const isWater = type === oldTypes.hotWaterCircuit;
  const heatsAir = !isWater && type !== oldTypes.boilerCircuit;
  const [economy, standard, comfort, temporary] = isWater
    ? [45, 50, 55, 60]
    : heatsAir
      ? [18, 21, 23, 20]
      : [45, 55, 65, 50];
  const preset = (value: number): JsonMap => ({
    value,
    aim_stuff: heatsAir ? airMedium : coolantMedium,
    setpoint_type: 0,
    tune: 0,
    pid_set: false,
    hyst: 0.5,
    otc_line: 5,
    shift: 0,
    thermostat_status: false,
  });
  return {
    mode: modes.comfort,
    set_relative: 0,
    conf_econom: preset(economy!),
    conf_standard: preset(standard!),
    conf_comfort: preset(comfort!),
    conf_temporary: preset(temporary!),
    conf_pid: { xp: 20, ti: 15, td: 0 },
    conf_schedule: sampleWeek(0, 2, 48),
    flags: {
      enable: true,
      active: true,
      auto_activate: true,
      hot_water_priority: false,
      accept_heat_requests: true,
      inverse: false,
      allow_disable_heat: true,
      pump_active_always: false,
      pump_antijam: true,
      use_otc_agent_limit: false,
      antifreeze: true,
      antilegionella: isWater,
    },
    flags_extend: { agent_sensor_is_floor: false },
    auto_activate_delay_minutes: 60,
    notify: { emergency: true, stable: false },
    control_devices_settings: { control_type: 0, valve_full_open_seconds: 120 },
    regulation_hysteresis: 1,
    pid_regulation: { mode: 0, pwm_period_minutes: 10, min_active_seconds: 30 },
    wait_heat_request_before_off_seconds: 300,
    error_inverse_mode: false,
    reserv_setpoint: 55,
    turn_on_if_error: true,
    turn_on_if_no_link: true,
    turn_on_if_other: false,
    pump_mode: 1,
    pump_runout_seconds: 150,
    pump_inverse_mode: false,
    pump_antijam: { period_hours: 168, active_seconds: 30 },
    warm_period: { status: false, raraz_month: 5, raraz_day: 15, end_month: 9, end_day: 15 },
    agent_limit: {
      min: 25,
      max: heatsAir ? 60 : 80,
      control_lower_coolant: false,
      delta_min: 2,
      control_lower_coolant_in_summer_mode: false,
      control_upper_coolant: true,
      delta_max: 2,
      otc_line: 5,
      otc_shift: 0,
    },
    otc_editable_points: [
      { aim_value: 75, out_value: -30 },
      { aim_value: 55, out_value: -5 },
      { aim_value: 30, out_value: 20 },
    ],
    auto_mode_conf: {
      allow_auto_mode: false,
      control_mode: 0,
      warm_weather_mode: { active: true, mode: modes.summer, temperature: 15 },
      cold_weather_mode: { active: false, mode: modes.comfort, temperature: -15 },
    },
    thermostat: { enabled: false, device: null, thermostat_mode: 1 },
    heat_request: {
      mode: isWater ? 3 : 2,
      temperature: 70,
      correction: 5,
      receiver: null,
      delay_raraz_heating_request: 3,
      hr_delay_down: 1,
      delay_stop_heating_request: 2,
    },
    antifreeze: { lo_value: 5, hi_value: 10 },
    delay_emergency_mode_minutes: 5,
    crash_inverse_mode: false,
    conf_crash: { active_minutes: 15, period_minutes: 30, mixer_open_percent: 30, value_bypass: 50 },
    antilegionella_hi_value: 65,
    antilegionella_period_hours: 168,
    antilegionella_next_launch: Math.floor(Date.now() / 1000) + 3 * 24 * 3600,
    ...Object.fromEntries(
      ['antilegionella_period', 'antilegionella_period_new'].map((name) => [
        name,
        { week_day: 7, raraz_hour: 3, raraz_minute: 0, delay_minutes: 30, max_worktime_minutes: 120 },
      ]),
    ),
    agent_sensors_group: { sensor0: null, sensor1: null, calc: 1 },
    air_sensors_group: { sensor0: null, sensor1: null, calc: 1 },
    out_sensors_group: { sensor0: null, sensor1: null, calc: 1 },
    boil_device: null,
    pump_device: null,
    error_device: null,
    crash_device: null,
  };
}

/** The next reading on the way to a target, and past it, so that readings never stand still. */
export function approach(current: number, target: number): number {
  const gap = target - current;
  const step = Math.sign(gap) * Math.max(0.1, Math.min(2, 0.15 * Math.abs(gap)));
  return Number((current + step).toFixed(1));
}

const simulatedKinds: readonly KindName[] = ['circuit', 'heating'];

const simulatedHomes = new WeakSet<OldHome>();

/** Simulates the home's newer programmes. New ones get initial settings. */
export function simulateHeating(home: OldHome) {
  if (!simulatedHomes.has(home)) home.simulations.push(() => runProgrammes(home));
  simulatedHomes.add(home);
  runProgrammes(home);
}

function runProgrammes(home: OldHome) {
  for (const [id, { json, parent }] of home.objects) {
    if (!simulatedKinds.some((kind) => isKind({ json }, kind)) || json.cloud_type === classicProgramme) continue;
    if (valueIn(json, 'config.conf_comfort') === undefined) addInitialSettings(home, id, json);
    const circuits = [...home.objects.values()].filter((other) => other.parent === id);
    const isReached = home.objects.get(Number(json.id_system))?.json.system_connection_status === 1;
    if (isJsonMap(valueIn(json, 'config.wrapper_global_control_state'))) updateProgramme(home, id, circuits);
    else if (isReached) regulate(home, id, json, parent);
  }
}

const heatsWater = ({ cloud_type: type }: JsonMap) =>
  type === oldTypes.hotWaterCircuit || type === oldTypes.boilerCircuit;

function addInitialSettings(home: OldHome, id: number, json: JsonMap) {
  const given = isJsonMap(json.config) ? json.config : {};
  const defaults = defaultCircuitSettings(Number(json.cloud_type));
  const flags = { ...(defaults.flags as JsonMap), ...(isJsonMap(given.flags) ? given.flags : {}) };
  json.config = { ...defaults, ...given, flags };
  home.set(id, 'state.aim_value', heatsWater(json) ? 48 : 20.5);
}

/** Until when a tank is heated against legionella. */
const disinfectedUntil = new WeakMap<JsonMap, number>();

export function heatAgainstLegionella(circuit: JsonMap) {
  disinfectedUntil.set(circuit, Date.now() + 5 * 60_000);
}

const outdoorTemperature = () => fluctuating(3, -4, 1);

const isDisinfecting = (circuit: JsonMap) => (disinfectedUntil.get(circuit) ?? 0) > Date.now();

/** The mode in force, and its setpoint. */
function setpointOf(circuit: JsonMap) {
  const read = (path: string) => valueIn(circuit, path);
  const mode = Number(read('config.mode') ?? modes.temporary);
  const scheduledMode = cellModes[currentCell(read('config.conf_schedule'))] ?? modes.economy;
  const effectiveMode = mode === modes.schedule ? scheduledMode : mode;
  const preset = read(`config.${presetSections[effectiveMode] ?? ''}`);
  const isForCoolant = valueIn(preset, 'aim_stuff') === coolantMedium;
  const followsCurve = isForCoolant && valueIn(preset, 'setpoint_type') === 1;
  const value = followsCurve ? 45 + Number(valueIn(preset, 'shift') ?? 0) : Number(valueIn(preset, 'value') ?? 0);
  return { effectiveMode, hasPreset: Boolean(preset), isForCoolant, followsCurve, value };
}

/** Simulates a circuit, which keeps the temperature of its mode. */
function regulate(home: OldHome, id: number, json: JsonMap, parent: number | undefined) {
  const read = (path: string) => valueIn(json, path);
  const { effectiveMode, hasPreset, isForCoolant, followsCurve, value } = setpointOf(json);
  const isEnabled = read('config.flags.enable') !== false;
  const isManual = read('config.flags.active') === false;
  const isOff = !isDisinfecting(json) && (!isEnabled || !hasPreset);
  const setpoint = isDisinfecting(json) ? Number(read('config.antilegionella_hi_value')) : value;
  const target = isOff ? 0 : setpoint + Number(read('config.set_relative') ?? 0);

  const current = Number(read('state.aim_value') ?? 20);
  const wasHeating = read('state.status.heating') === true;
  const isHeating = !isOff && current < target + (wasHeating ? 0.3 : -0.3);
  const unheated = isForCoolant ? 25 : 18;
  const next = approach(current, isOff ? unheated : target + (isHeating ? 0.6 : -0.6));
  const flow = isForCoolant ? next : approach(Number(read('state.agent_value') ?? 30), isHeating ? 48 : 32);

  home.setAll(id, {
    ...programmeStateOf(circuitState(json, effectiveMode, isHeating)),
    'state.value': Number(target.toFixed(1)),
    'state.aim_value': next,
    'state.aim_type': isForCoolant ? 1 : 2,
    'state.agent_value': flow,
    'state.air_value': isForCoolant ? fluctuating(id, 21, 0.3) : next,
    'state.out_value': outdoorTemperature(),
    'state.mode_effective': effectiveMode,
    'state.setpoint_description': isOff ? 0 : followsCurve ? 4 : 3,
    'state.status.heating': isHeating && !isManual,
    'state.status.enabled': isEnabled,
    'state.status.disabled': !isEnabled,
    'state.status.thermostat_heat_request': read('config.thermostat.device') ? 2 : 0,
    'state.in_heat_request_value': json.cloud_type === oldTypes.boilerCircuit ? 60 : 0,
    'state.out_heat_request_value': isHeating && parent ? Math.round(flow + 5) : 0,
  });
}

function circuitState(circuit: JsonMap, effectiveMode: number, isHeating: boolean): ProgrammeState {
  if (isDisinfecting(circuit)) return programmeStates.disinfecting;
  if (valueIn(circuit, 'config.flags.enable') === false) return programmeStates.off;
  if (valueIn(circuit, 'config.flags.active') === false) return programmeStates.manual;
  if (effectiveMode === modes.summer) return programmeStates.summer;
  if (effectiveMode === modes.disabled) return programmeStates.off;
  if (valueIn(circuit, 'config.auto_mode_conf.control_mode') === 1) return programmeStates.waitsForRequest;
  if (!isHeating) return programmeStates.holdsTemperature;
  return valueIn(circuit, 'config.in_cascade') === true ? programmeStates.inCascade : programmeStates.heating;
}

/** Updates the programme of all circuits: its counts and its state. */
function updateProgramme(home: OldHome, id: number, circuits: readonly { json: JsonMap }[]) {
  const countWith = (path: string, value: Json) => circuits.filter(({ json }) => valueIn(json, path) === value).length;
  const heatingCount = countWith('state.status.heating', true);
  const manualCount = countWith('config.flags.active', false);
  const enabledCount = circuits.length - countWith('config.flags.enable', false);
  const cascadeIds = readJsonPath(['config', 'boiler_cascade', 'list'], home.objects.get(id)?.json, 'list') ?? [];
  for (const { json } of circuits) home.set(Number(json.id), 'config.in_cascade', cascadeIds.includes(json.id!));
  const temperature = readJsonPath(['state', 'aim_value'], home.objects.get(id)?.json, 'number') ?? 50;
  const state = heatingCount ? programmeStates.heating : programmeStates.holdsTemperature;
  home.setAll(id, {
    'config.wrapper_global_control_state': {
      amount_circuits: circuits.length,
      amount_enabled_circuits: enabledCount,
      amount_hand_mode_circuits: manualCount,
      amount_circuits_in_cascade: countWith('config.in_cascade', true),
    },
    ...programmeStateOf(state),
    'lk.cascade_state': state[0],
    'lk.cascade_state_name': heatingCount ? 'Works' : 'Waits',
    'state.status.heating': heatingCount > 0,
    'state.value': 55,
    'state.aim_value': approach(temperature, temperature < 55 ? 56 : 54),
    'state.out_value': outdoorTemperature(),
  });
}

/** The initial settings of a mixer, or of the adapter of a mixing unit. */
export const mixerSettings = (setpoint: number): JsonMap => ({
  'config.value': setpoint,
  'config.min': 20,
  'config.max': 60,
  'config.control': { regulation: true },
  'config.full_open_seconds': 120,
  'config.pwm_period_seconds': 20,
  'config.emerg_open_percent': 30,
  'config.pid': factoryPid(),
  'info.hw_version': '2.0',
  'info.boot_fw_version': '1.1',
  'info.fw_version': '3.2',
  firmware_info: { need_upd: false, version: '3.2', version_date: '02.09.2026', description: 'Calmer regulation' },
});
/** Creates a copy for each mixer, since commands change it in place. */
export const factoryPid = (): JsonMap => ({ xp: 25, ti: 30, td: 5 });

/** Simulates a mixer, which keeps the coolant at its setpoint. */
export function simulateMixer(home: OldHome, id: number) {
  const json = home.objects.get(id)?.json;
  const isRegulating = valueIn(json, 'config.control.regulation') === true;
  const target = isRegulating ? Number(valueIn(json, 'config.value') ?? 40) : 22;
  const current = Number(valueIn(json, 'state.agent_value') ?? target);
  const next = approach(current, current < target ? target + 0.3 : target - 0.3);
  const output = isRegulating ? fluctuating(id, 50, 12, 0) : 0;
  home.setAll(id, {
    'state.agent_value': next,
    'state.output_percent': output,
    'state.feedback_percent': Math.max(0, output - 1),
    'state.error': 0,
    'state.uptime': Math.floor(Date.now() / 1000) % 1_000_000,
    'lk.state_name': `${next} °C`,
  });
}
