import { valueSensor } from '../shared/sensors';
import { units } from '../shared/units';
import { family, text } from '../source';

export default family(
  valueSensor(
    {
      code: 0x1023,
      class: 'carbonMonoxide',
      name: {
        singular: text('carbonMonoxide.name', 'Датчик угарного газа', 'Carbon monoxide detector'),
        plural: text('carbonMonoxide.plural', 'Датчики угарного газа', 'Carbon monoxide detectors'),
      },
      icon: 'carbon-monoxide-sensor',
      types: [{ model: '001', lines: '002 003' }],
    },
    {
      caption: text('overview.carbonMonoxide', 'Угарный газ', 'Carbon monoxide'),
      unit: units.ppm,
      limits: [0, 1000, 1],
    },
  ),
);
