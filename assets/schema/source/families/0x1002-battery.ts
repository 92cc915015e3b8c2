import { valueGraph } from '../shared/charts';
import { nameControl, notifications, section, toggle } from '../shared/sections';
import { valueTiles } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text } from '../source';
import { stateCodes } from '../states';

const charge = text('battery.charge', 'Заряд', 'Charge');

export default family({
  code: 0x1002,
  class: 'battery',
  name: {
    singular: text('battery.name', 'Резервный аккумулятор', 'Backup battery'),
    plural: text('battery.plural', 'Резервные аккумуляторы', 'Backup batteries'),
  },
  icon: 'battery',
  config: {
    value: { unit: units.percent, precision: 0 },
    statusesWithValue: [stateCodes.norm, stateCodes.alarm],
    widget: { kind: 'analog', ring: true, unit: units.percent, active: [stateCodes.alarm] },
    nameControl,
    graph: valueGraph(charge, units.percent, 0),
    settings: [
      section('notifications', notifications, [
        toggle(
          'low-charge',
          'settings.notifications.alarm',
          text('battery.lowCharge', 'Сообщать о низком заряде', 'Notify of a low charge'),
        ),
      ]),
    ],
  },
  presets: valueTiles,
  types: [{ model: '001', lines: '002-008' }],
});
