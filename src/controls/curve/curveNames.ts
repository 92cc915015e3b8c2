import type { CurvePoint, CurveWindow } from './curve';

/** The position of a curve's name: where the curve leaves the chart at the top, or its cold end. */
export function nameplate(points: readonly CurvePoint[], { setpoint: [, top] }: CurveWindow): CurvePoint {
  const leaves = points.findIndex((point) => point.setpoint >= top);
  if (leaves < 1) return points.at(-1)!;
  const [last, next] = [points[leaves - 1]!, points[leaves]!];
  const part = (top - last.setpoint) / (next.setpoint - last.setpoint);
  return { setpoint: top, outside: last.outside + part * (next.outside - last.outside) };
}

/** As a fraction of the chart's width: room for two digits on a small phone. */
const leastDistance = 0.06;

/** The names at the top that move up a line, since they have no room beside the previous one. */
export function raisedNames(places: readonly (readonly [x: number, y: number])[]): ReadonlySet<number> {
  const atTop = [...places.keys()].filter((at) => places[at]![1] === 0);
  const raised = new Set<number>();
  let last = -Infinity;
  for (const at of atTop.toSorted((one, other) => places[one]![0] - places[other]![0])) {
    const [x] = places[at]!;
    if (x - last < leastDistance) raised.add(at);
    else last = x;
  }
  return raised;
}
