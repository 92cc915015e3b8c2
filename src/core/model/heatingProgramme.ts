import { readJsonPath } from '../json/read';
import { translate } from '../texts/translate';
import { firmwareDateOf } from './controller';
import { type SensorGroup, settingOf } from './programmeSettings';
import type { ObjectRecord } from './records/objectRecord';
import { linkedRecord } from './records/parse';
import type { HeatingProgrammeRecord } from './records/programmes';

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
    target: readJsonPath(['state', 'value'], json, 'number'),
    targetLabel,
    current: readJsonPath(['state', 'aim_value'], json, 'number'),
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
