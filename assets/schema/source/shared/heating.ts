import { text } from '../source';
import { type Limits, nameControl, number, section, toggle, select } from './sections';
import { objectState } from './charts';
import { deleteDevice } from './service';
import { size, values } from './tiles';
import { units } from './units';

const modeName = {
  off: text('global.objectMode.off', 'Выключен', 'Off'),
  economy: text('global.objectMode.economy', 'Эконом', 'Economy'),
  standard: text('global.objectMode.standard', 'Стандарт', 'Standard'),
  comfort: text('global.objectMode.comfort', 'Комфорт', 'Comfort'),
  summer: text('global.objectMode.summer', 'Лето', 'Summer'),
  request: text('global.objectMode.request', 'По запросу', 'On request'),
  schedule: text('global.objectMode.schedule', 'По расписанию', 'By schedule'),
};

/** The choice of the working mode, which tiles and pages offer. */
export const workingMode = {
  path: 'dashboard.mode.global',
  payloadKey: 'mode',
  command: 34,
  options: Object.values(modeName).map((label, value) => ({ value, label })),
};

export const target = text('settings.target', 'Заданная температура', 'Target temperature');
const actual = text('controllers.widgets.circuit.actual', 'Сейчас', 'Now');
const coolant = text('overview.coolantTemperature', 'Теплоноситель', 'Coolant');

const preset = (mode: 'economy' | 'standard' | 'comfort', limits: Limits) =>
  section(mode, modeName[mode], [
    number(`${mode}-setpoint`, `settings.${mode}.setpoint.value`, target, units.celsius, limits),
  ]);

/** A section for each mode with a temperature of its own. */
const presets = (limits: Limits) => [preset('economy', limits), preset('standard', limits), preset('comfort', limits)];

const schedule = {
  id: 'schedule',
  kind: 'schedule',
  path: 'settings.schedule',
  caption: text('heating.schedule', 'Расписание', 'Schedule'),
  options: [
    { value: 0, label: modeName.off, color: '#B8B8B8' },
    { value: 1, label: modeName.economy, color: '#62B3E4' },
    { value: 2, label: modeName.standard, color: '#F2B84B' },
    { value: 3, label: modeName.comfort, color: '#E8704F' },
  ],
};

const operatingModes = section('operatingModes', text('heating.modes', 'Режимы работы', 'Working modes'), [
  schedule,
  select('kind', 'settings.global.mode', text('heating.kind', 'Когда греть', 'When to heat'), [
    [0, text('heating.kindCombined', 'По режиму и по запросам тепла', 'By mode and by heat requests')],
    [1, text('heating.kindRequest', 'Только по запросам тепла', 'Only by heat requests')],
  ]),
]);

const warmPeriod = section('warmPeriod', text('heating.warmPeriod', 'Тёплый период', 'Warm season'), [
  toggle(
    'warm-period',
    'settings.warm_period.enabled',
    text('heating.warmPeriodStop', 'Останавливать в тёплую погоду', 'Stop in warm weather'),
  ),
  number(
    'warm-period-temperature',
    'settings.warm_period.temperature',
    text('heating.warmPeriodFrom', 'Когда на улице теплее', 'When it is warmer outside than'),
    units.celsius,
    [0, 30, 0.5],
    { visibleWhen: { path: 'settings.warm_period.enabled', equals: true } },
  ),
  {
    id: 'warm-period-begin',
    kind: 'datetime',
    path: 'settings.warm_period.begin',
    caption: text('heating.warmPeriodBegin', 'Не раньше', 'Not before'),
    visibleWhen: { path: 'settings.warm_period.enabled', equals: true },
  },
]);

const heatSources = [0x2007000, 0x2006000];

/** How a circuit asks its source for heat. */
export const heatRequest = section('heatRequest', text('heating.request', 'Запрос тепла', 'Heat request'), [
  toggle('request', 'settings.heat_request.enabled', text('heating.requestSend', 'Запрашивать тепло', 'Ask for heat')),
  {
    id: 'request-source',
    kind: 'object',
    group: 'programs',
    path: 'settings.heat_request.source_id',
    caption: text('heating.requestSource', 'У кого', 'From'),
    types: heatSources,
    visibleWhen: { path: 'settings.heat_request.enabled', equals: true },
  },
  select(
    'request-mode',
    'settings.heat_request.mode',
    text('heating.requestMode', 'Какую температуру', 'Which temperature'),
    [
      [1, text('heating.requestMax', 'Наибольшую', 'The highest')],
      [2, text('heating.requestRequired', 'Нужную контуру', 'What the circuit needs')],
      [3, text('heating.requestFixed', 'Постоянную', 'A fixed one')],
    ],
    { visibleWhen: { path: 'settings.heat_request.enabled', equals: true } },
  ),
  number(
    'request-correction',
    'settings.heat_request.correction',
    text('heating.requestCorrection', 'Прибавка к запросу', 'Added to the request'),
    units.celsius,
    [-20, 20, 1],
    { visibleWhen: { path: 'settings.heat_request.mode', equals: 2 } },
  ),
  number(
    'request-setpoint',
    'settings.heat_request.setpoint',
    text('heating.requestTemperature', 'Температура запроса', 'Requested temperature'),
    units.celsius,
    [20, 90, 1],
    { visibleWhen: { path: 'settings.heat_request.mode', equals: 3 } },
  ),
]);

