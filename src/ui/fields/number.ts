export interface NumberRange {
  min: number;
  max: number;
  step: number;
  /** By default, `step` determines the decimals. */
  decimals?: number;
  unit?: string;
}

/** Parses a typed number with a comma or point, in every language. Undefined if the text isn't a number. */
export function readNumber(text: string): number | undefined {
  const normalText = text.trim().replace(',', '.').replace('−', '-');
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(normalText) ? Number(normalText) : undefined;
}

const awayFromZero = (value: number) => Math.sign(value) * Math.round(Math.abs(value)) + 0;

/** Rounds to a number of decimals without floating-point noise, so that sums of limits compare exactly. */
export function roundTo(value: number, decimals: number, round = awayFromZero): number {
  const units = Number((value * 10 ** decimals).toPrecision(15));
  return round(units) / 10 ** decimals;
}

/** Formats a number with exactly these decimals, and with a point in every language. */
export function writeNumber(value: number, decimals: number): string {
  return roundTo(value, decimals).toFixed(decimals);
}

/** Formats a number with the decimals that it has, at least one. */
export function writeDecimal(value: number, maxDecimals = 2): string {
  const rounded = roundTo(value, maxDecimals);
  return Number.isInteger(rounded) ? rounded.toFixed(1) : String(rounded);
}

/** Whether a unit follows its number without a space: degrees and per cent. */
export const isGlued = (unit: string): boolean => /^[°%]/.test(unit);

/** "21°C", "1.8 bar" */
export function withUnit(text: string, unit: string | undefined): string {
  if (!unit) return text;
  return isGlued(unit) ? text + unit : `${text} ${unit}`;
}

/** The numbers to print along a scale: both ends, and round steps between them, counted from 0 if it is inside. */
export function scaleMarks(min: number, max: number): number[] {
  const quarter = (max - min) / 4;
  const power = 10 ** Math.floor(Math.log10(quarter));
  const distance = [1, 2, 2.5, 5, 10].find((size) => quarter <= size * power * 1.000001)! * power;
  const firstMark = min < 0 && max > 0 ? Math.ceil(min / distance) * distance : min + distance;
  const marks = Array.from({ length: 4 }, (_, at) => roundTo(firstMark + at * distance, 5));
  // The last sixth of the scale is for `max` and its unit.
  return [min, ...marks.filter((mark) => mark > min + distance / 2 && mark < max - (max - min) / 6), max];
}

/** Returns the decimals of a number that plus and minus change by `step`. */
export function stepDecimals(step: number): number {
  const decimals = [1, 0.1, 0.01, 0.001].findIndex((size) => step >= size);
  return decimals < 0 ? 4 : decimals;
}

/** Returns the decimals on the pages of limits. Only these steps have any, 0.5 only for a single limit. */
export function limitDecimals(step: number, isPair: boolean): number {
  if (step === 0.01) return 2;
  return step === 0.1 || (step === 0.5 && !isPair) ? 1 : 0;
}
