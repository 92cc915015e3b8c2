/** A temperature with all the decimals that it has, one at least; undefined for none. */
export function degrees(value: number | undefined): string | undefined {
  if (value === undefined) return undefined;
  const rounded = Number(value.toFixed(2));
  return `${Number.isInteger(rounded) ? rounded.toFixed(1) : rounded}°`;
}
