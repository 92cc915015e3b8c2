/*
 * Describes, as plain data, which cards the parts of a Buderus installation show and how each
 * reported value becomes text. cardPlans leads from a part's type code to its plans, and each line
 * of a plan names a dotted path and a way to write what is found there. The plans read nothing
 * themselves: cards.ts walks them, looks up the paths and translates the titles and labels. The
 * lines of circuits and of a cascade's boilers are exported separately, because cards.ts also
 * applies them to maps that it finds inside a larger state.
 */
import type { Json } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { buderusModules } from '../../../core/model/buderusModules';
import {
  amount,
  degrees,
  degreesBut,
  exact,
  type Format,
  halfDegrees,
  type Names,
  named,
  percent,
  runtime,
  sensed,
  sensedByBoiler,
  sensedOrNone,
} from './formats';

/**
 * Leads from a flag's key in the device's map to the text shown when the flag is set. The names
 * appear in the order of the keys here, not in the order the device reports them, and flags with
 * equal texts show that text once.
 */
export type Flags = Readonly<Record<string, string>>;
/**
 * Receives the map at the path, or undefined if there is none, and writes the whole of it. A
 * result of undefined shows as "--".
 */
type Writer = (value: Json | undefined) => string | undefined;

/** A line of a card: the value at `path`, or the names of the flags set there. `part` fills the label's "{}". */
export type CardLine = readonly [label: string, path: string, format: Format | Flags | Writer, part?: string];

/**
 * With a section, the paths of the lines start inside that map; without one, they start at the
 * device's state. A plan without a section gives a card even when the device reports none of its
 * values.
 */
export interface CardPlan {
  title: string;
  /**
   * Shown in this order. A line whose value is missing isn't dropped but shows "--", so a card
   * keeps its height and order whatever the device reports.
   */
  lines: readonly CardLine[];
  /** The map that holds the lines' paths. The card is left out while the device doesn't report it. */
  section?: string;
}

/**
 * The endings of the keys slot_1 to slot_4 and slot_a. They must stay in lower case to match the
 * paths; the plans put them in upper case for the label, so the last one reads "A".
 */
const slots = ['1', '2', '3', '4', 'a'];

/**
 * The modules are spread last, so an entry for 0 or 1 in buderusModules would replace the text
 * given here. A code found in neither place is shown with its number: 20 gives "Неизвестно (20)".
 */
const slotModules: Names = { 0: 'Дефектен', 1: 'Свободно', ...buderusModules };

/**
 * Codes outside this table get the text that the plan passes to named, not the usual one for
 * unknown codes: 9 gives "Неизвестная ошибка (9)".
 */
const slotErrors: Names = {
  0: 'Нет ошибки',
  1: 'Неизвестный модуль',
  2: 'Ошибка CAN-адреса',
  3: 'Ошибка ЗАДАН./ФАКТ.',
  4: 'Нет ответа',
  5: 'Ручной режим',
};

/**
 * The codes have gaps, and one within a gap isn't rounded to a neighbour: 2 gives "Неизвестно
 * (2)". Here 127 is a state of the link, unlike the 127 that temperatures use for a sensor.
 */
const boilerLink: Names = { 0: 'После запуска блока', 1: 'Связь есть', 127: 'Нет связи' };
/**
 * Codes 0 and 1 share one text on purpose of display, while 3 and 255 keep two kinds of lost
 * connection apart. The line `state` uses the table for both stages and cascades.
 */
const installationStates: Names = { 0: 'Норма', 1: 'Норма', 2: 'Ошибка', 3: 'Нет связи по CAN шине', 255: 'Нет связи' };
/**
 * Belongs to the number at burner.state. The similar path burner.status holds a map of flags,
 * whose texts stand in the boiler's plan.
 */
const burnerStates: Names = { 0: 'Горелка выкл.', 1: '1-я горелка вкл.', 2: '2-я горелка вкл.' };

/**
 * Names the number at boiler_power_permission_calculation_source in the cascade's plan. A code
 * past the end of the table is still shown: 13 gives "Неизвестно (13)".
 */
const powerSources: Names = {
  0: 'Выкл.',
  1: 'Защита от замерзания',
  2: 'Управление мощностью',
  3: 'Функция пуска',
  4: 'Понижение',
  5: 'Модуляция',
  6: 'Горелка вкл.',
  7: '2-я ступень вкл.',
  8: 'Максимум',
  9: 'Горелка выкл.',
  10: '2-я ступень выкл.',
  11: 'Слишком тепло',
  12: 'Выравнивание',
};

