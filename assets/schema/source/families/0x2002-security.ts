import { families } from '../shared/families';
import { alarmReset, program, programSwitch } from '../shared/programs';
import { general, number, section } from '../shared/sections';
import { stateTiles } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family({
  code: 0x2002,
  class: 'security',
  name: {
    singular: text('security.name', 'Охрана', 'Security'),
    plural: text('security.plural', 'Программы охраны', 'Security programs'),
  },
  icon: 'program-security',
  config: {
    ...program(stateCodes.armed),
    switch: { ...programSwitch(stateCodes.armed), icon: 'shield' },
    reset: alarmReset,
    settings: [
      section(
        'general',
        general,
        [
          {
            id: 'sensors',
            kind: 'objects',
            path: 'settings.sensors',
            caption: text('security.sensors', 'Датчики охраны', 'Security sensors'),
            limit: 32,
            types: [families.door, families.motion, families.contact],
          },
          {
            id: 'keys',
            kind: 'objects',
            path: 'settings.keys',
            caption: text('security.keys', 'Ключи и брелоки', 'Keys and key fobs'),
            limit: 32,
            types: [families.touchKey, families.keyFob],
          },
        ],
        [
          number(
            'arming-delay',
            'settings.delay.arming',
            text('security.armingDelay', 'Время на выход', 'Time to leave'),
            units.seconds,
            [0, 300, 5],
            { fallback: 30 },
          ),
          number(
            'alarm-delay',
            'settings.delay.alarm',
            text('security.alarmDelay', 'Время на вход', 'Time to enter'),
            units.seconds,
            [0, 300, 5],
            { fallback: 30 },
          ),
        ],
      ),
    ],
  },
  presets: stateTiles,
  types: [{ model: '001', lines: '002-005' }],
});