const curveName = text('heating.curve', 'Кривая отопления', 'Heating curve');

/** Weather compensation: a curve gives the coolant temperature for the temperature outside. */
export const weather = section(
  'curve',
  text('heating.weather', 'Погодозависимое регулирование', 'Weather compensation'),
  [
    toggle('curve-enabled', 'otc.enabled', text('heating.weatherUse', 'Учитывать погоду', 'Follow the weather')),
    select(
      'curve',
      'otc.number',
      curveName,
      [
        ...Array.from({ length: 16 }, (_, index) => [index + 1, String(index + 1)] as const),
        [17, text('settings.list.otcCustom', 'Своя кривая', 'Own curve')],
      ],
      {
        otcLines: { offsetPath: 'otc.offset', inline: true },
        visibleWhen: { path: 'otc.enabled', equals: true },
      },
    ),
    number(
      'curve-offset',
      'otc.offset',
      text('heating.curveOffset', 'Сдвиг кривой', 'Shift of the curve'),
      units.celsius,
      [-20, 20, 1],
      { visibleWhen: { path: 'otc.enabled', equals: true } },
    ),
  ],
  [
    {
      id: 'own-curve',
      kind: 'otc',
      path: 'otc.points',
      caption: text('settings.list.otcCustom', 'Своя кривая', 'Own curve'),
      outside: { min: -45, max: 25 },
      setpoint: { min: 10, max: 90 },
      maxPoints: 8,
      visibleWhen: { path: 'otc.number', equals: 17 },
    },
  ],
);

const sensorIds = [0x100c000, 0x1012000, 0x1026000];

const sensor = (id: string, path: string, caption: ReturnType<typeof text>) => ({
  id,
  kind: 'object',
  path: `settings.temperature_sensors.${path}`,
  caption,
  types: sensorIds,
});

const air = sensor('air-sensor', 'air.main', text('heating.airSensor', 'Датчик в помещении', 'Room sensor'));

/** The sensor outside, with a spare one for when it fails. */
export const outsideSensors = section(
  'outsideSensors',
  text('heating.outsideSensors', 'Датчики на улице', 'Outdoor sensors'),
  [
    sensor('outside-main', 'outside.main', text('heating.mainSensor', 'Основной', 'Main')),
    sensor('outside-reserve', 'outside.reserve', text('heating.reserveSensor', 'Резервный', 'Spare')),
  ],
);

/** The relay or adapter that a circuit switches. */
export const device = (
  name: 'boiler' | 'pump' | 'mixer',
  caption: ReturnType<typeof text>,
  types: readonly number[],
) => ({
  id: `${name}-device`,
  kind: 'object',
  path: `settings.${name}_device.id`,
  caption,
  types,
  onlyUnblocked: true,
  presetField: `${name}_device`,
});

export const relays = [0x1014000, 0x1016000];

export const equipment = (...devices: ReturnType<typeof device>[]) =>
  section('equipment', text('heating.equipment', 'Оборудование', 'Equipment'), devices, [air]);

interface Circuit {
  /** The range of its target temperatures. */
  limits: Limits;
  sections?: readonly ReturnType<typeof section>[];
}

/** What all heating circuits have in common. */
export const circuit = ({ limits, sections = [] }: Circuit) => ({
  statusesWithValue: [],
  widget: { kind: 'circuit' },
  modeSelect: workingMode,
  nameControl,
  metrics: [
    {
      path: 'dashboard.actual',
      caption: actual,
      unit: units.celsius,
      precision: 1,
      targetPath: 'dashboard.setpoint.value',
      setpointHint: { target: 'dashboard.setpoint.target', source: 'dashboard.setpoint.description' },
    },
  ],
  modes: [
    { path: 'dashboard.heating', icon: 'heating', caption: text('heating.heats', 'Нагрев', 'Heating') },
    {
      path: 'dashboard.coolant.circulation',
      icon: 'circulation',
      caption: text('heating.circulation', 'Циркуляция', 'Circulation'),
    },
  ],
  graph: {
    bands: [{ caption: objectState, line: 1 }],
    panels: [
      {
        caption: text('temperature.value', 'Температура', 'Temperature'),
        unit: units.celsius,
        precision: 1,
        series: [
          { line: 2, caption: actual, color: 'blue' },
          { line: 3, caption: target, setpoint: true, step: true },
          { line: 4, caption: coolant, color: 'red', sensor: 'settings.temperature_sensors.coolant' },
        ],
      },
    ],
  },
  settings: [operatingModes, ...presets(limits), ...sections, warmPeriod],
  backups: {},
  service: [deleteDevice],
});

export const circuitTiles = [
  { preset: 1, size: size.small },
  { preset: 2, size: size.wide },
  { preset: 4, size: size.wide, available: 'hasCoolantMixer' },
  values(3, size.large),
  { ...values(5, size.large), available: 'hasCoolantMixer' },
];
