import { actuator } from '../shared/actuators';
import { radio, rs485 } from '../shared/connections';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family({
  code: 0x1016,
  class: 'socket',
  name: { singular: text('socket.name', 'Розетка', 'Socket'), plural: text('socket.plural', 'Розетки', 'Sockets') },
  icon: 'socket',
  config: actuator(stateCodes.relayEnabled),
  presets: stateTiles,
  types: [
    { model: '001', variant: rs485, lines: '003-006 00D' },
    { model: '002', variant: radio, lines: '007-00C 00E' },
  ],
});
