import { family, text } from '../source';
import { presets, workingMode } from '../shared/circuit';
import { nameControl } from '../shared/common';

const name = text('boilerCircuit.name', 'Котловой контур', 'Boiler circuit');

export default family({
  group: 'programs',
  class: 'boilerCircuit',
  name: { singular: name, plural: text('boilerCircuit.plural', 'Котловые контуры', 'Boiler circuits') },
  types: [
    {
      code: '0x2007001',
      config: {
        name,
        icon: 'circuit-boiler',
        widget: { kind: 'circuit' },
        modeSelect: workingMode,
        nameControl,
        settings: presets,
      },
      widgetPresets: [
        { preset: 1, size: 1 },
        { preset: 2, size: 6 },
      ],
    },
  ],
});
