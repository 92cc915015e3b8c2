import { family, text } from '../source';
import { circuit, circuitTiles, device, equipment, outsideSensors, relays, weather } from '../shared/heating';

export default family({
  code: 0x2005,
  class: 'heating',
  name: {
    singular: text('heating.name', 'Одноконтурное отопление', 'Single-circuit heating'),
    plural: text('heating.plural', 'Одноконтурное отопление', 'Single-circuit heating'),
  },
  icon: 'program-heating-single',
  config: circuit({
    limits: [5, 35, 0.5],
    sections: [
      weather,
      equipment(
        device('boiler', text('heating.boilerDevice', 'Котёл', 'Boiler'), [0x1024000, ...relays]),
        device('pump', text('heating.pumpDevice', 'Насос', 'Pump'), relays),
      ),
      outsideSensors,
    ],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002-005' }],
});
