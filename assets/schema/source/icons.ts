/** Icons that stand on tabs: an object glyph, or a line icon where there is no glyph for it. */
export default {
  ports: { glyph: 'modbus' },
};
