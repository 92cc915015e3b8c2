import { byConnection } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor({
    code: 0x1008,
    class: 'motion',
    name: {
      singular: text('motion.name', 'Датчик движения', 'Motion sensor'),
      plural: text('motion.plural', 'Датчики движения', 'Motion sensors'),
    },
    icon: 'motion-sensor',
    types: byConnection,
  }),
);
