import { buderusModule } from '../shared/buderus';
import { family, text } from '../source';

const { config, presets } = buderusModule([], { tree: true });

export default family({
  code: 0x1029,
  class: 'buderus',
  name: {
    singular: text('buderus.name', 'Отопление Buderus', 'Buderus heating'),
    plural: text('buderus.plural', 'Отопление Buderus', 'Buderus heating'),
  },
  icon: 'interface-adapters',
  config,
  presets,
  types: [{ model: '001' }],
});
