import { beforeAll, expect, test } from 'vitest';
import type { Json, JsonMap } from '../../../core/json/json';
import { controlDeviceOf, parseObjectRecord } from '../../../core/model/old/records/parse';
import type { HeatingProgrammeRecord } from '../../../core/model/old/records/programmes';
import { setTexts } from '../../../core/texts/translate';
import { circuitState } from './circuitState';
import { classicState } from './classicState';
import type { TileItem, TileState } from './tileState';

// Without translations, each key is shown as it is.
beforeAll(() => setTexts('ru', {}));

/** A lit flame is a capital letter. */
function write(item: TileItem): string {
  if (item.kind === 'reading') return `${item.value} ${item.label}`;
  if (item.kind === 'boiler') return 'boiler';
  if (item.kind !== 'flame') return item.text.replace('\n', '. ');
  const letter = item.icon.includes('prog') ? 'p' : 'f';
  return item.isLit ? letter.toUpperCase() : letter;
}

/** The lines of a tile as texts; if it has modes, there is a first line for them. */
const linesOf = ({ hasModes, lines }: TileState) => [
  ...(hasModes ? ['modes'] : []),
  ...lines.filter((items) => items.length).map((items) => items.map(write).join(' | ')),
];

const sensor = { sensor_temperature: { state: { value: { val: 21.3 } } } };
const street = { sensor_environment: { state: { value: { val: 5.5 } } } };
const relay = (val: number) => ({ id: 7, cloud_type: 7041, state: { state: { val } } });
const boiler = (more: JsonMap = {}, link = 5): JsonMap => ({
  id: 8,
  cloud_type: 3,
  lk: { state: link },
  state: { flame: 1, channel_1: 1, heat_water: 0, coolant_temperature: 60, hot_water_supply_temperature: 50 },
  error_description: { code: 'E01' },
  ...more,
});
const curve = { config: { pza: 1 } };
const withRoom = { config: { pza: 1, aux_sensor: 1 } };
const off = { flags: { active: false } };

