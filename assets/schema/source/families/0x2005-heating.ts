import { family, text } from '../source';
import { presets, workingMode } from '../shared/circuit';
import { nameControl } from '../shared/common';

const name = text('heating.name', 'Отопление', 'Heating');

export default family({
  group: 'programs',
  class: 'heating',
  name: { singular: name, plural: text('heating.plural', 'Программы отопления', 'Heating programs') },
  types: [
    {
      code: '0x2005001',
      config: {
        name,
        icon: 'program-heating',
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
