import { measured, objectState } from '../shared/charts';
import { highVoltage, zeroToTen } from '../shared/mixers';
import { general, nameControl, number, section, select, toggle } from '../shared/sections';
import { deviceService } from '../shared/service';
import { size, sparklineTile } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text } from '../source';

const coolant = text('overview.coolantTemperature', 'Теплоноситель', 'Coolant');
const target = text('settings.target', 'Заданная температура', 'Target temperature');
const opening = text('app.mixerOpening', 'Открытие', 'Opening');

const drive = section('mixing-drive', text('mixer.drive', 'Привод', 'Drive'), [
  number(
    'travel',
    'settings.drive.travel',
    text('mixer.travel', 'Время полного хода', 'Full travel time'),
    units.seconds,
    [10, 600, 1],
    { fallback: 120 },
  ),
  select('direction', 'settings.drive.direction', text('mixer.direction', 'Направление хода', 'Direction of travel'), [
    [0, text('mixer.directionOpens', 'Открывается по часовой стрелке', 'Opens clockwise')],
    [1, text('mixer.directionCloses', 'Открывается против часовой стрелки', 'Opens anticlockwise')],
  ]),
]);

const config = (hasVoltage: boolean) => ({
  widget: { kind: 'mixer', voltage: hasVoltage },
  metrics: [
    {
      path: 'dashboard.coolant.value',
      caption: coolant,
      unit: units.celsius,
      precision: 1,
      targetPath: 'settings.coolant.setpoint',
    },
    ...(hasVoltage ? [{ path: 'dashboard.voltage.output', caption: opening, unit: units.percent, precision: 0 }] : []),
  ],
});

export default family({
  code: 0x101a,
  class: 'mixer',
  name: {
    singular: text('mixer.name', 'Смеситель', 'Mixing valve'),
    plural: text('mixer.plural', 'Смесители', 'Mixing valves'),
  },
  icon: 'mixers',
  config: {
    nameControl,
    graph: {
      bands: [{ caption: objectState, line: 1 }],
      panels: [
        {
          caption: coolant,
          unit: units.celsius,
          precision: 1,
          series: [measured({ line: 2, caption: coolant }), { line: 3, caption: target, setpoint: true }],
        },
      ],
    },
    settings: [
      section('general', general, [
        toggle(
          'enabled',
          'settings.global.enabled',
          text('mixer.enabled', 'Регулировать температуру', 'Regulate the temperature'),
        ),
        number('setpoint', 'settings.coolant.setpoint', target, units.celsius, [5, 90, 0.5]),
      ]),
      drive,
    ],
    service: deviceService,
  },
  presets: [
    { preset: 1, size: size.small },
    { preset: 3, size: size.small },
    { preset: 4, size: size.wide },
    { preset: 5, size: size.wide },
    sparklineTile(2, size.wide),
    sparklineTile(6, size.large),
    sparklineTile(7, size.large),
  ],
  types: [
    { model: '001', variant: zeroToTen, config: config(true), lines: '003 004' },
    { model: '002', variant: highVoltage, config: config(false), lines: '005' },
  ],
});
