import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor(
    {
      code: 0x101e,
      class: 'touchKey',
      name: {
        singular: text('touchKey.name', 'Электронный ключ', 'Touch key'),
        plural: text('touchKey.plural', 'Электронные ключи', 'Touch keys'),
      },
      icon: 'touch-memory',
      types: [{ model: '001', lines: '002-006' }],
    },
    [],
  ),
);
