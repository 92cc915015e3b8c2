/*
 * Turns the coordinates of a layout into SVG paths for links, buses and arrows, and finds the link
 * or bus near a tapped point. The search builds its paths with the same functions as the drawing,
 * but without arrow gaps, so it follows the routing of the current look.
 */
import type { SchemeBus, SchemeEdge, SchemeLayout, SchemeLook } from './layout';

/** The SVG path of a link, with a gap for its arrow. */
export function edgePath(edge: SchemeEdge, look: SchemeLook, isFromTop: boolean, arrowGap = 0): string {
  const { x1, y1, x2, y2, curveLevel, turnLevel, joinsBus } = edge;
  const isStraight = Math.abs(x1 - x2) < 0.5;
  if (look === 'tiles' || look === 'icons') {
    // Stops at the level of the bus, whose own paths continue from there to the source.
    if (joinsBus) return `M ${x1} ${y1} V ${turnLevel}`;
    return isStraight ? `M ${x1} ${y1} V ${y2}` : `M ${x1} ${y1} V ${turnLevel} H ${x2} V ${y2}`;
  }
  const end = isFromTop ? y2 + arrowGap : y2 - arrowGap;
  if (isStraight) return `M ${x1} ${y1} V ${end}`;
  // Leaves at least 12 between bend and end, but doesn't let the line go back behind its start.
  // With boilers above, y1 200, curveLevel 150 and an end of 108, the bend is at 133.
  const bend = isFromTop
    ? Math.min(y1, Math.max(curveLevel - 17, end + 12))
    : Math.max(y1, Math.min(curveLevel + 17, end - 12));
  // Both control points lie straight above or below the ends of the curve, so it leaves and
  // arrives vertically.
  const pull = (y2 - bend) * 0.55;
  return `M ${x1} ${y1} V ${bend} C ${x1} ${bend + pull} ${x2} ${y2 - pull} ${x2} ${end}`;
}

/** The segments of a bus, ending with the one to the source. */
export function busPaths({ level, x, endY, branches, ...flow }: SchemeBus, isFromTop: boolean, arrowGap = 0) {
  return [
    ...branches.map(({ from, to, ...own }) => ({ path: `M ${from} ${level} H ${to}`, ...own })),
    { path: `M ${x} ${level} V ${isFromTop ? endY + arrowGap : endY - arrowGap}`, ...flow },
  ];
}

export function arrowPath(x: number, y: number, isFromTop: boolean): string {
  // The tip points to the source: with boilers above and y at 100, the base is at 110 and the tip
  // at 101.
  const direction = isFromTop ? 1 : -1;
  return `M ${x - 6} ${y + 10 * direction} H ${x + 6} L ${x} ${y + direction} Z`;
}

export interface SchemeChoice {
  sourceId: number;
  /** The circuit whose request was tapped; undefined for all requests to the source. */
  receiverId?: number;
}

const tapReach = 16;

/** The link or bus nearest to a tap. */
export function choiceAt(layout: SchemeLayout, look: SchemeLook, x: number, y: number): SchemeChoice | undefined {
  const { edges, buses, isFromTop } = layout;
  let shortestDistance = tapReach;
  let nearestChoice: SchemeChoice | undefined;
  const keepNearest = (path: string, found: SchemeChoice) => {
    const distance = distanceTo(path, x, y);
    // A distance of exactly 16 is already a miss. On a tie the earlier path stays, so a circuit's
    // link wins over the bus at the point where they meet.
    if (distance >= shortestDistance) return;
    shortestDistance = distance;
    nearestChoice = found;
  };
  for (const edge of edges)
    keepNearest(edgePath(edge, look, isFromTop), { sourceId: edge.sourceId, receiverId: edge.receiverId });
  for (const bus of buses)
    for (const { path } of busPaths(bus, isFromTop)) keepNearest(path, { sourceId: bus.sourceId });
  return nearestChoice;
}

function distanceTo(path: string, x: number, y: number): number {
  const line = document.createElementNS('http://www.w3.org/2000/svg', 'path');
  line.setAttribute('d', path);
  const length = line.getTotalLength();
  // Limits the work to 40 steps: a length of 100 is sampled in 25 steps of 4, and a length of 400
  // in 40 steps of 10.
  const count = Math.ceil(length / Math.max(4, length / 40));
  // A path without length has a count of 0; the check avoids dividing by it and still yields one
  // sample.
  const samples = Array.from({ length: count + 1 }, (_, index) =>
    line.getPointAtLength(count && (index * length) / count),
  );
  return Math.min(...samples.map((point) => Math.hypot(point.x - x, point.y - y)));
}