/**
 * Joins the two integers of a version map as text, so 4 and 12 give "4.12". As a number, 4.10
 * would lose its last digit and look like 4.1.
 */
function versionText(version: Json | undefined): string | undefined {
  const [whole, rest] = ['integer_part', 'fractional_part'].map((key) => readJsonPath([key], version, 'integer'));
  // The parts are compared with undefined because 0 is a valid part: 4 and 0 give "4.0". If either
  // part is missing, the line shows "--" rather than half a version.
  return whole === undefined || rest === undefined ? undefined : `${whole}.${rest}`;
}

/**
 * Each of these plans has a section, so a control unit that reports neither map gets none of them,
 * and the three on buderus_system come and go together. `exact` keeps fractions, as in "-4.5 °C".
 * Setpoints are written by degrees, where 110 is a temperature; measured values use sensed or
 * sensedOrNone, where 110 and 127 stand for a sensor's state. The card of the first heating
 * circuit isn't planned here, since its key varies: cards.ts adds it after these.
 */
const controlUnit: readonly CardPlan[] = [
  {
    title: 'Состояние адаптера',
    section: 'adapter',
    lines: [['Состояние связи с котлом', 'boiler_connection_status', named(boilerLink)]],
  },
  {
    title: 'Версия и наружная температура',
    section: 'buderus_system',
    lines: [
      ['Версия', 'version', versionText],
      ['Наружная температура', 'outdoor_temperature_celsius', exact(sensedOrNone)],
      ['Сглаженная наружная температура', 'smoothed_outdoor_temperature_celsius', exact(degrees)],
    ],
  },
  {
    title: 'Модули в слотах',
    section: 'buderus_system',
    lines: slots.map((slot): CardLine => [
      'Модуль в слоте {}',
      `slot_modules.slot_${slot}`,
      named(slotModules),
      slot.toUpperCase(),
    ]),
  },
  {
    title: 'Ошибки слотов и температура установки',
    section: 'buderus_system',
    lines: [
      ...slots.map((slot): CardLine => [
        'Ошибка в слоте {}',
        `slot_errors.slot_${slot}`,
        named(slotErrors, 'Неизвестная ошибка ({})'),
        slot.toUpperCase(),
      ]),
      ['Заданная температура подачи установки', 'installation_supply_temperature_setpoint_celsius', exact(degrees)],
      ['Фактическая температура подачи установки', 'installation_supply_temperature_actual_celsius', exact(sensed)],
      ['Фактическая температура прибора управления', 'control_unit_temperature_actual_celsius', exact(sensed)],
    ],
  },
];

/**
 * The three points of a heating curve, for the circuits and the boiler alike. Both report them in
 * a map named heating_curve, so the paths fit wherever the source is the part's own state.
 */
const curve = (format: Format): CardLine[] => [
  ['Отопительная кривая +10 °C', 'heating_curve.plus_10_celsius', format],
  ['Отопительная кривая 0 °C', 'heating_curve.zero_celsius', format],
  ['Отопительная кривая -10 °C', 'heating_curve.minus_10_celsius', format],
];

/**
 * Serves two sources: the state of a circuit that is a device of its own, and a circuit's map
 * inside a control unit's state. The paths must therefore start at the circuit itself. The room's
 * setpoint comes in half degrees, so 43 shows as "21.5 °C", but the room's actual temperature is
 * not halved. The pump knows just 0 and 100; a value between them, such as 50, shows as
 * "Неизвестно (50)" and not as a percentage.
 */
export const circuitLines: readonly CardLine[] = [
  [
    'Рабочие значения 1',
    'flags_1',
    {
      off_optimization: 'Оптимизация отключения',
      on_optimization: 'Оптимизация включения',
      auto: 'Автоматика',
      dhw_priority: 'Приоритет ГВС',
      screed_drying: 'Сушка стяжки',
      vacation: 'Каникулы',
      frost_protection: 'Защита от замерзания',
      manual_mode: 'Ручной режим',
    },
  ],
  [
    'Рабочие значения 2',
    'flags_2',
    {
      summer: 'Лето',
      day: 'День',
      no_fb_connection: 'Нет связи с FB',
      fb_faulty: 'FB неисправен',
      supply_sensor_error: 'Ошибка датчика подачи',
      maximum_supply: 'Максимальная подача',
      external_input_fault: 'Неисправность внешнего входа',
      pause: 'Пауза',
    },
  ],
  ['Заданная температура подачи', 'supply_temperature.setpoint_celsius', degrees],
  ['Фактическая температура подачи', 'supply_temperature.actual_celsius', sensed],
  ['Заданная комнатная температура', 'room_temperature.setpoint_celsius', halfDegrees],
  ['Фактическая комнатная температура', 'room_temperature.actual_celsius', sensed],
  ['Состояние насоса', 'pump_state', named({ 0: 'Выкл.', 100: 'Вкл.' })],
  ['Сигнал на смесителе', 'mixer_signal_percent', percent],
  ...curve(degrees),
];

