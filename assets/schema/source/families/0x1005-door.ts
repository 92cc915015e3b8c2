import { byConnection } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor({
    code: 0x1005,
    class: 'door',
    name: {
      singular: text('door.name', 'Датчик открытия', 'Door sensor'),
      plural: text('door.plural', 'Датчики открытия', 'Door sensors'),
    },
    icon: 'door-sensor',
    types: byConnection,
  }),
);
