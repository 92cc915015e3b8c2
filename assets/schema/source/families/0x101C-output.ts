import { valueGraph } from '../shared/charts';
import { zeroToTen } from '../shared/mixers';
import { general, nameControl, number, section, toggle } from '../shared/sections';
import { deviceService } from '../shared/service';
import { valueTiles } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text } from '../source';
import { stateCodes } from '../states';

const level = text('output.level', 'Уровень выхода', 'Output level');

export default family({
  code: 0x101c,
  class: 'output',
  name: {
    singular: text('output.name', 'Аналоговый выход', 'Analogue output'),
    plural: text('output.plural', 'Аналоговые выходы', 'Analogue outputs'),
  },
  icon: 'adapter-0-10v',
  config: {
    value: { unit: units.percent, precision: 0 },
    statusesWithValue: [stateCodes.relayEnabled, stateCodes.norm],
    widget: { kind: 'analog', unit: units.percent, active: [stateCodes.relayEnabled] },
    nameControl,
    graph: valueGraph(level, units.percent, 0),
    settings: [
      section('general', general, [
        toggle('enable', 'settings.control.enable', text('output.enable', 'Ручное управление', 'Manual control')),
        number('setpoint', 'settings.control.setpoint', level, units.percent, [0, 100, 1], {
          fallback: 0,
          visibleWhen: { path: 'settings.control.enable', equals: true },
        }),
      ]),
    ],
    service: deviceService,
  },
  presets: valueTiles,
  types: [
    { model: '001', variant: zeroToTen, lines: '003' },
    { model: '002', variant: text('ШИМ', 'ШИМ', '(PWM)'), icon: 'adapter-pwm', lines: '004' },
  ],
});
