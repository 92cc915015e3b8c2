import { airSensor, boilerDevice, coolantSensor, equipment, pumpDevice } from '../shared/equipment';
import { circuit, circuitTiles, coolantSection } from '../shared/heating';
import { outsideSensors, warmPeriod, weather } from '../shared/weather';
import { family, text } from '../source';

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
      ...weather,
      coolantSection,
      equipment([...boilerDevice, ...pumpDevice()], [airSensor, coolantSensor]),
      outsideSensors,
      warmPeriod,
    ],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002-005' }],
});
