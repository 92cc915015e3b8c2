import { readJsonPath } from '../../../core/json/read';
import { circuitKind } from '../../../core/model/old/circuits';
import { controllerModelCode } from '../../../core/model/old/controller';
import {
  controlModes,
  type HeatingMode,
  heatingModeOf,
  heatingTypeOf,
  isCoolantCurve,
  isPresetMode,
  modeByCode,
  presetSection,
  programmeVariant,
  setpointMedium,
} from '../../../core/model/old/heatingProgramme';
import { isRoomProgramme, kindCodeOf, noDeviceType } from '../../../core/model/old/kinds';
import { controlTypes, settingOf } from '../../../core/model/old/programmeSettings';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { controlDeviceOf, pumpDeviceOf } from '../../../core/model/old/records/parse';
import { translate } from '../../../core/texts/translate';
import {
  adapterLink,
  boilerFault,
  flame,
  reading,
  type TileItem,
  type TileState,
  warning,
  withModes,
  withoutModes,
} from './tileState';

const pwmAdapter = 1480;
const targetLabel = 'Цель';
const weatherTargetLabel = 'Цель по ПЗА в теплоносителе';

/** The mode in force: the selected one, or the one that the schedule sets now. */
export function modeInForce(programme: ObjectRecord): HeatingMode | undefined {
  const mode = heatingModeOf(programme);
  if (mode !== 'Schedule') return mode;
  const code = readJsonPath(['state', 'mode_effective'], programme.json, 'integer');
  return code === undefined ? undefined : modeByCode(programme, code);
}

/** The tile's content for a newer heating programme or a circuit. `heater` is the latest record of its heater. */
export function circuitState(programme: ObjectRecord, heater = controlDeviceOf(programme)): TileState {
  if (programmeVariant(programme) === 'global') return withModes();
  if (isRoomProgramme(programme)) return roomState(programme, heater);
  const isBoilerCircuit = circuitKind(programme) === 'boiler';
  const heatsOnRequest = settingOf(programme, 'auto_mode_conf.control_mode') === controlModes.onRequest;
  if (settingOf(programme, 'flags.enable') === false) return disabledState(heatsOnRequest);
  if (!isBoilerCircuit && !drivenDevice(programme)) return notSetUp();
  if (heatsOnRequest) return requestState(programme);
  return isBoilerCircuit ? boilerCircuitState(programme, heater) : drivenCircuitState(programme, heater);
}

const text = (key: string): TileItem => ({ kind: 'text', text: translate(key) });
const onRequestText = () => text('работа только по запросу тепла');
const notSetUp = () => withoutModes([warning('notSetUp')]);
const idleState = () => withModes([text('Отопление отключено')]);

const readState = ({ json }: ObjectRecord, name: string) => readJsonPath(['state', name], json, 'number');
const targetReading = (programme: ObjectRecord, label = targetLabel) => reading(readState(programme, 'value'), label);

const isIdle = (mode: HeatingMode | undefined) => mode === 'Summer' || mode === 'Disabled';
const needsNoDevice = (heater: ObjectRecord | undefined) => !!heater && kindCodeOf(heater) === noDeviceType;

function heatingFlame({ json }: ObjectRecord, icon: 'boiler' | 'programme'): TileItem {
  return flame(icon, readJsonPath(['state', 'status', 'heating'], json, 'boolean') ?? false);
}

function disabledState(heatsOnRequest: boolean): TileState {
  const note = text('Контур отключен');
  return heatsOnRequest ? withoutModes([note], [onRequestText()]) : withModes([note]);
}

/** For a circuit that heats only on request, and therefore has no modes. */
function requestState(programme: ObjectRecord): TileState {
  const readings: TileItem[] = [];
  const coolant = readState(programme, 'aim_value');
  if (readState(programme, 'value') !== undefined) readings.push(targetReading(programme));
  if (coolant !== undefined) readings.push(reading(coolant, 'Сейчас в теплоносителе'));
  return withoutModes(readings, [onRequestText()]);
}

