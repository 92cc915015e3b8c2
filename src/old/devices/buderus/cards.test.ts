/*
 * Checks the texts that stateCards gives for small made-up states, with the Russian texts loaded
 * before the first test. The helpers parse a device record from a type code and a state, build its
 * cards and turn their lines into records by label. The cases centre on numbers that are a
 * temperature in one line and a code in another, and on the cards that a control unit leaves out.
 */
import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { stateCards } from './cards';

beforeAll(() => loadTexts('ru', memoryPlatform().readAsset));

const cardsOf = (type: number, state: JsonMap) =>
  stateCards(parseObjectRecord({ id: 1, cloud_type: type, state })).map(({ title, values }) => ({
    title,
    values: Object.fromEntries(values.map(({ label, value }) => [label, value])),
  }));
/**
 * Merges the cards into one record, so a label that stands on several cards keeps the value of the
 * last.
 */
const valuesOf = (type: number, state: JsonMap) =>
  Object.assign({}, ...cardsOf(type, state).map(({ values }) => values)) as Record<string, string>;

// Equal numbers are put into lines with different formats: 110 is a supply setpoint but a missing
// sensor in a room, and 255 is a threshold but no flue gas temperature. The runtime 90,061 is 25 ×
// 3600 + 61 seconds, hence "25:01:01".
test.each<[string, number, JsonMap, Record<string, string>]>([
  [
    'a circuit',
    1494,
    {
      flags_2: { day: 1, summer: false, pause: true },
      room_temperature: { setpoint_celsius: 43, actual_celsius: 110 },
      supply_temperature: { setpoint_celsius: 110 },
      pump_state: 50,
    },
    {
      'Заданная комнатная температура': '21.5 °C',
      'Фактическая комнатная температура': 'Нет датчика',
      'Заданная температура подачи': '110 °C',
      'Фактическая температура подачи': '--',
      'Рабочие значения 1': '--',
      'Рабочие значения 2': 'День\nПауза',
      'Состояние насоса': 'Неизвестно (50)',
    },
  ],
  [
    'a boiler',
    1491,
    {
      burner: { first_burner_runtime_raw: 90_061, second_burner_runtime_raw: -1, on_temperature_celsius: 255 },
      flue_gas: { temperature_celsius: 255, maximum_temperature_celsius: 255 },
    },
    {
      'Время наработки 1-й горелки': '25:01:01',
      'Время наработки 2-й горелки': '--',
      'Температура включения горелки': '255 °C',
      'Температура дымовых газов': '--',
      'Максимальная температура дымовых газов': '255 °C',
    },
  ],
  [
    'hot water',
    1492,
    { temperature: { setpoint_celsius: 127, actual_celsius: 127 } },
    { 'Заданная температура ГВС': '127 °C', 'Фактическая температура ГВС': '--' },
  ],
  [
    'a cascade',
    1493,
    {
      fm458_status: { invalid_boiler_combination_1: true, invalid_boiler_combination_2: true },
      boilers: { boiler_3: { supply_temperature_celsius: 127 } },
    },
    { 'Биты состояния FM458': 'Неверная комбинация типов котлов', 'Температура подачи котла 3': 'Датчик дефектен' },
  ],
])('%s shows no code as a temperature, and no temperature as a code', (_, type, state, values) => {
  // toMatchObject ignores the other lines, so a case names just those it is about.
  expect(valuesOf(type, state)).toMatchObject(values);
});

test('a control unit shows only the parts that report: its adapter, its slots and its first circuit', () => {
  const titles = (state: JsonMap) => cardsOf(1490, state).map(({ title }) => title);
  expect(titles({})).toEqual([]);
  // Empty maps are enough for both cards, since the presence of a map counts and not its content.
  // The 2 in the title comes from the key circuit_2.
  expect(titles({ adapter: {}, heating_circuits_state: { circuit_2: {} } })).toEqual([
    'Состояние адаптера',
    'Состояние отопительного контура 2',
  ]);
  const unit = {
    version: { integer_part: 4, fractional_part: 12 },
    outdoor_temperature_celsius: -4.5,
    slot_modules: { slot_1: 20, slot_a: 22 },
    slot_errors: { slot_a: 9 },
    installation_supply_temperature_setpoint_celsius: 110,
  };
  expect(valuesOf(1490, { buderus_system: unit })).toMatchObject({
    Версия: '4.12',
    'Наружная температура': '-4.5 °C',
    'Модуль в слоте 1': 'Неизвестно (20)',
    'Модуль в слоте A': 'FM458',
    'Ошибка в слоте A': 'Неизвестная ошибка (9)',
    'Заданная температура подачи установки': '110 °C',
  });
});
