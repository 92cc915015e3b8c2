import { readJsonPath } from '../../../core/json/read';
import { circuitKind } from '../../../core/model/circuits';
import { controllerModelCode } from '../../../core/model/controller';
import {
  type HeatingMode,
  heatingModeOf,
  heatingTypeOf,
  isCoolantCurve,
  isPresetMode,
  modeByCode,
  presetSection,
  programmeVariant,
  setpointMedium,
  setpointSource,
} from '../../../core/model/heatingProgramme';
import { isRoomProgramme, kindCodeOf, noDeviceType } from '../../../core/model/kinds';
import { settingOf } from '../../../core/model/programmeSettings';
import { BoilerAdapterRecord } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { controlDeviceOf, pumpDeviceOf } from '../../../core/model/records/parse';
import { translate } from '../../../core/texts/translate';
import {
  adapterLink,
  boilerFault,
  emptyState,
  flame,
  reading,
  type TileItem,
  type TileState,
  warning,
} from './tileState';

const pwmAdapter = 1480;
const target = 'Цель';
const weatherTarget = 'Цель по ПЗА в теплоносителе';

/** The mode in force: the selected one, or the one that the schedule sets now. */
export function modeNow(programme: ObjectRecord): HeatingMode | undefined {
  const mode = heatingModeOf(programme);
  if (mode !== 'Schedule') return mode;
  const code = readJsonPath(['state', 'mode_effective'], programme.json, 'integer');
  return code === undefined ? undefined : modeByCode(programme, code);
}

/** The tile's content for a newer heating programme or a circuit. `heater` is the latest record of its heater. */
export function circuitState(programme: ObjectRecord, heater = controlDeviceOf(programme)): TileState {
  const state = emptyState();
  const isBoilerCircuit = circuitKind(programme) === 'boiler';
  const read = (name: string) => readJsonPath(['state', name], programme.json, 'number');
  const heats = readJsonPath(['state', 'status', 'heating'], programme.json, 'boolean') ?? false;
  const mode = modeNow(programme);
  const isIdle = mode === 'Summer' || mode === 'Disabled';
  const now = currentReading(programme);
  const aim = (label = target) => reading(read('value'), label);
  const adapter = heater instanceof BoilerAdapterRecord ? heater : undefined;
  const notSetUp = { ...state, states: [warning('notSetUp')] };
  const idle = { ...state, hasModes: true, states: [text('Отопление отключено')] };

  if (programmeVariant(programme) === 'global') return { ...state, hasModes: true };

  if (isRoomProgramme(programme)) {
    if (!heater) return notSetUp;
    if (!adapter) return { hasModes: true, readings: [now], states: [flame('boiler', heats)], targets: [aim()] };
    const type = heatingTypeOf(programme, mode);
    const followsRoom = isPresetMode(mode) && (type === 'Thermostat' || type === 'RelayThermostat');
    return byBoiler(adapter, now, aim(followsRoom ? target : weatherTarget));
  }

  const isOff = settingOf(programme, 'flags.enable') === false;
  const control = settingOf(programme, 'auto_mode_conf.control_mode');
  if (isOff) {
    const states = [text('Контур отключен')];
    return control === 1 ? { ...state, states, targets: [onRequest()] } : { ...state, hasModes: true, states };
  }
  if (!isBoilerCircuit && !drivenDevice(programme)) return notSetUp;
  if (control === 1) {
    const states = [
      ...(read('value') === undefined ? [] : [aim()]),
      ...(read('aim_value') === undefined ? [] : [reading(read('aim_value'), 'Сейчас в теплоносителе')]),
    ];
    return states.length ? { ...state, states, targets: [onRequest()] } : { ...state, states: [onRequest()] };
  }

  const isFree = !!heater && kindCodeOf(heater) === noDeviceType;
  if (isBoilerCircuit) {
    if (isIdle) return idle;
    if (!heater) return notSetUp;
    if (adapter) return byBoiler(adapter, now, aim(isCoolantCurve(programme, mode) ? weatherTarget : target));
    if (isFree) return { ...state, states: [aim(), now] };
    const sign = kindCodeOf(heater) === pwmAdapter ? output(heater) : flame('boiler', heats);
    return { hasModes: true, readings: [now], states: [sign], targets: [aim()] };
  }

  const sign = flame('programme', heats);
  if (isFree)
    return control === 0
      ? { hasModes: true, readings: [aim()], states: [sign], targets: [now] }
      : { ...state, states: [aim(), now] };
  if (isIdle) return idle;
  const outside = followsWeather(programme, mode) ? [reading(read('out_value'), 'Сейчас на улице')] : [];
  return { hasModes: true, readings: [now, ...outside], states: [sign], targets: [aim()] };
}

const text = (key: string): TileItem => ({ kind: 'text', text: translate(key) });
const onRequest = () => text('работа только по запросу тепла');

function byBoiler(adapter: BoilerAdapterRecord, now: TileItem, aim: TileItem): TileState {
  const { hotWaterTemperature: water } = adapter;
  return {
    hasModes: true,
    readings: [now],
    states: [adapterLink(adapter) === 'fault' ? boilerFault(adapter) : { kind: 'boiler' }],
    targets: water === undefined ? [aim] : [aim, reading(water, 'ГВС')],
  };
}

function output({ json }: ObjectRecord): TileItem {
  const percent = readJsonPath(['state', 'output'], json, 'number');
  return { kind: 'reading', value: percent === undefined ? '--' : `${percent}%`, label: translate('Выход') };
}

const effectiveModes = [undefined, 'Economy', 'Standart', 'Comfort'] as const;

/** The current temperature of the medium that the programme heats: the coolant or the air. */
function currentReading(programme: ObjectRecord): TileItem {
  const read = (name: string) => readJsonPath(['state', name], programme.json, 'number');
  const mode = effectiveModes[read('mode_effective') ?? 0];
  const isCoolant =
    !isRoomProgramme(programme) &&
    mode &&
    setpointMedium(settingOf(programme, `${presetSection(mode)}.aim_stuff`)) === 'Coolant';
  if (!isCoolant) return reading(read('air_value'), 'Сейчас в воздухе');
  const isHotWater = circuitKind(programme) === 'hotWater';
  return reading(read('aim_value'), isHotWater ? 'Сейчас в бойлере' : 'Сейчас в теплоносителе');
}

function followsWeather(programme: ObjectRecord, mode: HeatingMode | undefined): boolean {
  if (!isPresetMode(mode)) return false;
  const section = presetSection(mode);
  const isCoolant = setpointMedium(settingOf(programme, `${section}.aim_stuff`)) === 'Coolant';
  return isCoolant && setpointSource(settingOf(programme, `${section}.setpoint_type`)) !== 'Manual';
}

/** The device that a circuit needs: a pump for older controllers and some circuits, otherwise the control device. */
function drivenDevice(programme: ObjectRecord): ObjectRecord | undefined {
  const kind = circuitKind(programme);
  const isByPump =
    (controllerModelCode(programme) ?? 0) < 52 ||
    ((kind === 'direct' || kind === 'hotWater') && settingOf(programme, 'control_devices_settings.control_type') === 0);
  return isByPump ? pumpDeviceOf(programme) : controlDeviceOf(programme);
}
