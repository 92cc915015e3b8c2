import { text } from '../source';
import { measured, objectState } from './charts';
import { type Limits, nameControl, number, section, select } from './sections';
import { deleteDevice } from './service';
import { size, sparklineTile } from './tiles';
import { units } from './units';

const modeNames = {
  off: text('global.objectMode.off', 'Выключен', 'Off'),
  economy: text('global.objectMode.economy', 'Эконом', 'Economy'),
  standard: text('global.objectMode.standard', 'Стандарт', 'Standard'),
  comfort: text('global.objectMode.comfort', 'Комфорт', 'Comfort'),
  summer: text('global.objectMode.summer', 'Лето', 'Summer'),
  request: text('global.objectMode.request', 'По запросу', 'On request'),
  schedule: text('global.objectMode.schedule', 'По расписанию', 'Schedule'),
};

/** The control for the working mode, on tiles and pages. */
export const workingMode = {
  path: 'dashboard.mode.global',
  payloadKey: 'mode',
  command: 34,
  options: Object.values(modeNames).map((label, value) => ({ value, label })),
};

export const target = text('settings.target', 'Заданная температура', 'Target temperature');
const actual = text('controllers.widgets.circuit.actual', 'Сейчас', 'Now');
const coolant = text('overview.coolantTemperature', 'Теплоноситель', 'Coolant');

const modeSection = (mode: 'economy' | 'standard' | 'comfort', limits: Limits) =>
  section(mode, modeNames[mode], [
    number(`${mode}-setpoint`, `settings.${mode}.setpoint.value`, target, units.celsius, limits),
  ]);

/** A section for each mode with a temperature of its own. */
const modeSections = (limits: Limits) => [
  modeSection('economy', limits),
  modeSection('standard', limits),
  modeSection('comfort', limits),
];

const schedule = {
  id: 'schedule',
  kind: 'schedule',
  path: 'settings.schedule',
  caption: text('heating.schedule', 'Расписание', 'Schedule'),
  description: text('heating.scheduleHint', 'Действует в режиме «По расписанию».', 'In force in the mode “Schedule”.'),
  // The first option is preselected.
  options: [
    { value: 1, label: modeNames.economy, color: '#62B3E4' },
    { value: 2, label: modeNames.standard, color: '#F2B84B' },
    { value: 3, label: modeNames.comfort, color: '#E8704F' },
    { value: 0, label: modeNames.off, color: '#B8B8B8' },
  ],
};

const operatingModes = section('operatingModes', text('heating.modes', 'Режимы работы', 'Working modes'), [
  schedule,
  select('kind', 'settings.global.mode', text('heating.kind', 'Когда греть', 'When to heat'), [
    [0, text('heating.kindCombined', 'По режиму и по запросам тепла', 'By mode and by heat requests')],
    [1, text('heating.kindRequest', 'Только по запросам тепла', 'Only by heat requests')],
  ]),
]);

/** The range to which a circuit's coolant temperature is limited, whatever is requested. */
export const coolantLimits = {
  id: 'coolant-limits',
  kind: 'range',
  caption: text('boiler.coolantLimits', 'Пределы теплоносителя', 'Coolant limits'),
  unit: units.celsius,
  min: 10,
  max: 90,
  step: 1,
  handles: {
    min: { path: 'settings.coolant.min', caption: text('settings.min', 'Не ниже', 'Not below') },
    max: { path: 'settings.coolant.max', caption: text('settings.max', 'Не выше', 'Not above') },
  },
};

export const coolantSection = section('coolant', coolant, [coolantLimits]);

interface Circuit {
  /** The range of its target temperatures. */
  limits: Limits;
  sections: readonly ReturnType<typeof section>[];
}

/** The config that all heating circuits have in common. */
export const circuit = ({ limits, sections }: Circuit) => ({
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
          measured({ line: 2, caption: actual }),
          { line: 3, caption: target, setpoint: true, step: true },
          measured({ line: 4, caption: coolant, color: 'red', sensor: 'settings.temperature_sensors.coolant' }),
        ],
      },
    ],
  },
  settings: [operatingModes, ...modeSections(limits), ...sections],
  backups: {},
  service: [deleteDevice],
});

export const circuitTiles = [
  { preset: 1, size: size.small },
  { preset: 2, size: size.wide },
  { preset: 4, size: size.wide, available: 'hasCoolantMixer' },
  sparklineTile(3, size.large),
  { ...sparklineTile(5, size.large), available: 'hasCoolantMixer' },
];
