import { type SourceMap, text } from '../source';
import { temperatureSensor } from './equipment';
import { number, section, select, toggle } from './sections';
import { units } from './units';

const sensorPath = 'settings.temperature_sensors.outside.main';

/** The outdoor sensor, and a spare one in case it fails. */
export const outsideSensors = section(
  'outsideSensors',
  text('heating.outsideSensors', 'Датчики на улице', 'Outdoor sensors'),
  [
    temperatureSensor('outside-main', sensorPath, text('heating.mainSensor', 'Основной', 'Main')),
    temperatureSensor(
      'outside-reserve',
      'settings.temperature_sensors.outside.reserve',
      text('heating.reserveSensor', 'Резервный', 'Spare'),
    ),
  ],
);

/** Hidden in circuits: they share these sensors, which the page of the system shows. */
export const sharedSensors = { ...outsideSensors, hidden: true };

const ownCurveName = text('settings.list.otcCustom', 'Своя кривая', 'Own curve');

/** The heating curve, which derives the coolant temperature from the outdoor temperature. */
export const curve = (when: SourceMap) => [
  select(
    'curve',
    'otc.number',
    text('heating.curve', 'Кривая отопления', 'Heating curve'),
    [...Array.from({ length: 16 }, (_, index) => [index + 1, String(index + 1)] as const), [17, ownCurveName]],
    { fallback: 5, otcLines: { offsetPath: 'otc.offset', inline: true }, visibleWhen: when },
  ),
  number(
    'curve-offset',
    'otc.offset',
    text('heating.curveOffset', 'Сдвиг кривой', 'Shift of the curve'),
    units.celsius,
    [-20, 20, 1],
    { fallback: 0, visibleWhen: when },
  ),
];

/** Hidden, since the control for the heating curve edits it. */
export const ownCurve = {
  ...section('own-curve', ownCurveName, [
    {
      id: 'own-curve',
      kind: 'otc',
      path: 'otc.points',
      caption: ownCurveName,
      outside: { min: -45, max: 25 },
      setpoint: { min: 10, max: 90 },
      maxPoints: 8,
    },
  ]),
  hidden: true,
};

/** @param sensorHint says where to choose the outdoor sensor, without which the weather can't be followed */
const weatherWith = (sensorHint: ReturnType<typeof text>) => [
  section('curve', text('heating.weather', 'Погодозависимое регулирование', 'Weather compensation'), [
    toggle('curve-enabled', 'otc.enabled', text('heating.weatherUse', 'Учитывать погоду', 'Follow the weather'), {
      requires: [sensorPath],
      requiresHint: sensorHint,
    }),
    ...curve({ path: 'otc.enabled', equals: true }),
  ]),
  ownCurve,
];

/** Weather compensation of heating without circuits, which has a sensor of its own. */
export const weather = weatherWith(
  text(
    'heating.needsOutsideSensor',
    'Сначала выберите датчик на улице в настройках отопления',
    'First choose an outdoor sensor in the settings of the heating',
  ),
);

/** Weather compensation of a circuit. */
export const circuitWeather = weatherWith(
  text(
    'heating.needsSharedSensor',
    'Сначала выберите датчик на улице: на странице отопления, вкладка «Каскад котлов»',
    'First choose an outdoor sensor: on the page of the heating, tab “Boiler cascade”',
  ),
);

const isOn = { visibleWhen: { path: 'settings.warm_period.enabled', equals: true } };

const day = (id: string, name: string, caption: ReturnType<typeof text>) => ({
  id,
  kind: 'datetime',
  path: `settings.warm_period.${name}`,
  caption,
  ...isOn,
});

/** The period in which a house needs no heating. */
export const warmPeriod = section('warmPeriod', text('heating.warmPeriod', 'Тёплый период', 'Warm season'), [
  toggle(
    'warm-period',
    'settings.warm_period.enabled',
    text('heating.warmPeriodStop', 'Не отапливать летом', 'No heating in summer'),
  ),
  day('warm-period-begin', 'begin', text('heating.warmPeriodBegin', 'Начало', 'First day')),
  day('warm-period-end', 'end', text('heating.warmPeriodEnd', 'Конец', 'Last day')),
  number(
    'warm-period-temperature',
    'settings.warm_period.temperature',
    text('heating.warmPeriodFrom', 'Если на улице теплее', 'If it is warmer outside than'),
    units.celsius,
    [0, 30, 0.5],
    { fallback: 15, ...isOn },
  ),
]);
