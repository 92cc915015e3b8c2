import { block } from '../shared/blocks';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x101d,
  class: 'splitter',
  name: {
    singular: text('splitter.name', 'Разветвитель', 'Splitter'),
    plural: text('splitter.plural', 'Разветвители', 'Splitters'),
  },
  icon: 'splitter',
  config: block,
  presets: stateTiles,
  types: [
    { model: '001', lines: '003' },
    {
      model: '002',
      variant: text('8 контактов', '8 контактов', '(8 contacts)'),
      icon: 'contact-sensor-splitter-8',
      lines: '004',
    },
  ],
});
