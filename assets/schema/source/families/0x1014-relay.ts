import { actuator } from '../shared/actuators';
import { block8, lora, radio, rs485 } from '../shared/connections';
import { pulseSettings } from '../shared/switches';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family({
  code: 0x1014,
  class: 'relay',
  name: { singular: text('relay.name', 'Реле', 'Relay'), plural: text('relay.plural', 'Реле', 'Relays') },
  icon: 'relay',
  config: { ...actuator(stateCodes.relayEnabled), settings: pulseSettings },
  presets: stateTiles,
  types: [
    { model: '001', lines: '005-00A 018' },
    { model: '002', variant: radio, lines: '00B-010 019' },
    { model: '003', variant: lora, config: { indicators: ['lora'] }, lines: '011 012 01A' },
    { model: '004', variant: rs485, lines: '013 014 01B' },
    { model: '015', variant: block8, lines: '016 017 01C' },
  ],
});
