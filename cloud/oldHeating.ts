import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { readJsonPath, valueIn } from '../src/core/json/read';
import { isKind, type KindName } from '../src/core/model/kinds';
import { swinging } from './oldDevices';
import type { OldHome } from './oldHome';

const summer = 0;
const bySchedule = 5;
const disabled = 7;
const presets: Readonly<Record<number, string>> = {
  1: 'conf_econom',
  2: 'conf_standard',
  3: 'conf_comfort',
  4: 'conf_temporary',
};
/** The modes that the values of a week's cells stand for. */
const cellModes = [1, 2, 3, summer, disabled];

const coolant = 0;
const air = 1;
const hotWater = 32781;
const boilerCircuit = 32777;

/** A week from Monday on: `low` at night and in working hours, otherwise `high`. */
export function usualWeek(low: number, high: number, slots: 24 | 48): number[] {
  return Array.from({ length: 7 * slots }, (_, cell) => {
    const hour = ((cell % slots) * 24) / slots;
    const isWorkday = cell < 5 * slots;
    return hour < 6 || hour >= 23 || (isWorkday && hour >= 9 && hour < 17) ? low : high;
  });
}

/** The value of a week's current cell. */
export function cellOf(week: Json | undefined): number {
  const cells = Array.isArray(week) ? week : [];
  const now = new Date();
  const hours = 24 * ((now.getDay() + 6) % 7) + now.getHours() + now.getMinutes() / 60;
  return Number(cells[Math.floor((hours * cells.length) / 168)] ?? 0);
}

