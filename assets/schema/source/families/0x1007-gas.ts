import { byConnection } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor({
    code: 0x1007,
    class: 'gas',
    name: {
      singular: text('gas.name', 'Датчик газа', 'Gas detector'),
      plural: text('gas.plural', 'Датчики газа', 'Gas detectors'),
    },
    icon: 'gas-sensor',
    types: byConnection,
  }),
);
