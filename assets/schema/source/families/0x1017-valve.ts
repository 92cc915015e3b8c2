import { actuator } from '../shared/actuators';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family({
  code: 0x1017,
  class: 'valve',
  name: {
    singular: text('valve.name', 'Кран с приводом', 'Motorized valve'),
    plural: text('valve.plural', 'Краны с приводом', 'Motorized valves'),
  },
  icon: 'valve',
  config: actuator(stateCodes.valveOpen, stateCodes.opening),
  presets: stateTiles,
  types: [{ model: '001', lines: '002-006' }],
});
