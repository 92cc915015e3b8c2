import type { CurvePoint, CurveWindow } from './curve';

/** The position of a curve's name: where the curve leaves the chart at the top, or its cold end. */
export function namePosition(points: readonly CurvePoint[], { setpoint: [, top] }: CurveWindow): CurvePoint {
  const exitIndex = points.findIndex((point) => point.setpoint >= top);
  if (exitIndex < 1) return points.at(-1)!;
  const [lastInside, firstBeyond] = [points[exitIndex - 1]!, points[exitIndex]!];
  const fraction = (top - lastInside.setpoint) / (firstBeyond.setpoint - lastInside.setpoint);
  return { setpoint: top, outside: lastInside.outside + fraction * (firstBeyond.outside - lastInside.outside) };
}

/** As a fraction of the chart's width: room for two digits on a small phone. */
const minDistance = 0.06;

/** The names at the top that move up a line, since they have no room beside the previous one. */
export function namesToRaise(positions: readonly (readonly [x: number, y: number])[]): ReadonlySet<number> {
  const topNames = [...positions.keys()].filter((at) => positions[at]![1] === 0);
  const raised = new Set<number>();
  let lastX = -Infinity;
  for (const at of topNames.toSorted((one, other) => positions[one]![0] - positions[other]![0])) {
    const [x] = positions[at]!;
    if (x - lastX < minDistance) raised.add(at);
    else lastX = x;
  }
  return raised;
}
