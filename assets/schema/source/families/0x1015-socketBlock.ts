import { block } from '../shared/blocks';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x1015,
  class: 'socketBlock',
  name: {
    singular: text('socketBlock.name', 'Блок розеток', 'Socket block'),
    plural: text('socketBlock.plural', 'Блоки розеток', 'Socket blocks'),
  },
  icon: 'socket-block',
  config: block,
  presets: stateTiles,
  types: [{ model: '001', lines: '002-008' }],
});
