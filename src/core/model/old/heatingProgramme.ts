import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
import { firmwareDateOf } from './controller';
import { classicProgramme, isCircuitsProgramme, isKind, isRoomProgramme, kindCodeOf } from './kinds';
import { type SensorGroup, settingOf } from './programmeSettings';
import type { ObjectRecord } from './records/objectRecord';
import { controlDeviceOf, linkedRecord } from './records/parse';
import type { HeatingProgrammeRecord } from './records/programmes';

/**
 * "classic": the older programme of one relay or boiler. "global": that of all circuits of a controller. "thermostat":
 * one with thermostats.
 */
export type ProgrammeVariant = 'classic' | 'global' | 'thermostat' | 'circuit';

export function programmeVariant(programme: ObjectRecord): ProgrammeVariant | undefined {
  if (kindCodeOf(programme) === classicProgramme) return 'classic';
  if (!isRoomProgramme(programme) && !isCircuitsProgramme(programme))
    return isKind(programme, 'circuit') ? 'circuit' : undefined;
  return readJsonPath(['config', 'wrapper_global_control_state'], programme.json, 'map') ? 'global' : 'thermostat';
}

/** Mode names by code. */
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

/** Whether a programme heats by its mode and on request, or on request only. */
export const controlModes = { combined: 0, onRequest: 1 };

/** Code 1 means "on request" instead of "economy" in a programme that only heats on request. */
export function modeByCode(programme: ObjectRecord, code: number | undefined): HeatingMode | undefined {
  if (code === undefined) return 'OwnValue';
  const heatsOnRequest = settingOf(programme, 'auto_mode_conf.control_mode') === controlModes.onRequest;
  return code === 1 && heatsOnRequest ? 'OnRequest' : modes[code];
}

/** The mode that a programme or circuit is set to. */
export function heatingModeOf(programme: ObjectRecord): HeatingMode | undefined {
  return modeByCode(programme, readJsonPath(['config', 'mode'], programme.json, 'integer'));
}

/** The mode whose setpoint applies now, also if a schedule or request has chosen it. */
export function effectiveMode(programme: ObjectRecord): HeatingMode {
  let mode = heatingModeOf(programme);
  if (mode === 'Schedule' || mode === 'OnRequest')
    mode = modeByCode(programme, readJsonPath(['state', 'mode_effective'], programme.json, 'integer'));
  return !mode || mode === 'Schedule' || mode === 'Mixed' ? 'Economy' : mode;
}

/** The config sections of the modes that have a temperature and settings of their own. */
const presetSections = {
  Economy: 'conf_econom',
  Standart: 'conf_standard',
  Comfort: 'conf_comfort',
  OwnValue: 'conf_temporary',
} as const;
export type PresetMode = keyof typeof presetSections;
export type PresetSection = (typeof presetSections)[PresetMode];

export const isPresetMode = (mode: HeatingMode | undefined): mode is PresetMode =>
  mode !== undefined && Object.hasOwn(presetSections, mode);

export const presetSection = (mode: PresetMode): PresetSection => presetSections[mode];

const classicPresets = {
  Economy: 'economyPreset',
  Standart: 'standardPreset',
  Comfort: 'comfortPreset',
  OwnValue: 'ownPreset',
} as const satisfies Record<PresetMode, keyof HeatingProgrammeRecord>;

/**
 * Derives the mode of the older programme, which stores only temperatures, from the preset that equals the current one.
 * Prefers the previous mode if several do, and keeps it if none does.
 */
export function presetMode(programme: HeatingProgrammeRecord, previousMode?: HeatingMode): HeatingMode | undefined {
  if (programme.followsSchedule) return 'Schedule';
  const { targetValue = 0 } = programme;
  const presetModes = Object.keys(classicPresets) as PresetMode[];
  const matchingModes = presetModes.filter((mode) => (programme[classicPresets[mode]] ?? 0) === targetValue);
  return matchingModes.find((mode) => mode === previousMode) ?? matchingModes[0] ?? previousMode;
}

/** Undefined if the programme has no temperature for the mode. */
export function presetValue(programme: ObjectRecord, mode: HeatingMode | undefined): number | undefined {
  if (programmeVariant(programme) === 'classic')
    return isPresetMode(mode) ? (programme as HeatingProgrammeRecord)[classicPresets[mode]] : undefined;
  if (mode === 'Summer') return 0;
  const preset = mode === 'Schedule' ? 'Economy' : mode;
  return isPresetMode(preset) ? settingOf(programme, `${presetSections[preset]}.value`) : undefined;
}

/** Whether a weather curve sets the coolant temperature in a mode, so that the user can only shift it. */
export function isCoolantCurve(programme: ObjectRecord, mode: HeatingMode | undefined): boolean {
  if (!isPresetMode(mode)) return false;
  const section = presetSections[mode];
  const medium = setpointMedium(settingOf(programme, `${section}.aim_stuff`));
  return medium === 'Coolant' && setpointSource(settingOf(programme, `${section}.setpoint_type`)) === 'PZA';
}

/** The text after a preset's name: its temperature, or that a weather curve sets it. */
export function presetText(programme: ObjectRecord, mode: PresetMode): string | undefined {
  return isCoolantCurve(programme, mode) ? translate('PZA') : presetValue(programme, mode)?.toFixed(1);
}