/**
 * The codes 110 and 127 have no special meaning here, so a supply temperature of 110 is shown as
 * "110 °C". The value 255 means "no value" for the flue gas and the additional sensor alone; for
 * the maximum flue gas temperature and the burner's thresholds it is a temperature. Choose between
 * degrees and degreesBut line by line. The actual supply temperature stands on two cards under one
 * label, read from actual_celsius and actual_2_celsius. A plan without a section is never left
 * out, so a boiler gets all of these cards.
 */
const boiler: readonly CardPlan[] = [
  {
    title: 'Температуры подачи и горелка',
    lines: [
      ['Заданная температура подачи котла', 'supply_temperature.setpoint_celsius', degrees],
      ['Фактическая температура подачи котла', 'supply_temperature.actual_celsius', degrees],
      ['Температура включения горелки', 'burner.on_temperature_celsius', degrees],
      ['Температура выключения горелки', 'burner.off_temperature_celsius', degrees],
      ['Горелка', 'burner.state', named(burnerStates)],
      ['Температура дымовых газов', 'flue_gas.temperature_celsius', degreesBut(255)],
      ['Положение исполнительного элемента модуля горелки', 'burner.module_actuator_position_percent', percent],
      ['Фактическая модуляция горелки', 'burner.actual_modulation_percent', percent],
    ],
  },
  {
    title: 'Наработка и запуски горелок',
    lines: [
      ['Время наработки 1-й горелки', 'burner.first_burner_runtime_raw', runtime],
      ['Время наработки 2-й горелки', 'burner.second_burner_runtime_raw', runtime],
      ['Количество запусков 1-й горелки', 'burner.first_burner_raraz_count_raw', amount()],
      ['Количество запусков 2-й горелки', 'burner.second_burner_raraz_count_raw', amount()],
    ],
  },
  {
    title: 'Насосы, клапаны и дополнительные температуры',
    lines: [
      ['Состояние насоса котла', 'pump.boiler_pump_state_percent', percent],
      [
        'Максимальное управление клапаном отопительного контура',
        'valves.heating_circuit_valve_max_control_percent',
        percent,
      ],
      ['Собственный клапан котла', 'valves.boiler_own_valve_percent', percent],
      ['Заданная температура обратки котла', 'return_temperature.boiler_return_temperature_setpoint_celsius', degrees],
      ['Фактическая температура подачи котла', 'supply_temperature.actual_2_celsius', degrees],
      [
        'Фактическая температура дополнительного датчика',
        'additional_sensor_temperature_actual_celsius',
        degreesBut(255),
      ],
      ['Максимальная температура дымовых газов', 'flue_gas.maximum_temperature_celsius', degrees],
      ['Заданная температура подачи интеграла котла', 'boiler_integral_supply_temperature_setpoint_celsius', degrees],
      ['Изменение фактической температуры подачи котла', 'supply_temperature.actual_change', amount()],
    ],
  },
  {
    title: 'Режимы и отопительная кривая',
    lines: [
      [
        'Состояние горелки',
        'burner.status',
        {
          flue_gas_test: 'Тест дымовых газов',
          burner_down_off: 'Горелка вниз/выкл',
          auto: 'Режим авто',
          first_stage: '1-я ступень',
          second_stage: '2-я ступень',
          switch_zero: 'Переключатель 0',
          switch_manual: 'РУЧН',
          switch_auto: 'АВТО',
        },
      ],
      [
        'Режимы горелки для 2-ступенчатой',
        'burner.two_stage_mode',
        { sequence_change: 'Смена последовательности', load_limit: 'Ограничение нагрузки' },
      ],
      [
        'Сигнал управления насосом котла / подающим насосом',
        'pump.boiler_or_feed_pump_control_signal_percent',
        percent,
      ],
      ['Режим котла', 'boiler_mode', { day: 'День', auto: 'Автоматика', summer: 'Лето' }],
      [
        'Заданная температура подачи котловой кривой',
        'heating_curve.boiler_curve_supply_temperature_setpoint_celsius',
        degrees,
      ],
      ...curve(degrees),
    ],
  },
];

