import { switchedDevices } from '../shared/families';
import { alarmReset, program } from '../shared/programs';
import { general, section, toggle } from '../shared/sections';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x2004,
  class: 'reaction',
  name: {
    singular: text('reaction.name', 'Реакция на датчики', 'Reaction to sensors'),
    plural: text('reaction.plural', 'Реакции на датчики', 'Reactions to sensors'),
  },
  icon: 'program-sensor-reaction',
  config: {
    ...program(),
    reset: alarmReset,
    settings: [
      section('general', general, [
        {
          id: 'sensors',
          kind: 'objects',
          path: 'settings.sensors',
          caption: text('reaction.sensors', 'Когда сработают датчики', 'When these sensors go off'),
          limit: 16,
        },
        {
          id: 'devices',
          kind: 'objects',
          path: 'settings.devices',
          caption: text('reaction.devices', 'Включить устройства', 'Switch these on'),
          limit: 16,
          types: switchedDevices,
        },
        toggle('keep', 'settings.keep', text('reaction.keep', 'Не выключать до сброса', 'Keep on until reset')),
      ]),
    ],
  },
  presets: stateTiles,
  types: [{ model: '001', lines: '002-005', generations: { Vudez: '006', Rurid: '007' } }],
});
