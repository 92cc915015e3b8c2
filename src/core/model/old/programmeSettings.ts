import type { Json, JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { setJsonAtPath } from '../../json/write';
import { isFirmwareAtLeast } from './controller';
import { kindCodeOf, noDeviceType } from './kinds';
import type { ObjectRecord } from './records/objectRecord';
import { controlDeviceOf, linkedRecord, pumpDeviceOf } from './records/parse';

type Row = readonly [type: keyof Types, missing?: number | boolean];

/** The settings of each mode that has a temperature of its own. */
const presetSettings = {
  value: ['number'],
  /** The medium that has this temperature; see `setpointMedium`. */
  aim_stuff: ['integer'],
  /** The source of the setpoint; see `setpointSource`. */
  setpoint_type: ['integer'],
  /** How the heat is regulated; see `heatingTypes`. */
  tune: ['integer', 0],
  pid_set: ['boolean', false],
  hyst: ['number'],
  thermostat_status: ['boolean'],
  otc_line: ['integer'],
  shift: ['number'],
} as const satisfies Record<string, Row>;

/** A mode that applies above, or below, an outdoor temperature. */
const weatherRule = {
  active: ['boolean'],
  mode: ['integer'],
  temperature: ['number'],
} as const satisfies Record<string, Row>;

type Within<Section extends string, Rows> = { readonly [K in keyof Rows & string as `${Section}.${K}`]: Rows[K] };

function within<S extends string, Rows extends object>(section: S, rows: Rows): Within<S, Rows> {
  return Object.fromEntries(Object.entries(rows).map(([key, row]) => [`${section}.${key}`, row])) as Within<S, Rows>;
}

/** The settings of heating programmes and circuits below "config": type, and default if missing. */
const settings = {
  mode: ['integer'],
  /** The shift from the temperature of the active mode. */
  set_relative: ['number', 0],
  conf_schedule: ['list'],
  ...within('conf_econom', presetSettings),
  ...within('conf_standard', presetSettings),
  ...within('conf_comfort', presetSettings),
  ...within('conf_temporary', presetSettings),
  'conf_pid.xp': ['number'],
  'conf_pid.ti': ['number'],
  'conf_pid.td': ['number'],
  auto_activate_delay_minutes: ['integer'],
  regulation_hysteresis: ['number', 0],
  wait_heat_request_before_off_seconds: ['integer'],
  error_inverse_mode: ['boolean', false],
  reserv_setpoint: ['number', 0],
  turn_on_if_error: ['boolean', false],
  turn_on_if_no_link: ['boolean', false],
  turn_on_if_other: ['boolean', false],
  pump_mode: ['integer', 0],
  pump_runout_seconds: ['integer', 0],
  pump_inverse_mode: ['boolean', false],
  otc_editable_points: ['list'],
  delay_emergency_mode_minutes: ['integer'],
  crash_inverse_mode: ['boolean', false],
  antilegionella_hi_value: ['integer'],
  antilegionella_period_hours: ['integer'],
  antilegionella_next_launch: ['integer', -1],
  'flags.enable': ['boolean'],
  'flags.active': ['boolean'],
  'flags.auto_activate': ['boolean'],
  'flags.hot_water_priority': ['boolean', false],
  'flags.accept_heat_requests': ['boolean', false],
  'flags.inverse': ['boolean', false],
  'flags.allow_disable_heat': ['boolean', false],
  'flags.pump_active_always': ['boolean'],
  'flags.pump_antijam': ['boolean'],
  'flags.use_otc_agent_limit': ['boolean'],
  'flags.antifreeze': ['boolean'],
  'flags.antilegionella': ['boolean', false],
  'flags_extend.agent_sensor_is_floor': ['boolean', false],
  'notify.emergency': ['boolean', false],
  'notify.stable': ['boolean', false],
  'control_devices_settings.control_type': ['integer'],
  'control_devices_settings.valve_full_open_seconds': ['integer', 0],
  'pid_regulation.mode': ['integer', 0],
  'pid_regulation.pwm_period_minutes': ['integer', 0],
  'pid_regulation.min_active_seconds': ['integer', 0],
  'pump_antijam.period_hours': ['integer'],
  'pump_antijam.active_seconds': ['integer'],
  'warm_period.status': ['boolean'],
  'warm_period.raraz_month': ['integer'],
  'warm_period.raraz_day': ['integer'],
  'warm_period.end_month': ['integer'],
  'warm_period.end_day': ['integer'],
  'agent_sensors_group.calc': ['integer'],
  'air_sensors_group.calc': ['integer'],
  'out_sensors_group.calc': ['integer'],
  'hydraulic_separator_sensors_group.calc': ['integer'],
  'agent_limit.min': ['integer'],
  'agent_limit.max': ['integer'],
  'agent_limit.control_lower_coolant': ['boolean', false],
  'agent_limit.delta_min': ['number', 0],
  'agent_limit.control_lower_coolant_in_summer_mode': ['boolean', false],
  'agent_limit.control_upper_coolant': ['boolean', false],
  'agent_limit.delta_max': ['number', 0],
  'agent_limit.otc_line': ['integer'],
  'agent_limit.otc_shift': ['number', 0],
  'auto_mode_conf.allow_auto_mode': ['boolean', false],
  'auto_mode_conf.control_mode': ['integer'],
  ...within('auto_mode_conf.warm_weather_mode', weatherRule),
  ...within('auto_mode_conf.cold_weather_mode', weatherRule),
  'thermostat.enabled': ['boolean', false],
  'thermostat.thermostat_mode': ['integer'],
  'heat_request.mode': ['integer'],
  'heat_request.temperature': ['number'],
  'heat_request.correction': ['number', 0],
  'heat_request.delay_raraz_heating_request': ['integer', 0],
  'heat_request.hr_delay_down': ['integer'],
  'heat_request.delay_stop_heating_request': ['integer'],
  'antifreeze.lo_value': ['integer'],
  'antifreeze.hi_value': ['integer'],
  'conf_crash.active_minutes': ['integer'],
  'conf_crash.period_minutes': ['integer'],
  'conf_crash.mixer_open_percent': ['integer'],
  'conf_crash.value_bypass': ['integer'],
  'antilegionella_period.week_day': ['integer', 1],
  'antilegionella_period.raraz_hour': ['integer', 0],
  'antilegionella_period.raraz_minute': ['integer', 0],
  'antilegionella_period.delay_minutes': ['integer', 0],
  'antilegionella_period.max_worktime_minutes': ['integer', 1],
} as const satisfies Record<string, Row>;

/** The codes of "control_devices_settings.control_type": the device that regulates a direct circuit or hot water. */
export const controlTypes = { pump: 0, valve: 1, pumpAndValve: 2 } as const;

interface Types {
  integer: number;
  number: number;
  boolean: boolean;
  list: Json[];
}
type Settings = typeof settings;
export type ProgrammeSetting = keyof Settings;
export type SettingValue<K extends ProgrammeSetting> =
  | Types[Settings[K][0]]
  | (Settings[K] extends readonly [unknown, unknown] ? never : undefined);

/** The settings of a heating programme that hold other devices, each with its full JSON. */
export type ProgrammeDevice =
  | 'boil_device'
  | 'pump_device'
  | 'error_device'
  | 'crash_device'
  | 'thermostat.device'
  | 'heat_request.receiver'
  | `${SensorGroup}.sensor${0 | 1}`;

export type SensorGroup =
  | 'agent_sensors_group'
  | 'air_sensors_group'
  | 'out_sensors_group'
  | 'hydraulic_separator_sensors_group';

function antilegionellaPeriodKey(programme: ObjectRecord): string {
  return isFirmwareAtLeast(programme, '2.5.0') ? 'antilegionella_period_new' : 'antilegionella_period';
}

/** The path of a setting below "config". Newer controllers have another name for one section. */
function keysOf(programme: ObjectRecord, setting: string): string[] {
  const [section = '', ...rest] = setting.split('.');
  return [section === 'antilegionella_period' ? antilegionellaPeriodKey(programme) : section, ...rest];
}

/** The value of a setting, or its default. */
export function settingOf<K extends ProgrammeSetting>(programme: ObjectRecord, setting: K): SettingValue<K> {
  const [type, missing]: Row = settings[setting];
  const keys = ['config', ...keysOf(programme, setting)];
  return (readJsonPath(keys, programme.json, type) ?? missing) as SettingValue<K>;
}

export function deviceOf(programme: ObjectRecord, device: ProgrammeDevice): ObjectRecord | undefined {
  if (device === 'boil_device') return controlDeviceOf(programme);
  if (device === 'pump_device') return pumpDeviceOf(programme);
  return linkedRecord(programme, 'config', ...device.split('.'));
}

export type ProgrammeChanges = { [K in ProgrammeSetting]?: Json } & { [K in ProgrammeDevice]?: ObjectRecord | null };

/** Builds the arguments of `ObjectHolder.change`: the new values by path, and the command's parameters. */
export function programmeChange(
  programme: ObjectRecord,
  changes: ProgrammeChanges,
): { values: Record<string, Json>; params: JsonMap } {
  const values: Record<string, Json> = {};
  const params: JsonMap = {};
  for (const [setting, value] of Object.entries(changes)) {
    const keys = keysOf(programme, setting);
    const isDevice = !Object.hasOwn(settings, setting);
    const [stored, sent] = isDevice ? deviceValues(value as ObjectRecord | null) : [value as Json, value as Json];
    values[`config.${keys.join('.')}`] = stored;
    setJsonAtPath(params, wireKeys(programme, keys), sent);
  }
  return { values, params };
}

const wireNames: Readonly<Record<string, string>> = {
  conf_schedule: 'schedule',
  otc_editable_points: 'otc_editable',
  auto_activate_delay_minutes: 'auto_act_delay_min',
  pump_runout_seconds: 'pump_runout_sec',
  boil_device: 'boil_device_id',
  pump_device: 'pump_device_id',
  error_device: 'error_device_id',
  crash_device: 'crash_device_id',
};

function wireKeys(programme: ObjectRecord, [section = '', ...rest]: string[]): string[] {
  const isRenamed = section === 'heat_request' && isFirmwareAtLeast(programme, '2.6.12');
  return [isRenamed ? 'heat_request_v1' : (wireNames[section] ?? section), ...rest];
}

/** A device in the form that a programme stores, and in the form that the command sends. */
function deviceValues(device: ObjectRecord | null): [stored: Json, sent: Json] {
  if (!device) return [null, -1];
  return kindCodeOf(device) === noDeviceType ? [noDeviceType, -2] : [device.json, device.id];
}
