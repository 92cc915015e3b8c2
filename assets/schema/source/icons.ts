/** Icons of tabs. */
export default {
  ports: { glyph: 'modbus' },
};
