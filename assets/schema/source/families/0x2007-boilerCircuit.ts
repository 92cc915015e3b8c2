import { family, text } from '../source';
import { circuit, circuitTiles, device, equipment, relays, weather } from '../shared/heating';
import { section, toggle } from '../shared/sections';

export default family({
  code: 0x2007,
  class: 'boilerCircuit',
  name: {
    singular: text('boilerCircuit.name', 'Котловой контур', 'Boiler circuit'),
    plural: text('boilerCircuit.plural', 'Котловые контуры', 'Boiler circuits'),
  },
  icon: 'heating-circuit-boiler',
  config: circuit({
    limits: [10, 90, 1],
    sections: [
      section('requests', text('boilerCircuit.requests', 'Запросы от контуров', 'Requests of circuits'), [
        toggle(
          'accept-requests',
          'settings.global.heat_request',
          text('boilerCircuit.accept', 'Принимать запросы тепла', 'Accept heat requests'),
        ),
      ]),
      weather,
      equipment(
        device('boiler', text('heating.boilerDevice', 'Котёл', 'Boiler'), [0x1024000, ...relays]),
        device('pump', text('heating.pumpDevice', 'Насос', 'Pump'), relays),
      ),
    ],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002', generations: { Vudez: '003', Rurid: '004' } }],
});