function roomState(programme: ObjectRecord, heater: ObjectRecord | undefined): TileState {
  if (!heater) return notSetUp();
  if (!(heater instanceof BoilerAdapterRecord)) return heatingState(programme, heatingFlame(programme, 'boiler'));
  const mode = modeInForce(programme);
  const type = heatingTypeOf(programme, mode);
  const followsRoom = isPresetMode(mode) && (type === 'Thermostat' || type === 'RelayThermostat');
  return adapterState(programme, heater, followsRoom ? targetLabel : weatherTargetLabel);
}

function boilerCircuitState(programme: ObjectRecord, heater: ObjectRecord | undefined): TileState {
  const mode = modeInForce(programme);
  if (isIdle(mode)) return idleState();
  if (!heater) return notSetUp();
  if (heater instanceof BoilerAdapterRecord)
    return adapterState(programme, heater, isCoolantCurve(programme, mode) ? weatherTargetLabel : targetLabel);
  if (needsNoDevice(heater)) return valuesState(programme);
  const isModulated = kindCodeOf(heater) === pwmAdapter;
  return heatingState(programme, isModulated ? outputReading(heater) : heatingFlame(programme, 'boiler'));
}

/** For a circuit with a pump, a valve or a mixer of its own. */
function drivenCircuitState(programme: ObjectRecord, heater: ObjectRecord | undefined): TileState {
  const flameItem = heatingFlame(programme, 'programme');
  if (needsNoDevice(heater)) {
    const hasModes = settingOf(programme, 'auto_mode_conf.control_mode') === controlModes.combined;
    return hasModes
      ? withModes([targetReading(programme)], [flameItem], [currentReading(programme)])
      : valuesState(programme);
  }
  const mode = modeInForce(programme);
  if (isIdle(mode)) return idleState();
  const readings = [currentReading(programme)];
  if (isCoolantCurve(programme, mode)) readings.push(reading(readState(programme, 'out_value'), 'Сейчас на улице'));
  return withModes(readings, [flameItem], [targetReading(programme)]);
}

const valuesState = (programme: ObjectRecord) => withoutModes([targetReading(programme), currentReading(programme)]);

const heatingState = (programme: ObjectRecord, heaterItem: TileItem) =>
  withModes([currentReading(programme)], [heaterItem], [targetReading(programme)]);

function adapterState(programme: ObjectRecord, adapter: BoilerAdapterRecord, label: string): TileState {
  const targets = [targetReading(programme, label)];
  const { hotWaterTemperature } = adapter;
  if (hotWaterTemperature !== undefined) targets.push(reading(hotWaterTemperature, 'ГВС'));
  const boilerItem: TileItem = adapterLink(adapter) === 'fault' ? boilerFault(adapter) : { kind: 'boiler' };
  return withModes([currentReading(programme)], [boilerItem], targets);
}

function outputReading({ json }: ObjectRecord): TileItem {
  const percent = readJsonPath(['state', 'output'], json, 'number');
  return { kind: 'reading', value: percent === undefined ? '--' : `${percent}%`, label: translate('Выход') };
}

const effectiveModes = [undefined, 'Economy', 'Standart', 'Comfort'] as const;

/** The current temperature of the medium that the programme heats: the coolant or the air. */
function currentReading(programme: ObjectRecord): TileItem {
  const mode = effectiveModes[readState(programme, 'mode_effective') ?? 0];
  const isCoolant =
    !isRoomProgramme(programme) &&
    mode &&
    setpointMedium(settingOf(programme, `${presetSection(mode)}.aim_stuff`)) === 'Coolant';
  if (!isCoolant) return reading(readState(programme, 'air_value'), 'Сейчас в воздухе');
  const isHotWater = circuitKind(programme) === 'hotWater';
  return reading(readState(programme, 'aim_value'), isHotWater ? 'Сейчас в бойлере' : 'Сейчас в теплоносителе');
}

/** Older controllers drive all circuits by a pump. */
const firstModelWithValves = 0x34;

/** The device that a circuit needs: a pump for older controllers and some circuits, otherwise the control device. */
function drivenDevice(programme: ObjectRecord): ObjectRecord | undefined {
  const kind = circuitKind(programme);
  const hasControlType = kind === 'direct' || kind === 'hotWater';
  const isByPump =
    (controllerModelCode(programme) ?? 0) < firstModelWithValves ||
    (hasControlType && settingOf(programme, 'control_devices_settings.control_type') === controlTypes.pump);
  return isByPump ? pumpDeviceOf(programme) : controlDeviceOf(programme);
}
