import { byConnection } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor({
    code: 0x1006,
    class: 'smoke',
    name: {
      singular: text('smoke.name', 'Датчик дыма', 'Smoke detector'),
      plural: text('smoke.plural', 'Датчики дыма', 'Smoke detectors'),
    },
    icon: 'smoke-sensor',
    types: byConnection,
  }),
);
