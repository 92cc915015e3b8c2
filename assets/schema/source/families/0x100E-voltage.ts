import { scaledInput, voltageEnds } from '../shared/analogInput';
import { nameControl } from '../shared/sections';
import { valueTiles } from '../shared/tiles';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family({
  code: 0x100e,
  class: 'voltage',
  name: {
    singular: text('voltage.name', 'Датчик напряжения', 'Voltage sensor'),
    plural: text('voltage.plural', 'Датчики напряжения', 'Voltage sensors'),
  },
  icon: 'voltage-sensor',
  config: { widget: { kind: 'analog', active: [stateCodes.alarm] }, nameControl, ...scaledInput(voltageEnds) },
  presets: valueTiles,
  types: [
    { model: '001', lines: '003' },
    { model: '002', variant: text('±1 В', '±1 В', '±1 V'), icon: 'voltage-sensor-pm1v', lines: '004' },
  ],
});
