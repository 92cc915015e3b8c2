import { family, text } from '../source';
import { thermostat } from '../shared/thermostat';
import { valueTiles } from '../shared/tiles';

export default family({
  code: 0x1026,
  class: 'wallThermostat',
  name: {
    singular: text('wallThermostat.name', 'Настенный термостат', 'Wall thermostat'),
    plural: text('wallThermostat.plural', 'Настенные термостаты', 'Wall thermostats'),
  },
  icon: 'thermostat',
  config: thermostat,
  presets: valueTiles,
  types: [{ model: '001', lines: '002-004' }],
});
