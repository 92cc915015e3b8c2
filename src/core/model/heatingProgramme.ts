import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { setJsonAtPath } from '../json/write';
import { translate } from '../texts/translate';
import { firmwareDateOf, isFirmwareAtLeast } from './controller';
import { kindCodeOf, noControl } from './kinds';
import { ObjectRecord } from './records/objectRecord';
import { linkedRecord } from './records/parse';
import type { HeatingProgrammeRecord } from './records/programmes';

/** The keys of heating programmes and circuits below "config": their type, and their value when they are missing. */
const settings = {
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
} as const satisfies Record<string, readonly [type: keyof Types, missing?: number | boolean]>;

interface Types {
  integer: number;
  number: number;
  boolean: boolean;
  list: Json[];
}
type Settings = typeof settings;
export type ProgrammeSetting = keyof Settings;
type Value<K extends ProgrammeSetting> =
  | Types[Settings[K][0]]
  | (Settings[K] extends readonly [unknown, unknown] ? never : undefined);

/** Where a heating programme names other devices; it carries them whole. */
type ProgrammeDevice =
  | 'boil_device'
  | 'pump_device'
  | 'error_device'
  | 'crash_device'
  | 'thermostat.device'
  | 'heat_request.receiver'
  | `${SensorGroup}.sensor${0 | 1}`;

type SensorGroup = 'agent_sensors_group' | 'air_sensors_group' | 'out_sensors_group';

export function antilegionellaPeriodKey(programme: ObjectRecord): string {
  return isFirmwareAtLeast(programme, '2.5.0') ? 'antilegionella_period_new' : 'antilegionella_period';
}

/** Where a setting lies below "config"; newer controllers keep one section under another name. */
function keysOf(programme: ObjectRecord, setting: string): string[] {
  const [section = '', ...rest] = setting.split('.');
  return [section === 'antilegionella_period' ? antilegionellaPeriodKey(programme) : section, ...rest];
}

/** The value of a setting, or what counts when it is missing. */
export function settingOf<K extends ProgrammeSetting>(programme: ObjectRecord, setting: K): Value<K> {
  const [type, missing]: readonly [keyof Types, (number | boolean)?] = settings[setting];
  const keys = ['config', ...keysOf(programme, setting)];
  return (readJsonPath(keys, programme.json, type) ?? missing) as Value<K>;
}

type Changes = { [K in ProgrammeSetting]?: Json } & { [K in ProgrammeDevice]?: ObjectRecord | null };

/** What `ObjectHolder.change` needs for new settings: the values by their places, and the command's parameters. */
export function programmeChange(
  programme: ObjectRecord,
  changes: Changes,
): { values: Record<string, Json>; params: JsonMap } {
  const values: Record<string, Json> = {};
  const params: JsonMap = {};
  for (const [setting, value] of Object.entries(changes)) {
    const keys = keysOf(programme, setting);
    const isDevice = !Object.hasOwn(settings, setting);
    values[`config.${keys.join('.')}`] = value instanceof ObjectRecord ? storedDevice(value) : value;
    setJsonAtPath(
      params,
      wireKeys(programme, keys),
      isDevice ? deviceId(value as ObjectRecord | null) : (value as Json),
    );
  }
  return { values, params };
}

