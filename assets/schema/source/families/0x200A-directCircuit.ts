import { airSensor, equipment, pumpDevice } from '../shared/equipment';
import { circuit, circuitTiles, coolantSection } from '../shared/heating';
import { heatRequest } from '../shared/heatRequest';
import { sharedSensors, warmPeriod } from '../shared/weather';
import { family, text } from '../source';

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
    sections: [heatRequest, coolantSection, equipment(pumpDevice(), [airSensor]), warmPeriod, sharedSensors],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002', generations: { Rurid: '003' } }],
});
