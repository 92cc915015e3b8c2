import { relayHeats } from '../../../controls/old/relay';
import { outputCode } from '../../../core/model/outputCode';
import { BoilerAdapterRecord } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import type { HeatingProgrammeRecord } from '../../../core/model/records/programmes';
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

const offlineOutput = 255;
const targetLabel = 'Поддерживается';

const temperatureReading = (value: number | undefined, label: string) => reading(value, label, translate('No t°'));
const manualWarning = () => warning('manual', 'Ручной режим');
const noSensor = (isPlural = false): TileItem => ({
  kind: 'warning',
  text: translate(isPlural ? 'Датчики не настроены' : 'Датчик не настроен'),
});

/** The tile's content for an older heating programme. `heater` is the latest record of its heater. */
export function classicState(programme: HeatingProgrammeRecord, heater: ObjectRecord | undefined): TileState {
  const { sensorValue: sensor } = programme;
  if (!heater) {
    const readings = sensor === undefined ? [] : [temperatureReading(sensor, 'Сейчас')];
    return { ...emptyState(), readings, states: [warning('notSetUp')] };
  }
  if (!(heater instanceof BoilerAdapterRecord)) return relayState(programme, heater);
  const link = adapterLink(heater);
  if (link === 'lost' || link === 'noBoiler') return withoutBoiler(sensor, link);
  return heater.weatherCurve === 1 ? curveState(programme, heater) : adapterState(programme, heater);
}

function relayState(programme: HeatingProgrammeRecord, relay: ObjectRecord): TileState {
  const { sensorValue: sensor, isActive, targetValue = 0 } = programme;
  const state = emptyState();
  const isLost = outputCode(relay) === offlineOutput;
  const flameItem = flame('boiler', relayHeats(programme, relay));
  if (sensor === undefined) {
    if (isLost) state.states.push(warning('relayAndSensorLost', 'Реле не на связи', 'Датчик не настроен'));
    else state.states.push(isActive ? warning('relayEmergency', 'Аварийный режим') : manualWarning(), flameItem);
    return state;
  }
  state.readings.push(temperatureReading(sensor, 'Сейчас'));
  if (isLost) state.states.push(warning('relayLost'));
  else if (!isActive) state.states.push(manualWarning());
  else
    return { ...state, hasModes: true, states: [flameItem], targets: [temperatureReading(targetValue, targetLabel)] };
  return state;
}

function withoutBoiler(sensor: number | undefined, link: 'lost' | 'noBoiler'): TileState {
  const [trouble, troubleWithoutSensor, title] =
    link === 'lost'
      ? (['adapterLost', 'adapterAndSensorLost', 'Адаптер не на связи'] as const)
      : (['noBoiler', 'noBoilerNorSensor', 'Нет котла'] as const);
  if (sensor === undefined)
    return { ...emptyState(), states: [warning(troubleWithoutSensor, title, 'Датчик не настроен')] };
  return { ...emptyState(), readings: [temperatureReading(sensor, 'Сейчас')], states: [warning(trouble)] };
}

const hotWater = ({ hotWaterTemperature: value }: BoilerAdapterRecord) =>
  value === undefined ? [] : [temperatureReading(value, 'ГВС')];

/** For a boiler that follows the programme's temperature. */
function adapterState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { sensorValue: sensor, isActive, targetValue = 0 } = programme;
  const hasSensor = sensor !== undefined;
  const readings = hasSensor ? [temperatureReading(sensor, 'Сейчас')] : [];
  if (adapterLink(adapter) === 'fault')
    return { ...emptyState(), readings, states: [boilerFault(adapter), ...(hasSensor ? [] : [noSensor()])] };
  return {
    hasModes: hasSensor && !!isActive,
    readings: hasSensor ? [...readings, ...hotWater(adapter)] : [warning('noSensor')],
    states: [{ kind: 'boiler' }],
    targets: [isActive ? temperatureReading(targetValue, targetLabel) : manualWarning()],
  };
}

/** For a boiler that follows a weather curve. With a room sensor, the room's temperature limits the curve. */
function curveState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const hasRoomSensor = adapter.auxSensor === 1;
  if (adapterLink(adapter) === 'fault') return curveFaultState(programme, adapter, hasRoomSensor);
  return hasRoomSensor ? roomCurveState(programme, adapter) : weatherCurveState(programme, adapter);
}

function curveFaultState(
  { sensorValue, outdoorValue }: HeatingProgrammeRecord,
  adapter: BoilerAdapterRecord,
  hasRoomSensor: boolean,
): TileState {
  const state = emptyState();
  if (outdoorValue !== undefined) state.readings.push(temperatureReading(outdoorValue, 'На улице'));
  if (hasRoomSensor && sensorValue !== undefined)
    state.readings.push(temperatureReading(sensorValue, 'В помещении огр. ПЗА'));
  state.states.push(boilerFault(adapter));
  const missingSensors = (hasRoomSensor ? 2 : 1) - state.readings.length;
  if (missingSensors) state.states.push(noSensor(missingSensors > 1));
  else state.targets.push(temperatureReading(adapter.coolantTemperature, 'В теплоносителе'), ...hotWater(adapter));
  return state;
}

function roomCurveState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { sensorValue, outdoorValue, isActive, targetValue = 0 } = programme;
  const states: TileItem[] = [{ kind: 'boiler' }];
  const water = hotWater(adapter);
  if (sensorValue === undefined || outdoorValue === undefined) {
    const target = temperatureReading(targetValue, 'Поддерживается в теплоносителе');
    return { hasModes: false, readings: [warning('noSensors')], states, targets: [target, ...water] };
  }
  const readings = [temperatureReading(outdoorValue, 'На улице'), temperatureReading(sensorValue, 'В помещении')];
  if (!isActive) return { hasModes: false, readings: [...readings, ...water], states, targets: [manualWarning()] };
  const target = temperatureReading(targetValue, 'В воздухе огр. ПЗА');
  return { hasModes: true, readings, states, targets: [target, ...water] };
}

function weatherCurveState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { outdoorValue, isActive, targetValue = 0 } = programme;
  const states: TileItem[] = [{ kind: 'boiler' }];
  const water = hotWater(adapter);
  const target = isActive ? temperatureReading(targetValue, 'Поддерживается в теплоносителе с ПЗА') : manualWarning();
  if (outdoorValue === undefined) {
    const targets = isActive ? [target, ...water] : [target];
    return { hasModes: false, readings: [warning('noSensor')], states, targets };
  }
  const outdoor = temperatureReading(outdoorValue, 'На улице');
  const coolant = temperatureReading(adapter.coolantTemperature, 'В теплоносителе');
  return { hasModes: false, readings: [outdoor, coolant, ...water], states, targets: [target] };
}