const wireNames: Readonly<Record<string, string>> = {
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

const isNoControl = (device: ObjectRecord) => kindCodeOf(device) === noControl;
const storedDevice = (device: ObjectRecord): Json => (isNoControl(device) ? noControl : device.json);
const deviceId = (device: ObjectRecord | null) => (!device ? -1 : isNoControl(device) ? -2 : device.id);

/** By their codes. */
const modes = [
  'Summer',
  'Economy',
  'Standart',
  'Comfort',
  'OwnValue',
  'Schedule',
  'Mixed',
  'Disabled',
  'OnRequest',
] as const;
export type HeatingMode = (typeof modes)[number] | 'Actual';

const modeNames: Partial<Record<HeatingMode, string>> = { OwnValue: 'Own value', OnRequest: 'On request' };

export function heatingModeText(mode: HeatingMode): string {
  return translate(modeNames[mode] ?? mode);
}

/** The codes of the modes that a programme can change to when it gets warm outside. */
export const warmWeatherModes = [0, 7] as const;

/** The mode with this code. A programme that only heats on request has no economy mode. */
export function modeByCode(programme: ObjectRecord, code: number | undefined): HeatingMode | undefined {
  if (code === undefined) return 'OwnValue';
  const heatsOnRequest = settingOf(programme, 'auto_mode_conf.control_mode') === 1;
  return code === 1 && heatsOnRequest ? 'OnRequest' : modes[code];
}

/** The mode that a programme or circuit is set to. */
export function heatingModeOf(programme: ObjectRecord): HeatingMode | undefined {
  return modeByCode(programme, readJsonPath(['config', 'mode'], programme.json, 'integer'));
}

/** The mode whose setpoint counts now, also while a schedule or a request decides. */
export function modeInForce(programme: ObjectRecord): HeatingMode {
  let mode = heatingModeOf(programme);
  if (mode === 'Schedule' || mode === 'OnRequest')
    mode = modeByCode(programme, readJsonPath(['state', 'mode_effective'], programme.json, 'integer'));
  return !mode || mode === 'Schedule' || mode === 'Mixed' ? 'Economy' : mode;
}

/**
 * The mode of the older heating programme, which only knows its temperatures: the preset that equals the one in force.
 * When none does, the mode stays as it was.
 */
export function presetMode(programme: HeatingProgrammeRecord, before?: HeatingMode): HeatingMode | undefined {
  if (programme.followsSchedule) return 'Schedule';
  const { economyPreset, standardPreset, comfortPreset, ownPreset, targetValue = 0 } = programme;
  const place = [economyPreset, standardPreset, comfortPreset, ownPreset].findIndex(
    (preset = 0) => preset === targetValue,
  );
  return place < 0 ? before : modes[place + 1];
}

/** What a setpoint is the temperature of, by its code. */
export const setpointMedium = (code: number | undefined) => (code === 1 ? 'Air' : 'Coolant');
/** Where a setpoint comes from, by its code: the user or the weather curve. */
export const setpointSource = (code: number | undefined) => (code === 1 ? 'PZA' : 'Manual');

const explanations = [
  undefined,
  'Уставка задана вручную аварийным режимом',
  'Уставка задана вручную режимом антизамерзание',
  'Уставка задана вручную режимами эконом/стандарт/комфорт',
  'Уставка по ветке ПЗА режимами эконом/стандарт/комфорт',
  'Уставка является нижним ограничением теплоносителя',
  'Уставка является верхним ограничением теплоносителя заданным вручную',
  'Уставка является верхним ограничением теплоносителя заданным веткой ПЗА',
  'Уставка является константой применяемой в случае отказа агоритма ПЗА',
  'Уставки нет поскольку контур временно отключен по приоритету ГВС ',
  'Уставка определяется алгоритмом обработки запроса на тепло',
  'Уставка определяется алгоритмом каскада',
] as const;

/** Why a circuit has the setpoint that it has. */
export function setpointExplanation({ json }: ObjectRecord): string | undefined {
  return explanations[readJsonPath(['state', 'setpoint_description'], json, 'integer') ?? 0];
}

const inCoolant = ['Цель в теплоносителе', 'Сейчас в теплоносителе'] as const;
const lowest = (what: string) => [what, what] as const;
const valueLabels: readonly (readonly [target: string, current: string])[] = [
  ['Цель', 'Сейчас'],
  inCoolant,
  ['Цель в воздухе', 'Сейчас в воздухе'],
  inCoolant,
  lowest('минимальное значение температуры теплоносителя или воздуха в контуре '),
  lowest('минимальное значение температуры теплоносителя в контуре'),
  lowest('минимальное значение температуры воздуха в контуре'),
  inCoolant,
];

/** What a circuit wants to reach and what it has, each with the words for it. */
export function circuitValues({ json }: ObjectRecord) {
  const aim = readJsonPath(['state', 'aim_type'], json, 'integer');
  const [targetLabel, currentLabel] = aim === undefined ? ['', ''] : (valueLabels[aim] ?? valueLabels[0]!);
  return {
    target: readJsonPath(['state', 'aim_value'], json, 'number'),
    targetLabel,
    current: readJsonPath(['state', 'value'], json, 'number'),
    currentLabel,
  };
}

const valveWithPumpSince = 1_700_555_230_000;

/** What a circuit can be regulated by, by number. */
export function controlTypeNames(programme: ObjectRecord): string[] {
  const hasBoth = firmwareDateOf(programme).getTime() > valveWithPumpSince;
  return ['Насос', 'Клапан', ...(hasBoth ? ['Клапан и насос'] : [])];
}

/** When hot water is heated against legionella next, by the controller's own clock. */
export function antilegionellaNextLaunchText(programme: ObjectRecord): string {
  const seconds = settingOf(programme, 'antilegionella_next_launch');
  const launch = new Date(seconds * 1000);
  if (seconds === -1 || Number.isNaN(launch.getTime())) return '';
  const [, year, month, day, time] = /^(.+)-(..)-(..)T(..:..)/.exec(launch.toISOString())!;
  return `${day}.${month}.${year} ${time}`;
}

/** The first or the last day of this year's warm period. */
export function warmPeriodDay(programme: ObjectRecord, end: 'first' | 'last'): Date | undefined {
  const name = end === 'first' ? 'raraz' : 'end';
  const month = settingOf(programme, `warm_period.${name}_month`);
  const day = settingOf(programme, `warm_period.${name}_day`);
  return month && day ? new Date(new Date().getFullYear(), month - 1, day) : undefined;
}

/** The names of the one or two sensors of a group. */
export function sensorGroupNames(programme: ObjectRecord, group: SensorGroup): string {
  const sensors = ['sensor0', 'sensor1'].map((key) => linkedRecord(programme, 'config', group, key));
  return sensors.flatMap((sensor) => sensor?.name ?? []).join(' , ');
}

const heatRequestStates = [
  'устройство не настроено',
  'нет связи с устройством',
  'нет запроса на тепло',
  'есть запрос на тепло',
];

/** What a programme sees at the input of its thermostat. */
export function heatRequestStatusText({ json }: ObjectRecord): string {
  const state = readJsonPath(['state', 'status', 'thermostat_heat_request'], json, 'integer');
  return heatRequestStates[state ?? -1] ?? '';
}
