import { block } from '../shared/blocks';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x1013,
  class: 'relayBlock',
  name: {
    singular: text('relayBlock.name', 'Блок реле', 'Relay block'),
    plural: text('relayBlock.plural', 'Блоки реле', 'Relay blocks'),
  },
  icon: 'relay-block',
  config: block,
  presets: stateTiles,
  types: [{ model: '001', lines: '002-006' }],
});
