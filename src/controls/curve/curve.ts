import type { CurveControl } from '../../core/catalog/controls';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { roundTo } from '../../ui/fields/number';

/** A point of a heating curve: the coolant temperature at an outside temperature. */
export interface CurvePoint {
  setpoint: number;
  outside: number;
}

/** The limits of a controller for an own curve. */
export type CurveLimits = Pick<CurveControl, 'unit' | 'outside' | 'setpoint' | 'precision' | 'maxPoints'>;

export const usualLimits: CurveLimits = {
  unit: '°C',
  outside: { min: -45, max: 20, isInverted: true },
  setpoint: { min: 0, max: 100 },
  precision: 1,
  maxPoints: 8,
};

/** The number of the user's own curve; those before it are fixed. */
export const ownCurve = '17';

type FourNumbers = readonly [number, number, number, number];

/** Each fixed curve runs through four points: outside and coolant temperatures in tenths of a degree. */
const fixedCurves: readonly (readonly [outside: FourNumbers, setpoint: FourNumbers])[] = [
  [
    [-450, -256, -63, 130],
    [315, 289, 260, 223],
  ],
  [
    [-450, -240, -30, 180],
    [446, 376, 307, 228],
  ],
  [
    [-450, -256, -63, 130],
    [556, 473, 380, 262],
  ],
  [
    [-450, -240, -30, 180],
    [668, 562, 418, 243],
  ],
  [
    [-450, -256, -63, 130],
    [776, 663, 504, 313],
  ],
  [
    [-450, -240, -30, 180],
    [917, 737, 532, 254],
  ],
  [
    [-450, -256, -63, 130],
    [1023, 848, 624, 353],
  ],
  [
    [-340, -166, 6, 180],
    [1048, 818, 584, 278],
  ],
  [
    [-270, -136, -3, 130],
    [1048, 861, 654, 408],
  ],
  [
    [-220, -86, 46, 180],
    [1061, 846, 605, 303],
  ],
  [
    [-170, -70, 30, 130],
    [1064, 886, 685, 439],
  ],
  [
    [-120, -20, 80, 180],
    [1050, 839, 604, 314],
  ],
  [
    [-80, -10, 60, 130],
    [1031, 870, 695, 480],
  ],
  [
    [-60, 20, 100, 180],
    [1044, 839, 611, 342],
  ],
  [
    [-40, 16, 73, 130],
    [1041, 883, 721, 541],
  ],
  [
    [-10, 53, 116, 180],
    [1030, 828, 611, 377],
  ],
];

export const fixedNumbers = fixedCurves.map((_, at) => String(at + 1));

/** The coolant temperature of a fixed curve: a Lagrange interpolation in single precision, as in controllers. */
export function setpointOf(number: string, outside: number): number {
  const [xs, ys] = fixedCurves[Number(number) - 1]!;
  const { fround } = Math;
  let sum = 0;
  for (const [at, x] of xs.entries()) {
    let term = 1;
    for (const other of xs) {
      if (other === x) continue;
      term = fround(fround(term * fround(outside * 10 - other)) / fround(x - other));
    }
    sum = fround(sum + fround(term * ys[at]!));
  }
  return Math.trunc(sum) / 10;
}

const sampleCount = 120;

/** A fixed curve from 20 °C down to −45 °C. */
export function sampleCurve(number: string, shift = 0): CurvePoint[] {
  return Array.from({ length: sampleCount + 1 }, (_, at) => {
    const outside = 20 - (at * 65) / sampleCount;
    return { outside, setpoint: setpointOf(number, outside) + shift };
  });
}

/** A fixed curve from its warmest to its coldest point, without the parts that controllers extrapolate. */
export function sampleKnownPart(number: string): CurvePoint[] {
  const [[coldest, , , warmest]] = fixedCurves[Number(number) - 1]!;
  return Array.from({ length: 31 }, (_, at) => {
    const outside = (warmest + ((coldest - warmest) * at) / 30) / 10;
    return { outside, setpoint: setpointOf(number, outside) };
  });
}

/** The range of both temperatures on a chart. */
export interface CurveWindow {
  outside: readonly [from: number, to: number];
  setpoint: readonly [from: number, to: number];
}

/** The default range, extended by whole tens to fit these points. */
export function windowFor(points: readonly CurvePoint[], lowestSetpoint = 20): CurveWindow {
  const widen = (from: number, to: number, values: number[]) =>
    [
      Math.min(from, ...values.map((value) => Math.floor(value / 10) * 10)),
      Math.max(to, ...values.map((value) => Math.ceil(value / 10) * 10)),
    ] as const;
  return {
    outside: widen(
      -45,
      20,
      points.map(({ outside }) => outside),
    ),
    setpoint: widen(
      lowestSetpoint,
      100,
      points.map(({ setpoint }) => setpoint),
    ),
  };
}

/** Reads a stored curve, without invalid points. */
export function readCurve(value: Json | undefined): CurvePoint[] {
  const items: readonly Json[] = Array.isArray(value) ? value : [];
  return items
    .filter(isJsonMap)
    .flatMap(({ setpoint, outside }) =>
      typeof setpoint === 'number' && typeof outside === 'number' ? { setpoint, outside } : [],
    );
}

export const writeCurve = (points: readonly CurvePoint[]): JsonMap[] =>
  points.map(({ setpoint, outside }) => ({ setpoint, outside }));

const clamp = (value: number, { min, max }: { min: number; max: number }) => Math.min(Math.max(value, min), max);

/** The own curve to start with if the object has none. */
export function defaultCurve({ outside, setpoint }: CurveLimits): CurvePoint[] {
  let [cold, warm] = [clamp(-45, outside), clamp(20, outside)];
  if (cold === warm) [cold, warm] = [outside.min, outside.max];
  return [
    { outside: cold, setpoint: clamp(70, setpoint) },
    { outside: warm, setpoint: clamp(30, setpoint) },
  ];
}

/** The nearest value that the controller accepts. */
export function nearestAllowed(value: number, limits: { min: number; max: number }, precision: number): number {
  return clamp(Number(clamp(value, limits).toFixed(precision)) + 0, limits);
}

const stepOf = ({ precision }: CurveLimits) => 10 ** -precision;

/**
 * The nearest outside temperature that keeps the points in order and one step apart, or the old one if there is no
 * room.
 */
export function allowedOutside(
  points: readonly CurvePoint[],
  at: number,
  outside: number,
  limits: CurveLimits,
): number {
  const { min, max } = limits.outside;
  const step = stepOf(limits);
  const from = Math.max(min, roundTo((points[at - 1]?.outside ?? -Infinity) + step, limits.precision, Math.ceil));
  const to = Math.min(max, roundTo((points[at + 1]?.outside ?? Infinity) - step, limits.precision, Math.floor));
  return to < from ? points[at]!.outside : nearestAllowed(outside, { min: from, max: to }, limits.precision);
}

/** Where to insert a new point; undefined if it would coincide with another one. */
export function insertionIndex(
  points: readonly CurvePoint[],
  outside: number,
  limits: CurveLimits,
): number | undefined {
  const isTaken = points.some((point) => Math.abs(point.outside - outside) < stepOf(limits) - 1e-9);
  if (isTaken) return undefined;
  const next = points.findIndex((point) => point.outside >= outside);
  return next < 0 ? points.length : next;
}
