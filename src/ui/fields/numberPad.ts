/** The `inputMode` of a number. An iPhone's number pads have no minus, so it gets the full keyboard. */
export function numberPad(decimals: number, hasMinus: boolean): 'text' | 'decimal' | 'numeric' {
  if (hasMinus && CSS.supports('-webkit-touch-callout', 'none')) return 'text';
  return decimals > 0 ? 'decimal' : 'numeric';
}
