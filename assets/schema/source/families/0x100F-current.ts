import { currentEnds, scaledInput } from '../shared/analogInput';
import { block8 } from '../shared/connections';
import { nameControl } from '../shared/sections';
import { valueTiles } from '../shared/tiles';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family({
  code: 0x100f,
  class: 'current',
  name: {
    singular: text('current.name', 'Датчик тока', 'Current sensor'),
    plural: text('current.plural', 'Датчики тока', 'Current sensors'),
  },
  icon: 'current-sensor',
  config: { widget: { kind: 'analog', active: [stateCodes.alarm] }, nameControl, ...scaledInput(currentEnds) },
  presets: valueTiles,
  types: [
    {
      model: '001',
      variant: text('4–20 мА', '4–20 мА', '4–20 mA'),
      icon: 'current-loop-sensor-4-20ma',
      lines: '005-008 009',
    },
    {
      model: '002',
      variant: text('0–20 мА', '0–20 мА', '0–20 mA'),
      icon: 'current-loop-sensor-0-20ma',
      lines: '00A',
    },
    { model: '003', lines: '00B' },
    { model: '004', variant: block8, lines: '00C' },
  ],
});
