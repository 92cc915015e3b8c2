import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor(
    {
      code: 0x101f,
      class: 'keyFob',
      name: {
        singular: text('keyFob.name', 'Радиобрелок', 'Radio key fob'),
        plural: text('keyFob.plural', 'Радиобрелоки', 'Radio key fobs'),
      },
      icon: 'radio-key-fob',
      types: [{ model: '001', lines: '002-006' }],
    },
    [],
  ),
);
