export interface NumberRange {
  min: number;
  max: number;
  step: number;
  /** If it isn't given, the step decides. */
  decimals?: number;
  unit?: string;
}

/** A typed number, with a comma or a point in every language. Undefined if the text isn't one. */
export function readNumber(text: string): number | undefined {
  const plain = text.trim().replace(',', '.').replace('−', '-');
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : undefined;
}

/** A number in whole units of its last decimal, halves away from zero: such numbers compare and add up exactly. */
export function toUnits(value: number, decimals: number): number {
  const units = Number((Math.abs(value) * 10 ** decimals).toPrecision(15));
  return Math.sign(value) * Math.round(units) + 0;
}

export function roundTo(value: number, decimals: number): number {
  return toUnits(value, decimals) / 10 ** decimals;
}

/** With a point and all its decimals, in every language. */
export function writeNumber(value: number, decimals: number): string {
  return roundTo(value, decimals).toFixed(decimals);
}

/** Where plus and minus change a number, the size of the step tells its decimals. */
export function stepDecimals(step: number): number {
  const decimals = [1, 0.1, 0.01, 0.001].findIndex((size) => step >= size);
  return decimals < 0 ? 4 : decimals;
}

/** On the pages of limits only these steps have decimals, 0.5 only that of a single limit. */
export function limitDecimals(step: number, isPair: boolean): number {
  if (step === 0.01) return 2;
  return step === 0.1 || (step === 0.5 && !isPair) ? 1 : 0;
}
