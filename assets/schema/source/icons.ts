/** Icon name of a type → glyph of the app's icon font. */
export default {
  'system-4-0': { glyph: 'monitoring-system-4-0' },
  leak: { glyph: 'leak-sensor' },
  temperature: { glyph: 'temperature-sensor' },
  relay: { glyph: 'relay' },
  socket: { glyph: 'socket' },
  mixer: { glyph: 'mixers' },
  boiler: { glyph: 'universal-adapter' },
  'program-schedule': { glyph: 'program-schedule' },
  'program-heating': { glyph: 'program-heating-single' },
  'circuit-boiler': { glyph: 'heating-circuit-boiler' },
};
