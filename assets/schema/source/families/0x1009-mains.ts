import { block8, radio, wired } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family(
  stateSensor(
    {
      code: 0x1009,
      class: 'mains',
      name: {
        singular: text('mains.name', 'Датчик питания 220 В', 'Mains power sensor'),
        plural: text('mains.plural', 'Датчики питания 220 В', 'Mains power sensors'),
      },
      icon: 'mains-sensor',
      types: [
        { model: '001', variant: wired, lines: '004-009 013' },
        { model: '002', variant: radio, config: { indicators: ['battery'] }, lines: '00A-00F 014' },
        { model: '003', variant: block8, lines: '010-012 015' },
      ],
    },
    [stateCodes.absent],
  ),
);
