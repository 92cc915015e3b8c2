import { thermostat } from '../shared/thermostat';
import { valueTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x1012,
  class: 'radioThermostat',
  name: {
    singular: text('radioThermostat.name', 'Радиотермостат', 'Radio thermostat'),
    plural: text('radioThermostat.plural', 'Радиотермостаты', 'Radio thermostats'),
  },
  icon: 'thermostat',
  config: thermostat,
  presets: valueTiles,
  types: [
    { model: '001', lines: '003 005 007' },
    {
      model: '002',
      variant: text('с датчиком влажности', 'с датчиком влажности', '(with humidity sensor)'),
      lines: '004 006 008',
    },
  ],
});
