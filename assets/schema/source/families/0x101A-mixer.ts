import { family, text } from '../source';
import { celsius, general, nameControl, section } from '../shared/common';

const name = text('mixer.name', 'Смеситель', 'Mixing valve');

export default family({
  group: 'devices',
  class: 'mixer',
  name: { singular: name, plural: text('mixer.plural', 'Смесители', 'Mixing valves') },
  types: [
    {
      code: '0x101A001',
      config: {
        name,
        icon: 'mixer',
        widget: { kind: 'mixer' },
        nameControl,
        settings: [
          section('general', general, [
            {
              id: 'enabled',
              kind: 'toggle',
              path: 'settings.global.enabled',
              caption: text('mixer.enabled', 'Регулирование', 'Regulation'),
            },
            {
              id: 'coolant-setpoint',
              kind: 'number',
              path: 'settings.coolant.setpoint',
              caption: text('mixer.setpoint', 'Температура после смесителя', 'Temperature after the valve'),
              unit: celsius,
              min: 10,
              max: 90,
              step: 1,
            },
          ]),
        ],
      },
      widgetPresets: [{ preset: 1, size: 1 }],
    },
  ],
});
