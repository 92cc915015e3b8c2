import { radio, rs485 } from '../shared/connections';
import { valueSensor } from '../shared/sensors';
import { units } from '../shared/units';
import { family, text } from '../source';

export default family(
  valueSensor(
    {
      code: 0x100d,
      class: 'humidity',
      name: {
        singular: text('humidity.name', 'Датчик влажности', 'Humidity sensor'),
        plural: text('humidity.plural', 'Датчики влажности', 'Humidity sensors'),
      },
      icon: 'humidity-sensor',
      types: [
        { model: '001', variant: radio, config: { indicators: ['battery'] }, lines: '004-009 010' },
        { model: '002', variant: rs485, lines: '00A-00F 011' },
        { model: '003', lines: '012' },
      ],
    },
    {
      caption: text('humidity.value', 'Влажность', 'Humidity'),
      unit: units.percent,
      limits: [0, 100, 1],
      ring: true,
    },
  ),
);
