import { family, text } from '../source';
import { celsius, general, nameControl, section } from '../shared/common';

const name = text('boiler.name', 'Адаптер котла', 'Boiler adapter');

export default family({
  group: 'devices',
  class: 'boiler',
  name: { singular: name, plural: text('boiler.plural', 'Адаптеры котлов', 'Boiler adapters') },
  types: [
    {
      code: '0x1024001',
      config: {
        name,
        icon: 'boiler',
        widget: { kind: 'boiler' },
        nameControl,
        settings: [
          section('general', general, [
            {
              id: 'heating',
              kind: 'toggle',
              path: 'settings.global.coolant',
              caption: text('boiler.heating', 'Отопление', 'Heating'),
            },
            {
              id: 'coolant-setpoint',
              kind: 'number',
              path: 'settings.coolant.setpoint',
              caption: text('boiler.coolantSetpoint', 'Температура теплоносителя', 'Coolant temperature'),
              unit: celsius,
              min: 10,
              max: 90,
              step: 1,
            },
            {
              id: 'dhw',
              kind: 'toggle',
              path: 'settings.global.dhw',
              caption: text('boiler.dhw', 'Горячая вода', 'Hot water'),
            },
            {
              id: 'dhw-setpoint',
              kind: 'number',
              path: 'settings.dhw.setpoint',
              caption: text('boiler.dhwSetpoint', 'Температура горячей воды', 'Hot water temperature'),
              unit: celsius,
              min: 30,
              max: 70,
              step: 1,
            },
          ]),
        ],
      },
      widgetPresets: [
        { preset: 1, size: 1 },
        { preset: 2, size: 6 },
      ],
    },
  ],
});