test.each<[string, Json, JsonMap, string[]]>([
  ['nothing to heat with', null, sensor, ['21.3° Сейчас', 'Не настроена']],
  ['a lost relay, no sensor', relay(255), {}, ['Реле не на связи. Датчик не настроен']],
  ['a lost relay', relay(255), sensor, ['21.3° Сейчас', 'Реле не на связи']],
  ['a relay by hand', relay(30), { ...sensor, ...off }, ['21.3° Сейчас', 'Ручной режим']],
  ['a relay that is on', relay(31), sensor, ['modes', '21.3° Сейчас', 'F', '22.0° Поддерживается']],
  [
    'an inverted relay',
    relay(31),
    { ...sensor, flags: { active: true, inversion_of_control: 1 } },
    ['modes', '21.3° Сейчас', 'f', '22.0° Поддерживается'],
  ],
  ['a relay without sensor', relay(30), {}, ['Аварийный режим | f']],
  ['a relay without sensor, by hand', relay(30), off, ['Ручной режим | f']],

  ['a lost adapter, no sensor', boiler({}, 255), {}, ['Адаптер не на связи. Датчик не настроен']],
  ['a lost adapter', boiler(curve, 255), sensor, ['21.3° Сейчас', 'Адаптер не на связи']],
  ['no boiler, no sensor', boiler(curve, 11), {}, ['Нет котла. Датчик не настроен']],
  ['no boiler', boiler({}, 11), sensor, ['21.3° Сейчас', 'Нет котла']],
  ['a fault', boiler({}, 254), sensor, ['21.3° Сейчас', 'Ошибка котла: E01']],
  ['a fault, no sensor', boiler({}, 254), {}, ['Ошибка котла: E01 | Датчик не настроен']],
  ['a boiler', boiler(), sensor, ['modes', '21.3° Сейчас | 50.0° ГВС', 'boiler', '22.0° Поддерживается']],
  ['a boiler by hand', boiler(), { ...sensor, ...off }, ['21.3° Сейчас | 50.0° ГВС', 'boiler', 'Ручной режим']],
  ['a boiler without sensor', boiler(), {}, ['Аварийный режим', 'boiler', '22.0° Поддерживается']],
  ['a boiler without sensor, by hand', boiler(), off, ['Аварийный режим', 'boiler', 'Ручной режим']],

  [
    'the weather, no sensor',
    boiler(curve),
    {},
    ['Аварийный режим', 'boiler', '22.0° Поддерживается в теплоносителе с ПЗА | 50.0° ГВС'],
  ],
  ['the weather, no sensor, by hand', boiler(curve), off, ['Аварийный режим', 'boiler', 'Ручной режим']],
  [
    'the weather',
    boiler({ ...curve, state: { coolant_temperature: 32767 } }),
    street,
    ['5.5° На улице | No t° В теплоносителе', 'boiler', '22.0° Поддерживается в теплоносителе с ПЗА'],
  ],
  [
    'the weather by hand',
    boiler(curve),
    { ...street, ...off },
    ['5.5° На улице | 60.0° В теплоносителе | 50.0° ГВС', 'boiler', 'Ручной режим'],
  ],
  [
    'weather and room',
    boiler(withRoom),
    { ...street, ...sensor },
    ['modes', '5.5° На улице | 21.3° В помещении', 'boiler', '22.0° В воздухе огр. ПЗА | 50.0° ГВС'],
  ],
  [
    'weather and room by hand',
    boiler(withRoom),
    { ...street, ...sensor, ...off },
    ['5.5° На улице | 21.3° В помещении | 50.0° ГВС', 'boiler', 'Ручной режим'],
  ],
  [
    'weather and room, a sensor missing',
    boiler(withRoom),
    { ...street, ...off },
    ['Аварийный режим', 'boiler', '22.0° Поддерживается в теплоносителе | 50.0° ГВС'],
  ],

  ['a fault, both missing', boiler(withRoom, 254), {}, ['Ошибка котла: E01 | Датчики не настроены']],
  [
    'a fault, no street',
    boiler(withRoom, 254),
    sensor,
    ['21.3° В помещении огр. ПЗА', 'Ошибка котла: E01 | Датчик не настроен'],
  ],
  ['a fault, no room', boiler(withRoom, 254), street, ['5.5° На улице', 'Ошибка котла: E01 | Датчик не настроен']],
  [
    'a fault with weather and room',
    boiler(withRoom, 254),
    { ...street, ...sensor },
    ['5.5° На улице | 21.3° В помещении огр. ПЗА', 'Ошибка котла: E01', '60.0° В теплоносителе | 50.0° ГВС'],
  ],
  ['a fault, the weather unknown', boiler(curve, 254), sensor, ['Ошибка котла: E01 | Датчик не настроен']],
  [
    'a fault with the weather',
    boiler(curve, 254),
    street,
    ['5.5° На улице', 'Ошибка котла: E01', '60.0° В теплоносителе | 50.0° ГВС'],
  ],
])('an older programme with %s', (_, heater, config, expected) => {
  const json = {
    cloud_type: 32770,
    config: { flags: { active: true }, pau_therm_value: 22, boil_device: heater, ...config },
  };
  const programme = parseObjectRecord(json as JsonMap) as HeatingProgrammeRecord;
  expect(linesOf(classicState(programme, controlDeviceOf(programme)))).toEqual(expected);
});

const [room, ofAll, boilerCircuit, mixing, direct, hotWater] = [32775, 32776, 32777, 32778, 32780, 32781];
const air = { conf_comfort: { aim_stuff: 1 } };
const byCurve = { conf_comfort: { aim_stuff: 0, setpoint_type: 1 } };
const onRequest = { auto_mode_conf: { control_mode: 1 } };
const isOff = { flags: { enable: false } };
const byRelay = { boil_device: relay(31) };
const byBoiler = { boil_device: boiler() };
const free = { boil_device: 254 };
const request = 'работа только по запросу тепла';

