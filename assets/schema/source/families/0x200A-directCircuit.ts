import { family, text } from '../source';
import { circuit, circuitTiles, device, equipment, heatRequest, relays } from '../shared/heating';

export default family({
  code: 0x200a,
  class: 'directCircuit',
  name: {
    singular: text('directCircuit.name', 'Прямой контур', 'Direct circuit'),
    plural: text('directCircuit.plural', 'Прямые контуры', 'Direct circuits'),
  },
  icon: 'heating-circuit-direct',
  config: circuit({
    limits: [5, 35, 0.5],
    sections: [heatRequest, equipment(device('pump', text('heating.pumpDevice', 'Насос', 'Pump'), relays))],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002', generations: { Rurid: '003' } }],
});
