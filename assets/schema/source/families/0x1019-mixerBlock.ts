import { block } from '../shared/blocks';
import { highVoltage, zeroToTen } from '../shared/mixers';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x1019,
  class: 'mixerBlock',
  name: {
    singular: text('mixerBlock.name', 'Блок управления смесителями', 'Mixing valve block'),
    plural: text('mixerBlock.plural', 'Блоки управления смесителями', 'Mixing valve blocks'),
  },
  icon: 'mixer-block-0-10v',
  config: block,
  presets: stateTiles,
  types: [
    { model: '001', variant: zeroToTen, lines: '003 004' },
    { model: '002', variant: highVoltage, icon: 'mixer-block-high-voltage', lines: '005' },
  ],
});