test.each<[kind: number, string, config: JsonMap, expected: string[], state?: JsonMap]>([
  [ofAll, 'of all circuits', { wrapper_global_control_state: {} }, ['modes']],

  [room, 'without heater', {}, ['Не настроена']],
  [room, 'with a relay', byRelay, ['modes', '22.5° Сейчас в воздухе', 'F', '23.0° Цель']],
  [
    room,
    'with a boiler',
    byBoiler,
    ['modes', '22.5° Сейчас в воздухе', 'boiler', '23.0° Цель по ПЗА в теплоносителе | 50.0° ГВС'],
  ],
  [
    room,
    'with a boiler as thermostat',
    { ...byBoiler, conf_comfort: { tune: 5 } },
    ['modes', '22.5° Сейчас в воздухе', 'boiler', '23.0° Цель | 50.0° ГВС'],
  ],
  [
    room,
    'with a boiler at fault',
    { boil_device: boiler({}, 254) },
    ['modes', '22.5° Сейчас в воздухе', 'Ошибка котла: E01', '23.0° Цель по ПЗА в теплоносителе | 50.0° ГВС'],
  ],

  [boilerCircuit, 'that is off', isOff, ['modes', 'Контур отключен']],
  [boilerCircuit, 'on request, off', { ...isOff, ...onRequest }, ['Контур отключен', request]],
  [boilerCircuit, 'on request', onRequest, ['23.0° Цель | 41.5° Сейчас в теплоносителе', request]],
  [boilerCircuit, 'on request, without a value', onRequest, [request], {}],
  [boilerCircuit, 'in summer', { mode: 0 }, ['modes', 'Отопление отключено']],
  [boilerCircuit, 'without heater', {}, ['Не настроена']],
  [
    boilerCircuit,
    'with a boiler by the weather',
    { ...byBoiler, ...byCurve },
    ['modes', '41.5° Сейчас в теплоносителе', 'boiler', '23.0° Цель по ПЗА в теплоносителе | 50.0° ГВС'],
  ],
  [
    boilerCircuit,
    'with a boiler',
    { ...byBoiler, ...air },
    ['modes', '22.5° Сейчас в воздухе', 'boiler', '23.0° Цель | 50.0° ГВС'],
  ],
  [boilerCircuit, 'with nothing to control', free, ['23.0° Цель | 41.5° Сейчас в теплоносителе']],
  [
    boilerCircuit,
    'with a modulated heater',
    { boil_device: { id: 9, cloud_type: 1480, state: { output: 40 } } },
    ['modes', '41.5° Сейчас в теплоносителе', '40% Выход', '23.0° Цель'],
  ],
  [boilerCircuit, 'with a relay', byRelay, ['modes', '41.5° Сейчас в теплоносителе', 'F', '23.0° Цель']],

  [mixing, 'that is off', isOff, ['modes', 'Контур отключен']],
  [mixing, 'without a drive', { pump_device: relay(31) }, ['Не настроена']],
  [direct, 'without a pump', { ...byRelay, control_devices_settings: { control_type: 0 } }, ['Не настроена']],
  [direct, 'with a valve', { ...byRelay, ...air }, ['modes', '22.5° Сейчас в воздухе', 'P', '23.0° Цель']],
  [mixing, 'on request', { ...byRelay, ...onRequest }, ['23.0° Цель | 41.5° Сейчас в теплоносителе', request]],
  [mixing, 'with nothing to control', free, ['23.0° Цель | 41.5° Сейчас в теплоносителе']],
  [
    mixing,
    'with nothing to control, by modes',
    { ...free, auto_mode_conf: { control_mode: 0 } },
    ['modes', '23.0° Цель', 'P', '41.5° Сейчас в теплоносителе'],
  ],
  [mixing, 'that rests', { ...byRelay, mode: 7 }, ['modes', 'Отопление отключено']],
  [
    mixing,
    'by the weather',
    { ...byRelay, ...byCurve },
    ['modes', '41.5° Сейчас в теплоносителе | 5.5° Сейчас на улице', 'P', '23.0° Цель'],
  ],
  [hotWater, 'of a tank', byRelay, ['modes', '41.5° Сейчас в бойлере', 'P', '23.0° Цель']],
  [mixing, 'by the week, in summer', { ...byRelay, mode: 5 }, ['modes', 'Отопление отключено'], { mode_effective: 0 }],
])('programme %i %s', (cloud_type, _, config, expected, state) => {
  const values = { value: 23, aim_value: 41.5, air_value: 22.5, out_value: 5.5, mode_effective: 3 };
  const json: JsonMap = {
    cloud_type,
    system_info_dev: 0x40,
    config: { mode: 3, ...config },
    state: state ?? { ...values, status: { heating: true } },
  };
  expect(linesOf(circuitState(parseObjectRecord(json)))).toEqual(expected);
});
