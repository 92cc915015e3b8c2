/** The keyboard for a number. The pads of an iPhone have no minus: there it takes the full one. */
export function numberPad(decimals: number, hasMinus: boolean): 'text' | 'decimal' | 'numeric' {
  if (hasMinus && CSS.supports('-webkit-touch-callout', 'none')) return 'text';
  return decimals > 0 ? 'decimal' : 'numeric';
}
