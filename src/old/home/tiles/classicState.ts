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

const lost = 255;
const held = 'Поддерживается';
const heldInCoolant = 'Поддерживается в теплоносителе с ПЗА';

const measured = (value: number | undefined, label: string) => reading(value, label, translate('No t°'));
const manual = () => warning('manual', 'Ручной режим');
const noSensor = (isPlural = false): TileItem => ({
  kind: 'warning',
  text: translate(isPlural ? 'Датчики не настроены' : 'Датчик не настроен'),
});

/** The tile's content for an older heating programme. `heater` is the latest record of its heater. */
export function classicState(programme: HeatingProgrammeRecord, heater: ObjectRecord | undefined): TileState {
  const { sensorValue: sensor } = programme;
  if (!heater) {
    const readings = sensor === undefined ? [] : [measured(sensor, 'Сейчас')];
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
  const isLost = outputCode(relay) === lost;
  const sign = flame('boiler', relayHeats(programme, relay));
  if (sensor === undefined) {
    if (isLost) state.states.push(warning('relayAndSensorLost', 'Реле не на связи', 'Датчик не настроен'));
    else state.states.push(isActive ? warning('relayEmergency', 'Аварийный режим') : manual(), sign);
    return state;
  }
  state.readings.push(measured(sensor, 'Сейчас'));
  if (isLost) state.states.push(warning('relayLost'));
  else if (!isActive) state.states.push(manual());
  else return { ...state, hasModes: true, states: [sign], targets: [measured(targetValue, held)] };
  return state;
}

function withoutBoiler(sensor: number | undefined, link: 'lost' | 'noBoiler'): TileState {
  const [alone, both, title] =
    link === 'lost'
      ? (['adapterLost', 'adapterAndSensorLost', 'Адаптер не на связи'] as const)
      : (['noBoiler', 'noBoilerNorSensor', 'Нет котла'] as const);
  if (sensor === undefined) return { ...emptyState(), states: [warning(both, title, 'Датчик не настроен')] };
  return { ...emptyState(), readings: [measured(sensor, 'Сейчас')], states: [warning(alone)] };
}

const hotWater = ({ hotWaterTemperature: value }: BoilerAdapterRecord) =>
  value === undefined ? [] : [measured(value, 'ГВС')];

/** For a boiler that follows the programme's temperature. */
function adapterState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { sensorValue: sensor, isActive, targetValue = 0 } = programme;
  const hasSensor = sensor !== undefined;
  const readings = hasSensor ? [measured(sensor, 'Сейчас')] : [];
  if (adapterLink(adapter) === 'fault')
    return { ...emptyState(), readings, states: [boilerFault(adapter), ...(hasSensor ? [] : [noSensor()])] };
  return {
    hasModes: hasSensor && !!isActive,
    readings: hasSensor ? [...readings, ...hotWater(adapter)] : [warning('noSensor')],
    states: [{ kind: 'boiler' }],
    targets: [isActive ? measured(targetValue, held) : manual()],
  };
}

/** For a boiler that follows the weather, and possibly the temperature of a room. */
function curveState(programme: HeatingProgrammeRecord, adapter: BoilerAdapterRecord): TileState {
  const { sensorValue: sensor, outdoorValue: outdoor, isActive, targetValue = 0 } = programme;
  const { coolantTemperature: coolant } = adapter;
  const hasRoom = adapter.auxSensor === 1;
  const water = hotWater(adapter);
  const outside = outdoor === undefined ? [] : [measured(outdoor, 'На улице')];
  const isComplete = outdoor !== undefined && (!hasRoom || sensor !== undefined);

  if (adapterLink(adapter) === 'fault') {
    const room = hasRoom && sensor !== undefined ? [measured(sensor, 'В помещении огр. ПЗА')] : [];
    const fault = boilerFault(adapter);
    const isPlural = hasRoom && outdoor === undefined && sensor === undefined;
    return {
      hasModes: false,
      readings: [...outside, ...room],
      states: isComplete ? [fault] : [fault, noSensor(isPlural)],
      targets: isComplete ? [measured(coolant, 'В теплоносителе'), ...water] : [],
    };
  }

  const states: TileItem[] = [{ kind: 'boiler' }];
  if (hasRoom && !isComplete)
    return {
      hasModes: false,
      readings: [warning('noSensors')],
      states,
      targets: [measured(targetValue, 'Поддерживается в теплоносителе'), ...water],
    };
  if (hasRoom) {
    const readings = [...outside, measured(sensor, 'В помещении')];
    return isActive
      ? { hasModes: true, readings, states, targets: [measured(targetValue, 'В воздухе огр. ПЗА'), ...water] }
      : { hasModes: false, readings: [...readings, ...water], states, targets: [manual()] };
  }
  const target = isActive ? measured(targetValue, heldInCoolant) : manual();
  return isComplete
    ? {
        hasModes: false,
        readings: [...outside, measured(coolant, 'В теплоносителе'), ...water],
        states,
        targets: [target],
      }
    : { hasModes: false, readings: [warning('noSensor')], states, targets: isActive ? [target, ...water] : [target] };
}
