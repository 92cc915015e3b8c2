import { measured, objectState } from '../shared/charts';
import { coolantLimits } from '../shared/heating';
import { nameControl, notifications, number, section, select, toggle } from '../shared/sections';
import { deviceService } from '../shared/service';
import { size, sparklineTile } from '../shared/tiles';
import { units } from '../shared/units';
import { curve, ownCurve } from '../shared/weather';
import { family, text, type TypeSource } from '../source';
import { stateCodes } from '../states';

const coolant = text('overview.coolantTemperature', 'Теплоноситель', 'Coolant');
const pressure = text('overview.pressure', 'Давление', 'Pressure');
const modulation = text('app.modulation', 'Модуляция', 'Modulation');
const hotWater = text('app.dhwShort', 'ГВС', 'Hot water');
const target = text('settings.target', 'Заданная температура', 'Target temperature');
const heating = text('boiler.heating', 'Отопление', 'Heating');

const settings = [
  section(
    'heating',
    heating,
    [
      toggle('heating', 'settings.global.coolant', text('boiler.heatingEnabled', 'Отапливать дом', 'Heat the house')),
      select('mode', 'settings.coolant.mode', text('boiler.mode', 'Регулирование', 'Regulated by'), [
        [0, text('boiler.modeCoolant', 'По теплоносителю', 'Coolant')],
        [1, text('boiler.modeAir', 'По воздуху', 'Room air')],
        [2, text('boiler.modeWeather', 'По погоде', 'Weather')],
      ]),
    ],
    [
      number('coolant-setpoint', 'settings.coolant.setpoint', target, units.celsius, [10, 90, 1], {
        visibleWhen: { path: 'settings.coolant.mode', equals: 0 },
      }),
      number(
        'air-setpoint',
        'settings.air.setpoint',
        text('boiler.airSetpoint', 'Температура в помещении', 'Room temperature'),
        units.celsius,
        [5, 35, 0.5],
        { visibleWhen: { path: 'settings.coolant.mode', equals: 1 } },
      ),
      ...curve({ path: 'settings.coolant.mode', equals: 2 }),
      coolantLimits,
    ],
  ),
  ownCurve,
  section('dhw', text('boiler.dhw', 'Горячая вода', 'Hot water'), [
    toggle('dhw', 'settings.global.dhw', text('boiler.dhwEnabled', 'Готовить горячую воду', 'Prepare hot water')),
    number('dhw-setpoint', 'settings.dhw.setpoint', target, units.celsius, [30, 80, 1], {
      visibleWhen: { path: 'settings.global.dhw', equals: true },
    }),
  ]),
  section('boiler', text('boiler.boiler', 'Котёл', 'Boiler'), [
    {
      id: 'boiler-model',
      kind: 'boiler-model',
      command: 35,
      caption: text('boiler.model', 'Марка и модель котла', 'Brand and model of the boiler'),
    },
    toggle('bypass', 'settings.global.bypass', text('boiler.bypass', 'Байпас', 'Bypass'), {
      description: text(
        'boiler.bypassHint',
        'Котёл работает сам, контроллер им не управляет',
        'The boiler runs by itself, the controller leaves it alone',
      ),
    }),
  ]),
  section('notifications', notifications, [
    toggle(
      'notify-error',
      'settings.notifications.alarm',
      text('boiler.notifyError', 'Сообщать об ошибках котла', 'Notify of boiler errors'),
    ),
  ]),
];

const presets = [
  { preset: 1, size: size.small },
  { preset: 3, size: size.small },
  { preset: 2, size: size.wide },
  { preset: 24, size: size.wide },
  { preset: 20, size: size.wide, available: 'hasDhw' },
  { preset: 22, size: size.wide },
  sparklineTile(4, size.large),
  sparklineTile(25, size.large),
  { ...sparklineTile(21, size.large, 6), available: 'hasDhw' },
  sparklineTile(23, size.large),
];

const busAdapter = (model: string, name: string, lines: string): TypeSource => ({
  model,
  variant: text(name, name, name),
  icon: `boiler-adapter-${name.toLowerCase()}`,
  lines,
});

