import { boilerDevice, coolantSensor, equipment, pumpDevice } from '../shared/equipment';
import { circuit, circuitTiles, coolantSection } from '../shared/heating';
import { section, toggle } from '../shared/sections';
import { circuitWeather, sharedSensors, warmPeriod } from '../shared/weather';
import { family, text } from '../source';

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
      section('requests', text('boilerCircuit.requests', 'Запросы от контуров', 'Requests from circuits'), [
        toggle(
          'accept-requests',
          'settings.global.heat_request',
          text('boilerCircuit.accept', 'Принимать запросы тепла', 'Accept heat requests'),
          { fallback: true },
        ),
      ]),
      ...circuitWeather,
      coolantSection,
      equipment([...boilerDevice, ...pumpDevice()], [coolantSensor]),
      warmPeriod,
      sharedSensors,
    ],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002', generations: { Vudez: '003', Rurid: '004' } }],
});