/**
 * The actual temperature treats 127 alone as missing, so 110 stays a temperature, while the
 * setpoint has no codes: with 127 in both, the card shows "127 °C" as the setpoint and "--" as the
 * actual value. The flags reload and vacation occur in more than one map, and each line reads its
 * own, so equal texts on two lines can differ in state. Likewise circulation_pump is a flag inside
 * pumps_status and also a map of its own.
 */
const hotWater: readonly CardPlan[] = [
  {
    title: 'Состояние ГВС',
    lines: [
      [
        'Рабочие значения 1',
        'flags_1',
        {
          auto: 'Автоматика',
          disinfection: 'Дезинфекция',
          reload: 'Дозагрузка',
          vacation: 'Каникулы',
          disinfection_error: 'Ошибка дезинфекции',
          sensor_error: 'Ошибка датчика',
          dhw_cold: 'ГВС остается холодным',
          anode_error: 'Ошибка анода',
        },
      ],
      [
        'Рабочие значения 2',
        'flags_2',
        {
          loading: 'Загрузка',
          manual_mode: 'Ручной режим',
          reload: 'Дозагрузка',
          off_optimization: 'Оптимизация отключения',
          on_optimization: 'Оптимизация включения',
          day: 'День',
          warm: 'Тепло',
          priority: 'Приоритет',
        },
      ],
      ['Заданная температура ГВС', 'temperature.setpoint_celsius', degrees],
      ['Фактическая температура ГВС', 'temperature.actual_celsius', degreesBut(127)],
      [
        'Насосы',
        'pumps_status',
        {
          loading_pump: 'Насос загрузки',
          circulation_pump: 'Циркуляционный насос',
          solar_reduction: 'Понижение Solar',
        },
      ],
      [
        'Циркуляционный насос',
        'circulation_pump',
        { day: 'День', auto: 'Автоматика', vacation: 'Каникулы', once: 'Однократно' },
      ],
      [
        'Вход ГВС',
        'input',
        {
          input_2: 'Вход 2',
          input_3: 'Вход 3',
          switch_zero: 'Переключатель 0',
          switch_manual: 'Переключатель РУЧН',
          switch_auto: 'Переключатель АВТ',
        },
      ],
    ],
  },
];

/**
 * Shared by the stages and the cascade, so a change here shows on both. Setpoints use degrees and
 * measured values use sensed: 110 is a valid setpoint, but as an actual temperature it reads "Нет
 * датчика". The control unit reports such values under flat names and with fractions, and so has
 * lines of its own.
 */
const installation: readonly CardLine[] = [
  ['Заданная температура подачи установки', 'installation_supply_temperature.setpoint_celsius', degrees],
  ['Фактическая температура подачи установки', 'installation_supply_temperature.actual_celsius', sensed],
  ['Заданная температура обратки установки', 'installation_return_temperature.setpoint_celsius', degrees],
  ['Фактическая температура обратки установки', 'installation_return_temperature.actual_celsius', sensed],
];
/**
 * The path starts inside the device's state, so this reads a field that is itself named state, one
 * level deeper than the map the cards are built from.
 */
const state: CardLine = ['Состояние', 'state', named(installationStates)];
/**
 * Shown as the bare integer that the device reports, with no unit and no attempt to split it into
 * boilers.
 */
const sequence: CardLine = ['Последовательность включения котлов', 'boiler_raraz_sequence', amount()];

/**
 * The lead boiler's running time keeps its fraction through exact, where the counts next to it are
 * read as integers. It has no unit and isn't written as hours, minutes and seconds like the
 * runtimes of a boiler's burners.
 */
const stages: readonly CardPlan[] = [
  {
    title: 'Общие параметры',
    lines: [
      state,
      ['Наработка ведущего котла', 'lead_boiler_runtime', exact(amount())],
      ['Разрешённое количество ступеней', 'allowed_stages', amount()],
      ['Доступное количество ступеней', 'available_stages', amount()],
      sequence,
    ],
  },
  { title: 'Температуры установки', lines: installation },
];

/**
 * The order matters: cards.ts inserts the card of the single boilers at index 2, between the
 * temperatures and the inputs. A plan added or removed before that point moves the card, and so
 * would a section on one of the first two, since a missing section drops its card. In fm458_status
 * two flags share one text, which is shown once even when both are set.
 */