/** The initial "config" of a circuit or of a newer programme. */
export function usualSettings(type: number): JsonMap {
  const isWater = type === hotWater;
  const ofAir = !isWater && type !== boilerCircuit;
  const [economy, standard, comfort, own] = isWater ? [45, 50, 55, 60] : ofAir ? [18, 21, 23, 20] : [45, 55, 65, 50];
  const preset = (value: number): JsonMap => ({
    value,
    aim_stuff: ofAir ? air : coolant,
    setpoint_type: 0,
    tune: 0,
    pid_set: false,
    hyst: 0.5,
    otc_line: 5,
    shift: 0,
    thermostat_status: false,
  });
  return {
    mode: 3,
    set_relative: 0,
    conf_econom: preset(economy!),
    conf_standard: preset(standard!),
    conf_comfort: preset(comfort!),
    conf_temporary: preset(own!),
    conf_pid: { xp: 20, ti: 15, td: 0 },
    conf_schedule: usualWeek(0, 2, 48),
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
      max: ofAir ? 60 : 80,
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
      warm_weather_mode: { active: true, mode: summer, temperature: 15 },
      cold_weather_mode: { active: false, mode: 3, temperature: -15 },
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
export function approach(now: number, target: number): number {
  const gap = target - now;
  const step = Math.sign(gap) * Math.max(0.1, Math.min(2, 0.15 * Math.abs(gap)));
  return Number((now + step).toFixed(1));
}

const newer: readonly KindName[] = ['circuit', 'heating'];
const classic = 32770;

const simulated = new WeakSet<OldHome>();

/** Simulates the home's newer programmes. New ones get initial settings. */
export function simulateHeating(home: OldHome) {
  if (!simulated.has(home)) home.moves.push(() => runProgrammes(home));
  simulated.add(home);
  runProgrammes(home);
}

function runProgrammes(home: OldHome) {
  for (const [id, { json, parent }] of home.objects) {
    if (!newer.some((kind) => isKind({ json }, kind)) || json.cloud_type === classic) continue;
    if (valueIn(json, 'config.conf_comfort') === undefined) addInitialSettings(home, id, json);
    const circuits = [...home.objects.values()].filter((other) => other.parent === id);
    const isReached = home.objects.get(Number(json.id_system))?.json.system_connection_status === 1;
    if (isJsonMap(valueIn(json, 'config.wrapper_global_control_state'))) sumUp(home, id, circuits);
    else if (isReached) regulate(home, id, json, parent);
  }
}

function addInitialSettings(home: OldHome, id: number, json: JsonMap) {
  const before = isJsonMap(json.config) ? json.config : {};
  const usual = usualSettings(Number(json.cloud_type));
  const flags = { ...(usual.flags as JsonMap), ...(isJsonMap(before.flags) ? before.flags : {}) };
  json.config = { ...usual, ...before, flags };
  home.set(id, 'state.aim_value', [hotWater, boilerCircuit].includes(Number(json.cloud_type)) ? 48 : 20.5);
}

/** Until when a tank is heated against legionella. */
const hotUntil = new WeakMap<JsonMap, number>();

export function heatAgainstLegionella(circuit: JsonMap) {
  hotUntil.set(circuit, Date.now() + 5 * 60_000);
}

const outdoors = () => swinging(3, -4, 1);

function regulate(home: OldHome, id: number, json: JsonMap, parent: number | undefined) {
  const read = (path: string) => valueIn(json, path);
  const mode = Number(read('config.mode') ?? 4);
  const isOnRequest = read('config.auto_mode_conf.control_mode') === 1;
  const effective = mode === bySchedule ? (cellModes[cellOf(read('config.conf_schedule'))] ?? 1) : mode;
  const preset = valueIn(json, `config.${presets[effective] ?? ''}`);
  const isEnabled = read('config.flags.enable') !== false;
  const isDisinfecting = (hotUntil.get(json) ?? 0) > Date.now();
  const isOff = !isDisinfecting && (!isEnabled || !preset);
  const ofCoolant = valueIn(preset, 'aim_stuff') === coolant;
  const followsCurve = ofCoolant && valueIn(preset, 'setpoint_type') === 1;
  const set = followsCurve ? 45 + Number(valueIn(preset, 'shift') ?? 0) : Number(valueIn(preset, 'value') ?? 0);
  const wanted = isDisinfecting ? Number(read('config.antilegionella_hi_value')) : set;
  const target = isOff ? 0 : wanted + Number(read('config.set_relative') ?? 0);

  const current = Number(read('state.aim_value') ?? 20);
  const wasHeating = read('state.status.heating') === true;
  const heats = !isOff && current < target + (wasHeating ? 0.3 : -0.3);
  const next = approach(current, isOff ? (ofCoolant ? 25 : 18) : target + (heats ? 0.6 : -0.6));
  const flow = ofCoolant ? next : approach(Number(read('state.agent_value') ?? 30), heats ? 48 : 32);
  const request = heats && parent ? Math.round(flow + 5) : 0;

  const isManual = read('config.flags.active') === false;
  const inCascade = read('config.in_cascade') === true;
  const [code, name] = isDisinfecting
    ? [18, 'Antilegionella']
    : !isEnabled
      ? [23, 'Off']
      : isManual
        ? [3, 'Manual mode']
        : effective === summer
          ? [19, 'Summer mode']
          : effective === disabled
            ? [23, 'Off']
            : isOnRequest
              ? [30, 'Waits for a request']
              : inCascade && heats
                ? [26, 'In the cascade']
                : heats
                  ? [21, 'Heating']
                  : [20, 'Keeps the temperature'];
  home.setAll(id, {
    'state.state': code,
    'lk.state': code,
    'lk.state_name': name,
    'state.value': Number(target.toFixed(1)),
    'state.aim_value': next,
    'state.aim_type': ofCoolant ? 1 : 2,
    'state.agent_value': flow,
    'state.air_value': ofCoolant ? swinging(id, 21, 0.3) : next,
    'state.out_value': outdoors(),
    'state.mode_effective': effective,
    'state.setpoint_description': isOff ? 0 : followsCurve ? 4 : 3,
    'state.status.heating': heats && !isManual,
    'state.status.enabled': isEnabled,
    'state.status.disabled': !isEnabled,
    'state.status.thermostat_heat_request': read('config.thermostat.device') ? 2 : 0,
    'state.in_heat_request_value': json.cloud_type === boilerCircuit ? 60 : 0,
    'state.out_heat_request_value': request,
  });
}

/** Updates the programme of all circuits: its counts and its state. */
function sumUp(home: OldHome, id: number, circuits: readonly { json: JsonMap }[]) {
  const count = (path: string, value: Json) => circuits.filter(({ json }) => valueIn(json, path) === value).length;
  const heating = count('state.status.heating', true);
  const manual = count('config.flags.active', false);
  const enabled = circuits.length - count('config.flags.enable', false);
  const cascade = readJsonPath(['config', 'boiler_cascade', 'list'], home.objects.get(id)?.json, 'list') ?? [];
  for (const { json } of circuits) home.set(Number(json.id), 'config.in_cascade', cascade.includes(json.id!));
  const aim = readJsonPath(['state', 'aim_value'], home.objects.get(id)?.json, 'number') ?? 50;
  home.setAll(id, {
    'config.wrapper_global_control_state': {
      amount_circuits: circuits.length,
      amount_enabled_circuits: enabled,
      amount_hand_mode_circuits: manual,
      amount_circuits_in_cascade: count('config.in_cascade', true),
    },
    'state.state': heating ? 21 : 20,
    'lk.state': heating ? 21 : 20,
    'lk.state_name': heating ? 'Heating' : 'Keeps the temperature',
    'lk.cascade_state': heating ? 21 : 20,
    'lk.cascade_state_name': heating ? 'Works' : 'Waits',
    'state.status.heating': heating > 0,
    'state.value': 55,
    'state.aim_value': approach(aim, aim < 55 ? 56 : 54),
    'state.out_value': outdoors(),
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
  const regulates = valueIn(json, 'config.control.regulation') === true;
  const target = regulates ? Number(valueIn(json, 'config.value') ?? 40) : 22;
  const now = Number(valueIn(json, 'state.agent_value') ?? target);
  const next = approach(now, now < target ? target + 0.3 : target - 0.3);
  const output = regulates ? swinging(id, 50, 12, 0) : 0;
  home.setAll(id, {
    'state.agent_value': next,
    'state.output_percent': output,
    'state.feedback_percent': Math.max(0, output - 1),
    'state.error': 0,
    'state.uptime': Math.floor(Date.now() / 1000) % 1_000_000,
    'lk.state_name': `${next} °C`,
  });
}