/** How a programme regulates the heat, by code: name and text key. */
export const heatingTypes = [
  ['Relay', 'Relay heatig type'],
  ['Pid', 'Pid heatig type'],
  ['Direct', 'Direct heatig type'],
  ['Reserved', 'Reserved'],
  ['Thermostat', 'Thermostat_mode'],
  ['RelayThermostat', 'Thermostat, relay mode'],
  ['PZAOneSensor', 'PZA with street thermosensor'],
  ['PZATwoSensors', 'PZA with two thermosensors'],
  ['RelayPZATwoSensors', 'PZA with two thermosensors, relay mode'],
] as const;
export type HeatingType = (typeof heatingTypes)[number][0];

export function heatingTypeText(type: HeatingType | undefined): string {
  const found = heatingTypes.find(([name]) => name === type);
  return found ? translate(found[1]) : '';
}

/** Names of the heating types that a boiler adapter performs itself, by code. */
export const adapterHeatingTypes = (): ReadonlyMap<number, string> =>
  new Map([...heatingTypes.entries()].slice(4).map(([code, [, name]]) => [code, translate(name)]));

/** How a programme regulates the heat in a mode. Undefined if the code is unknown. */
export function heatingTypeOf(programme: ObjectRecord, mode: HeatingMode | undefined): HeatingType | undefined {
  const heater = controlDeviceOf(programme);
  if (isRoomProgramme(programme) && heater && isKind(heater, 'actuator')) return 'Thermostat';
  return heatingTypes[isPresetMode(mode) ? settingOf(programme, `${presetSections[mode]}.tune`) : 0]?.[0];
}

/** The medium whose temperature a setpoint defines. */
export const setpointMedium = (code: number | undefined) => (code === 1 ? 'Air' : 'Coolant');
/** The source of a setpoint: the user or the weather curve. */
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

/** Explains where a circuit's current setpoint comes from. */
export function setpointExplanation({ json }: ObjectRecord): string | undefined {
  const explanation = explanations[readJsonPath(['state', 'setpoint_description'], json, 'integer') ?? 0];
  return explanation && translate(explanation);
}

const emergencies: Readonly<Record<number, string>> = {
  31: 'Режим удерживается на минимальное время работы',
  30: 'Аварийный режим режим по отсутствию уличного датчика необходимого для работы ПЗА',
  29: 'Аварийный режим по отсутствию целевого датчика',
  28: 'Аварийный режим из-за невозможности выполнить условия опции антизамерзания',
  27: 'Аварийный режим по устройству (в смесителе нет связи с датчиком)',
  46: 'Аварийный режим по отсутствию: и целевого датчика, и корректно настроенных отправителей запроса на тепло, и данных от термостата',
  45: 'Аварийный режим по отсутствию корректно настроенных отправителей запроса на тепло и данных от термостата',
  44: 'Аварийный режим по отсутствию целевого датчика и данных от термостата',
  43: 'Аварийный режим по отсутствию данных от термостата',
  42: 'Аварийный режим по отсутствию целевого датчика и корректно настроенных отправителей запроса на тепло',
  41: 'Аварийный режим по отсутствию корректно настроенных отправителей запроса на тепло',
  52: 'Нет данных от термостата и все отправители запроса на тепло отключены',
  51: 'Нет данных от термостата',
  50: 'Все отправители запроса на тепло отключены',
  [-2848]: 'Не настроены отправители запроса на тепло и термостата',
  [-3116]: 'Настройки устройства не совместимы с программой отопления',
};

/** Explains why a programme runs in emergency mode or can't work. */
export function emergencyText({ json }: ObjectRecord): string | undefined {
  const text = emergencies[readJsonPath(['state', 'error'], json, 'integer') ?? 0];
  return text && translate(text);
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

/** The target and current values of a circuit, each with its label. */
export function circuitValues({ json }: ObjectRecord) {
  const aim = readJsonPath(['state', 'aim_type'], json, 'integer');
  const labels = aim === undefined ? undefined : (valueLabels[aim] ?? valueLabels[0]!);
  const [targetLabel, currentLabel] = labels ? [translate(labels[0]), translate(labels[1])] : ['', ''];
  return {
    target: readJsonPath(['state', 'value'], json, 'number'),
    targetLabel,
    current: readJsonPath(['state', 'aim_value'], json, 'number'),
    currentLabel,
  };
}

const valveWithPumpSince = 1_700_555_230_000;

/** Names of the devices that can regulate a circuit, by code. */
export function controlTypeNames(programme: ObjectRecord): string[] {
  const hasBoth = firmwareDateOf(programme).getTime() > valveWithPumpSince;
  return [translate('Насос'), translate('Клапан'), ...(hasBoth ? [translate('Клапан и насос')] : [])];
}

/** When the next anti-legionella heating starts, in the controller's local time. */
export function antilegionellaNextLaunchText(programme: ObjectRecord): string {
  const seconds = settingOf(programme, 'antilegionella_next_launch');
  const launch = new Date(seconds * 1000);
  if (seconds === -1 || Number.isNaN(launch.getTime())) return '';
  const [, year, month, day, time] = /^(.+)-(..)-(..)T(..:..)/.exec(launch.toISOString())!;
  return `${day}.${month}.${year} ${time}`;
}

/** The first or last day of the yearly warm period. */
export function warmPeriodDay(
  programme: ObjectRecord,
  end: 'first' | 'last',
): { month: number; day: number } | undefined {
  const name = end === 'first' ? 'raraz' : 'end';
  const month = settingOf(programme, `warm_period.${name}_month`);
  const day = settingOf(programme, `warm_period.${name}_day`);
  return month && day ? { month, day } : undefined;
}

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

/** The heat request from a programme's thermostat. */
export function heatRequestStatusText({ json }: ObjectRecord): string {
  const state = readJsonPath(['state', 'status', 'thermostat_heat_request'], json, 'integer');
  const text = heatRequestStates[state ?? -1];
  return text ? translate(text) : '';
}
