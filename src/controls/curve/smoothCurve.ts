import type { CurvePoint } from './curve';

const samplesPerSegment = 16;

/** Joins points by a natural cubic spline, or by straight lines if they aren't ordered by outside temperature. */
export function smoothCurve(points: readonly CurvePoint[]): CurvePoint[] {
  const segments = points.slice(1).map((end, at) => {
    const start = points[at]!;
    const width = end.outside - start.outside;
    return { start, end, width, slope: (end.setpoint - start.setpoint) / width };
  });
  if (segments.some(({ width }) => width <= 0)) return [...points];

  // The second derivative at each point: 0 at both ends, the others solve a tridiagonal system.
  const bends = points.map(() => 0);
  const ratios = points.map(() => 0);
  for (let at = 1; at < segments.length; at++) {
    const [before, after] = [segments[at - 1]!, segments[at]!];
    const pivot = 2 * (before.width + after.width) - before.width * ratios[at - 1]!;
    ratios[at] = after.width / pivot;
    bends[at] = (6 * (after.slope - before.slope) - before.width * bends[at - 1]!) / pivot;
  }
  for (let at = segments.length - 1; at > 0; at--) bends[at]! -= ratios[at]! * bends[at + 1]!;

  const samples = segments.flatMap(({ start, end, width }, at) =>
    Array.from({ length: samplesPerSegment }, (_, sample) => {
      const toEnd = sample / samplesPerSegment;
      const toStart = 1 - toEnd;
      const bend = (toStart ** 3 - toStart) * bends[at]! + (toEnd ** 3 - toEnd) * bends[at + 1]!;
      return {
        outside: start.outside + toEnd * width,
        setpoint: toStart * start.setpoint + toEnd * end.setpoint + (bend * width ** 2) / 6,
      };
    }),
  );
  return [...samples, ...points.slice(-1)];
}
