import { block8, lora, radio, rs485, wired } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor({
    code: 0x1003,
    class: 'leak',
    name: {
      singular: text('leak.name', 'Датчик протечки', 'Leak sensor'),
      plural: text('leak.plural', 'Датчики протечки', 'Leak sensors'),
    },
    icon: 'leak-sensor',
    types: [
      { model: '001', variant: wired, lines: '006-00B 01B' },
      { model: '002', variant: radio, config: { indicators: ['battery'] }, lines: '00C-011 01C' },
      { model: '003', variant: block8, lines: '012-014 01D' },
      { model: '004', variant: rs485, lines: '015-01A 01E' },
      { model: '005', variant: lora, config: { indicators: ['battery', 'lora'] }, lines: '01F' },
    ],
  }),
);