export default family({
  code: 0x1024,
  class: 'boiler',
  name: {
    singular: text('boiler.name', 'Адаптер котла', 'Boiler adapter'),
    plural: text('boiler.plural', 'Адаптеры котлов', 'Boiler adapters'),
  },
  icon: 'universal-adapter',
  config: {
    widget: { kind: 'boiler', active: [stateCodes.onHeating, stateCodes.onDHWHeating, stateCodes.onDHWTakeOff] },
    nameControl,
    metrics: [
      {
        path: 'dashboard.heating.temperature',
        caption: coolant,
        unit: units.celsius,
        precision: 1,
        targetPath: 'settings.coolant.setpoint',
      },
      { path: 'dashboard.heating.pressure', caption: pressure, unit: units.bar, precision: 1 },
      { path: 'dashboard.burner.modulation', caption: modulation, unit: units.percent, precision: 0 },
      { path: 'dashboard.dhw.temperature', caption: hotWater, unit: units.celsius, precision: 1, hideOnNull: true },
      {
        path: 'dashboard.dhw.consumption',
        caption: text('overview.dhwConsumption', 'Расход ГВС', 'Hot water flow'),
        unit: units.literPerMinute,
        precision: 1,
        hideOnNull: true,
      },
    ],
    modes: [
      { path: 'dashboard.burner.is_active', icon: 'burner', caption: text('boiler.burner', 'Горелка', 'Burner') },
      { path: 'dashboard.heating.is_active', icon: 'heating', caption: heating },
      { path: 'dashboard.dhw.is_active', icon: 'dhw', caption: text('boiler.dhw', 'Горячая вода', 'Hot water') },
    ],
    graph: {
      bands: [{ caption: objectState, line: 1 }],
      panels: [
        {
          caption: text('temperature.value', 'Температура', 'Temperature'),
          unit: units.celsius,
          precision: 1,
          series: [
            measured({ line: 2, caption: coolant }),
            { line: 3, caption: target, setpoint: true, step: true },
            measured({ line: 6, caption: hotWater, color: 'lightBlue' }),
          ],
        },
        {
          caption: pressure,
          unit: units.bar,
          precision: 1,
          series: [measured({ line: 4, caption: pressure, color: 'brown' })],
        },
        {
          caption: modulation,
          unit: units.percent,
          series: [measured({ line: 5, caption: modulation, color: 'lilac' })],
        },
      ],
    },
    errorPaths: {
      code: 'dashboard.errors.code.error',
      display: 'dashboard.errors.code.display_code',
      text: 'dashboard.errors.code.text',
      diagnostic: 'dashboard.errors.code.diagnostic',
    },
    settings,
    service: [
      {
        id: 'reset-boiler-error',
        caption: text('boiler.resetError', 'Сбросить ошибку котла', 'Reset the boiler error'),
        description: text(
          'boiler.resetErrorHint',
          'Сбрасывайте ошибку, только когда её причина устранена.',
          'Reset an error only after its cause is gone.',
        ),
        buttonName: text('service.reset', 'Сбросить', 'Reset'),
        command: { number: 20 },
        visibleIf: [{ path: 'dashboard.errors.code.error', empty: false }],
      },
      ...deviceService,
    ],
  },
  presets,
  types: [
    {
      model: '001',
      variant: text('универсальный', 'универсальный', '(universal)'),
      lines: '00C 00E 013-017 01C-020 02A',
    },
    busAdapter('002', 'ARD', '00D 018 021 02B'),
    busAdapter('003', 'BSB', '00F 019 022 02C'),
    busAdapter('004', 'CAN', '010 01A 023 02D'),
    busAdapter('005', 'EBS', '011 01B 024 02E'),
    busAdapter('006', 'EMS', '012 025 02F'),
    busAdapter('007', 'KIT', '026 030'),
    busAdapter('008', 'LEM', '027 031'),
    busAdapter('009', 'NAV', '028 032'),
    busAdapter('00A', 'OTM', '029 033'),
    busAdapter('00B', 'RIN', '034'),
  ],
});
