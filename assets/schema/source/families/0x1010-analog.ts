import { valueSensor } from '../shared/sensors';
import { units } from '../shared/units';
import { family, text } from '../source';

export default family(
  valueSensor(
    {
      code: 0x1010,
      class: 'analog',
      name: {
        singular: text('analog.name', 'Датчик сопротивления', 'Resistance sensor'),
        plural: text('analog.plural', 'Датчики сопротивления', 'Resistance sensors'),
      },
      icon: 'resistance-sensor',
      types: [{ model: '001' }],
    },
    {
      caption: text('analog.value', 'Сопротивление', 'Resistance'),
      unit: units.ohm,
      precision: 1,
      limits: [0, 100000, 1],
    },
  ),
);
