import type { CurvePoint, CurveWindow } from './curve';

/** The position of a curve's name: where the curve leaves the chart at the top, or its cold end. */
export function namePosition(points: readonly CurvePoint[], { setpoint: [, top] }: CurveWindow): CurvePoint {
  const exitIndex = points.findIndex((point) => point.setpoint >= top);
  if (exitIndex < 1) return points.at(-1)!;
  const [lastInside, firstBeyond] = [points[exitIndex - 1]!, points[exitIndex]!];
  const fraction = (top - lastInside.setpoint) / (firstBeyond.setpoint - lastInside.setpoint);
  return { setpoint: top, outside: lastInside.outside + fraction * (firstBeyond.outside - lastInside.outside) };
}

/** As a fraction of the chart's size: room for two digits on a small phone. */
const minDistance = 0.06;

/** The names that move up a line, since they have no room beside the previous one. */
export function namesToRaise(positions: readonly (readonly [x: number, y: number])[]): ReadonlySet<number> {
  const names = [...positions.keys()].sort((one, other) => positions[one]![0] - positions[other]![0]);
  const raised = new Set<number>();
  let [lastX, lastY] = [-Infinity, 0];
  for (const at of names) {
    const [x, y] = positions[at]!;
    if (x - lastX < minDistance && Math.abs(y - lastY) < minDistance) raised.add(at);
    else [lastX, lastY] = [x, y];
  }
  return raised;
}
