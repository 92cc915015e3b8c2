import { block8, wired } from '../shared/connections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor({
    code: 0x1004,
    class: 'level',
    name: {
      singular: text('level.name', 'Датчик уровня', 'Level sensor'),
      plural: text('level.plural', 'Датчики уровня', 'Level sensors'),
    },
    icon: 'liquid-level-sensor',
    types: [
      { model: '001', variant: wired, lines: '003-008 00C' },
      { model: '002', variant: block8, lines: '009-00B 00D' },
    ],
  }),
);
