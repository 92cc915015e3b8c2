import { relayHeats } from '../../../controls/old/relay';
import { outputCode } from '../../../core/model/old/outputCode';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import type { HeatingProgrammeRecord } from '../../../core/model/old/records/programmes';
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

const offlineOutput = 255;
const targetLabel = 'Поддерживается';

const temperatureReading = (value: number | undefined, label: string) => reading(value, label, translate('No t°'));
const manualWarning = () => warning('manual', 'Ручной режим');
const noSensor = (isPlural = false): TileItem => ({
  kind: 'warning',
  text: translate(isPlural ? 'Датчики не настроены' : 'Датчик не настроен'),
});
const boilerIcons: TileItem = { kind: 'boiler' };

/** A reading, or none if the value is unknown. */
const knownReading = (value: number | undefined, label: string): TileItem[] =>
  value === undefined ? [] : [temperatureReading(value, label)];
const roomReading = ({ sensorValue }: HeatingProgrammeRecord) => knownReading(sensorValue, 'Сейчас');
const hotWater = ({ hotWaterTemperature }: BoilerAdapterRecord) => knownReading(hotWaterTemperature, 'ГВС');

/** The tile's content for an older heating programme. `heater` is the latest record of its heater. */
export function classicState(programme: HeatingProgrammeRecord, heater: ObjectRecord | undefined): TileState {
  if (!heater) return withoutModes(roomReading(programme), [warning('notSetUp')]);
  if (!(heater instanceof BoilerAdapterRecord)) return relayState(programme, heater);
  const link = adapterLink(heater);
  if (link === 'lost' || link === 'noBoiler') return withoutBoiler(programme, link);
  return heater.weatherCurve === 1 ? curveState(programme, heater) : adapterState(programme, heater);
}

function relayState(programme: HeatingProgrammeRecord, relay: ObjectRecord): TileState {
  const { sensorValue, isActive, targetValue = 0 } = programme;
  const isLost = outputCode(relay) === offlineOutput;
  const flameItem = flame('boiler', relayHeats(programme, relay));
  if (sensorValue === undefined) {
    if (isLost) return withoutModes([warning('relayAndSensorLost', 'Реле не на связи', 'Датчик не настроен')]);
    return withoutModes([isActive ? warning('relayEmergency', 'Аварийный режим') : manualWarning(), flameItem]);
  }
  const room = roomReading(programme);
  if (isLost) return withoutModes(room, [warning('relayLost')]);
  if (!isActive) return withoutModes(room, [manualWarning()]);
  return withModes(room, [flameItem], [temperatureReading(targetValue, targetLabel)]);
}

function withoutBoiler(programme: HeatingProgrammeRecord, link: 'lost' | 'noBoiler'): TileState {
  if (programme.sensorValue !== undefined)
    return withoutModes(roomReading(programme), [warning(link === 'lost' ? 'adapterLost' : 'noBoiler')]);
  return withoutModes([
    link === 'lost'
      ? warning('adapterAndSensorLost', 'Адаптер не на связи', 'Датчик не настроен')
      : warning('noBoilerNorSensor', 'Нет котла', 'Датчик не настроен'),
  ]);
}

/** For a boiler that follows the programme's temperature. */
function adapterState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { sensorValue, isActive, targetValue = 0 } = programme;
  const hasSensor = sensorValue !== undefined;
  const room = roomReading(programme);
  if (adapterLink(adapter) === 'fault')
    return withoutModes(room, hasSensor ? [boilerFault(adapter)] : [boilerFault(adapter), noSensor()]);
  const target = isActive ? temperatureReading(targetValue, targetLabel) : manualWarning();
  if (!hasSensor) return withoutModes([warning('noSensor')], [boilerIcons], [target]);
  return { hasModes: !!isActive, lines: [[...room, ...hotWater(adapter)], [boilerIcons], [target]] };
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
  const outdoor = knownReading(outdoorValue, 'На улице');
  const room = hasRoomSensor ? knownReading(sensorValue, 'В помещении огр. ПЗА') : [];
  const readings = [...outdoor, ...room];
  const missingSensors = (hasRoomSensor ? 2 : 1) - readings.length;
  if (missingSensors) return withoutModes(readings, [boilerFault(adapter), noSensor(missingSensors > 1)]);
  const coolant = temperatureReading(adapter.coolantTemperature, 'В теплоносителе');
  return withoutModes(readings, [boilerFault(adapter)], [coolant, ...hotWater(adapter)]);
}

function roomCurveState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { sensorValue, outdoorValue, isActive, targetValue = 0 } = programme;
  const water = hotWater(adapter);
  if (sensorValue === undefined || outdoorValue === undefined) {
    const target = temperatureReading(targetValue, 'Поддерживается в теплоносителе');
    return withoutModes([warning('noSensors')], [boilerIcons], [target, ...water]);
  }
  const readings = [temperatureReading(outdoorValue, 'На улице'), temperatureReading(sensorValue, 'В помещении')];
  if (!isActive) return withoutModes([...readings, ...water], [boilerIcons], [manualWarning()]);
  return withModes(readings, [boilerIcons], [temperatureReading(targetValue, 'В воздухе огр. ПЗА'), ...water]);
}

function weatherCurveState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { outdoorValue, isActive, targetValue = 0 } = programme;
  const water = hotWater(adapter);
  const target = isActive ? temperatureReading(targetValue, 'Поддерживается в теплоносителе с ПЗА') : manualWarning();
  if (outdoorValue === undefined)
    return withoutModes([warning('noSensor')], [boilerIcons], isActive ? [target, ...water] : [target]);
  const outdoor = temperatureReading(outdoorValue, 'На улице');
  const coolant = temperatureReading(adapter.coolantTemperature, 'В теплоносителе');
  return withoutModes([outdoor, coolant, ...water], [boilerIcons], [target]);
}