const cascade: readonly CardPlan[] = [
  { title: 'Общее состояние', lines: [state] },
  {
    title: 'Температуры установки и количество котлов',
    lines: [
      ...installation,
      ['Количество работающих котлов', 'boiler_count.active', amount(' шт.')],
      ['Количество котлов, которые могут быть включены', 'boiler_count.available', amount(' шт.')],
      sequence,
      ['Заданная мощность для модулирующей горелки', 'modulating_burner_power_setpoint_percent', percent],
    ],
  },
  {
    title: 'Вход 0–10 В и статусы FM458',
    lines: [
      [
        'Заданная температура подачи через вход 0–10 В',
        'external_0_10v_input.supply_temperature_setpoint_celsius',
        degrees,
      ],
      ['Требуемая мощность через вход 0–10 В', 'external_0_10v_input.power_request_percent', percent],
      [
        'Биты состояния FM458',
        'fm458_status',
        {
          supply_sensor_defect: 'Дефект датчика подачи',
          return_sensor_defect: 'Дефект датчика обратки',
          invalid_boiler_combination_1: 'Неверная комбинация типов котлов',
          invalid_boiler_combination_2: 'Неверная комбинация типов котлов',
          led_higher_power: 'LED большей мощности',
          led_lower_power: 'LED меньшей мощности',
          unknown_boiler_power: 'Мощность хотя бы 1 котла неизвестна',
        },
      ],
      [
        'Биты состояния установки',
        'installation_status',
        {
          return_adjustment_needed: 'Требуется регулировка обратки',
          supply_adjustment_needed: 'Требуется регулировка подачи',
          no_adjustment_needed: 'Не требуется регулировка',
          min_one_boiler_can_run: 'Минимум 1 котел может работать',
          min_one_boiler_can_modulate: 'Минимум 1 котел может модулировать',
          min_one_burner_running: 'Минимум 1 горелка работает',
          flue_gas_test: 'Тест дымовых газов',
          running_with_lead_boiler: 'Установка работает с ведущим котлом',
        },
      ],
      [
        'Кто рассчитывает мощность для разрешения котлов',
        'boiler_power_permission_calculation_source',
        named(powerSources),
      ],
      [
        'Входы FM458',
        'fm458_input',
        {
          manual_ems_boiler_1: 'Ручной режим EMS-котла-1',
          manual_ems_boiler_2: 'Ручной режим EMS-котла-2',
          manual_ems_boiler_3: 'Ручной режим EMS-котла-3',
          manual_ems_boiler_4: 'Ручной режим EMS-котла-4',
          external_sequence_change: 'Внешняя смена последовательности',
          external_load_limit: 'Внешнее ограничение нагрузки',
        },
      ],
    ],
  },
];

/**
 * These lines leave out the part that fills "{}", because the boiler's number is known only while
 * reading: cards.ts repeats them for each reported boiler and adds the number. The paths start at
 * the boiler's own map, such as boiler_3, where a supply temperature of 127 gives "Температура
 * подачи котла 3" the value "Датчик дефектен".
 */
export const cascadeBoilerLines: readonly CardLine[] = [
  [
    'Котел {}',
    'status',
    {
      no_connection: 'Нет связи',
      control_4000: 'Котел с управлением 4000',
      assignment_error: 'Ошибка назначения связи',
      faulty_blocked: 'Котел неисправен/заблокирован',
      two_stage_burner: '2-ступенчатая горелка',
      modulating_burner: 'Модулирующая горелка',
      three_way_valve_dhw: '3-х ходовой клапан ГВС',
      flue_gas_test: 'Тест дымовых газов',
    },
  ],
  ['Температура подачи котла {}', 'supply_temperature_celsius', sensedByBoiler],
  ['Фактическая мощность котла {}', 'actual_power_percent', percent],
  ['Заданная степень модуляции котла {}', 'modulation_setpoint_percent', percent],
];

/** The type codes of the parts of a Buderus installation. */
export const buderusParts = {
  controlUnit: 1490,
  boiler: 1491,
  hotWater: 1492,
  cascade: 1493,
  circuit: 1494,
  stages: 1495,
} as const;

/** The cards of each part, by its type code. */
export const cardPlans: Readonly<Record<number, readonly CardPlan[]>> = {
  [buderusParts.controlUnit]: controlUnit,
  [buderusParts.boiler]: boiler,
  [buderusParts.hotWater]: hotWater,
  [buderusParts.cascade]: cascade,
  [buderusParts.circuit]: [{ title: 'Состояние отопительного контура', lines: circuitLines }],
  [buderusParts.stages]: stages,
};
