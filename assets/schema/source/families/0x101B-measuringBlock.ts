import { block } from '../shared/blocks';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x101b,
  class: 'measuringBlock',
  name: {
    singular: text('measuringBlock.name', 'Измерительный блок 8К', '8-channel measuring block'),
    plural: text('measuringBlock.plural', 'Измерительные блоки 8К', '8-channel measuring blocks'),
  },
  icon: 'universal-measurement-blocks',
  config: block,
  presets: stateTiles,
  types: [{ model: '001', lines: '002-005' }],
});
