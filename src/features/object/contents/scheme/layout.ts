import type { UserSettings } from '../../../../core/settings/userSettings';
import { buildSchemeTree, cascade, type HeatRequestLink, type SchemeModel, type SchemeTree } from './model';

export type SchemeLook = UserSettings['schemeView']['view'];

/** A link with coordinates, from the circuit to its source or the cascade's frame. */
export interface SchemeEdge extends HeatRequestLink {
  key: string;
  x1: number;
  y1: number;
  x2: number;
  y2: number;
  /** The y at which a curved line bends. */
  curveLevel: number;
  /** The y at which an angular line runs horizontally. */
  turnLevel: number;
  /** Whether it ends in the line that all circuits of its source share. */
  joinsBus: boolean;
}

interface Flow {
  isServed: boolean;
  /** The highest served request. */
  requestValue?: number;
}

export interface SchemeBus extends Flow {
  sourceId: number;
  level: number;
  x: number;
  endY: number;
  branches: ({ from: number; to: number } & Flow)[];
}

export interface SchemeLayout {
  width: number;
  height: number;
  /** Whether the boilers are above the circuits. */
  isFromTop: boolean;
  nodeWidth: number;
  nodeHeight: number;
  nodes: { id: number; x: number; y: number }[];
  edges: SchemeEdge[];
  buses: SchemeBus[];
  frame?: { left: number; top: number; width: number; height: number };
}

const margin = 28;
const frameEdge = 12;
/** Closer coordinates count as equal. */
const tolerance = 0.5;

/**
 * The sizes of each look. The second of two is for schemes with at least `manyNodes` next to each other. The frame of
 * the cascade has one padding on the side of the circuits, and one on the other side.
 */
const looks = {
  flow: {
    manyNodes: 7,
    width: [208, 176],
    height: [80, 68],
    gap: [32, 16],
    rowGap: 70,
    topMargin: 60,
    circuitPadding: 12,
    outerPadding: 12,
    portGap: 6,
  },
  tiles: {
    manyNodes: 6,
    width: [196, 156],
    height: [100, 100],
    gap: [40, 20],
    rowGap: 84,
    topMargin: 52,
    circuitPadding: 16,
    outerPadding: 12,
    portGap: 14,
  },
  icons: {
    manyNodes: 7,
    width: [188, 164],
    height: [52, 52],
    gap: [32, 16],
    rowGap: 76,
    topMargin: 64,
    circuitPadding: 18,
    outerPadding: 12,
    portGap: 12,
  },
  canvas: {
    manyNodes: 6,
    width: [212, 180],
    height: [120, 116],
    gap: [48, 24],
    rowGap: 96,
    topMargin: 64,
    circuitPadding: 18,
    outerPadding: 34,
    portGap: 12,
  },
} as const;

/** The points at which lines meet a node. */
function portsOf(look: SchemeLook, width: number, height: number) {
  if (look !== 'flow') return { x: look === 'icons' ? 26 : width / 2, top: 0, bottom: height, spread: width - 12 };
  // The outer edge of the ring.
  const radius = (height * 44.5) / 92;
  return { x: height / 2, top: height / 2 - radius, bottom: height / 2 + radius, spread: 2 * radius - 16, radius };
}

/** Places the nodes in rows, boilers first or last, and routes each link to its source. */
export function layOutScheme(model: SchemeModel, look: SchemeLook, isFromTop: boolean): SchemeLayout {
  const tree = buildSchemeTree(model);
  const placement = placeNodes(tree, look, isFromTop);
  const { nodes, nodeWidth, nodeHeight, frame } = placement;
  const edges = routeLinks(model.links, tree.cascadeBoilers, placement, look, isFromTop);
  const joiningEdges = edges.filter(({ joinsBus }) => joinsBus);
  const busSources = new Set(joiningEdges.map(({ sourceId }) => sourceId));
  const buses = Array.from(busSources, (id) => busOf(joiningEdges.filter(({ sourceId }) => sourceId === id)));
  const right = Math.max(...nodes.map(({ x }) => x + nodeWidth), frame ? frame.left + frame.width : 0);
  const bottom = Math.max(...nodes.map(({ y }) => y + nodeHeight), frame ? frame.top + frame.height : 0);
  return { ...placement, width: margin + right, height: margin + bottom, isFromTop, edges, buses };
}

type Placement = Pick<SchemeLayout, 'nodes' | 'nodeWidth' | 'nodeHeight' | 'frame'>;

/** Places the nodes, and a frame around the boilers of the cascade. */
function placeNodes(tree: SchemeTree, look: SchemeLook, isFromTop: boolean): Placement {
  const sizes = looks[look];
  const size = tree.breadth >= sizes.manyNodes ? 1 : 0;
  const [nodeWidth, nodeHeight, gap] = [sizes.width[size], sizes.height[size], sizes.gap[size]];
  const { lefts, cascadeWidth } = placeColumns(tree, nodeWidth, gap);
  const hasCascade = tree.cascadeBoilers.length > 0;
  const shift = margin - Math.min(...lefts.values(), hasCascade ? margin - frameEdge : Infinity);
  const levels = [...new Set(tree.depths.values())].sort((one, other) => (isFromTop ? one - other : other - one));
  const rowTop = (depth: number) =>
    sizes.topMargin +
    (isFromTop && hasCascade ? sizes.outerPadding : 0) +
    (nodeHeight + sizes.rowGap) * levels.indexOf(depth);
  const nodes = [...lefts].map(([id, left]) => ({ id, x: left + shift, y: rowTop(tree.depths.get(id)!) }));
  const frame = hasCascade
    ? {
        left: margin + shift - frameEdge,
        top: rowTop(0) - (isFromTop ? sizes.outerPadding : sizes.circuitPadding),
        width: cascadeWidth + 2 * frameEdge,
        height: nodeHeight + sizes.circuitPadding + sizes.outerPadding,
      }
    : undefined;
  return { nodes, nodeWidth, nodeHeight, frame };
}

/** Centres each node above its descendants. Returns the left edges by id, and the width of the cascade with its own. */
function placeColumns({ top, children, cascadeBoilers }: SchemeTree, nodeWidth: number, gap: number) {
  const childrenOf = (id: number) => children.get(id) ?? [];
  const rowWidth = (widths: readonly number[]) => widths.reduce((sum, width) => sum + width + gap, -gap);
  const boilersWidth = rowWidth(cascadeBoilers.map(() => nodeWidth));
  const widthOf = (id: number): number =>
    Math.max(id === cascade ? boilersWidth : nodeWidth, rowWidth(childrenOf(id).map(widthOf)));

  const lefts = new Map<number, number>();
  const placeRow = (ids: readonly number[], start: number) => {
    let left = start;
    for (const id of ids) {
      const width = widthOf(id);
      const firstBoiler = left + (width - boilersWidth) / 2;
      if (id === cascade)
        cascadeBoilers.forEach((boiler, index) => lefts.set(boiler, firstBoiler + index * (nodeWidth + gap)));
      else lefts.set(id, left + (width - nodeWidth) / 2);
      placeRow(childrenOf(id), left + (width - rowWidth(childrenOf(id).map(widthOf))) / 2);
      left += width + gap;
    }
  };
  placeRow(top, margin);
  return { lefts, cascadeWidth: widthOf(cascade) };
}

/** Routes each link from its circuit to the source, or to the frame of the cascade. */
function routeLinks(
  links: readonly HeatRequestLink[],
  cascadeBoilers: readonly number[],
  { nodes, nodeWidth, nodeHeight, frame }: Placement,
  look: SchemeLook,
  isFromTop: boolean,
): SchemeEdge[] {
  const ports = portsOf(look, nodeWidth, nodeHeight);
  const { portGap } = looks[look];
  const nodesById = new Map(nodes.map((node) => [node.id, node]));
  const hasBuses = look === 'tiles' || look === 'icons';
  /** The links of a source, from left to right. */
  const linksTo = (id: number) =>
    links
      .filter(({ sourceId }) => sourceId === id)
      .sort((one, other) => nodesById.get(one.receiverId)!.x - nodesById.get(other.receiverId)!.x);

  const endOf = (link: HeatRequestLink, x1: number) => {
    if (frame && cascadeBoilers.includes(link.sourceId)) {
      const x2 = Math.min(Math.max(x1, frame.left + 24), frame.left + frame.width - 24);
      return { x2, y2: isFromTop ? frame.top + frame.height : frame.top, joinsBus: false };
    }
    const source = nodesById.get(link.sourceId)!;
    const siblings = linksTo(link.sourceId);
    const joinsBus = hasBuses && siblings.length > 1;
    const offset = joinsBus ? 0 : portOffset(siblings.indexOf(link), siblings.length, ports.spread, portGap);
    const lift = ports.radius ? ports.radius - Math.sqrt(Math.max(0, ports.radius ** 2 - offset ** 2)) : 0;
    const y2 = source.y + (isFromTop ? ports.bottom - lift : ports.top + lift);
    return { x2: source.x + ports.x + offset, y2, joinsBus };
  };
  const straightEdges = links.map((link) => {
    const receiver = nodesById.get(link.receiverId)!;
    const x1 = receiver.x + ports.x;
    const y1 = receiver.y + (isFromTop ? ports.top : ports.bottom);
    return { ...link, key: `${link.receiverId}-${link.sourceId}`, x1, y1, ...endOf(link, x1) };
  });
  return bendEdges(straightEdges, isFromTop);
}

/** Finds the heights at which the edges bend, the same for all that start in a row. */
function bendEdges(edges: readonly Omit<SchemeEdge, 'curveLevel' | 'turnLevel'>[], isFromTop: boolean): SchemeEdge[] {
  const nearestEnd = (row: typeof edges) => (isFromTop ? Math.max : Math.min)(...row.map(({ y2 }) => y2));
  return edges.map((edge) => {
    const row = edges.filter(({ y1 }) => y1 === edge.y1);
    const bentEdges = row.filter(({ joinsBus, x1, x2 }) => joinsBus || Math.abs(x1 - x2) > tolerance);
    const curveLevel = (edge.y1 + nearestEnd(row)) / 2;
    return { ...edge, curveLevel, turnLevel: bentEdges.length ? (curveLevel + nearestEnd(bentEdges)) / 2 : curveLevel };
  });
}

/** Spreads the ends of several links along the edge of their source. */
function portOffset(index: number, count: number, spread: number, least: number): number {
  if (count === 1) return 0;
  const even = spread / (count + 1);
  if (even >= least) return even * (index + 1) - spread / 2;
  return (index - (count - 1) / 2) * Math.min(least, spread / (count - 1));
}

function flowOf(edges: readonly SchemeEdge[]): Flow {
  const served = edges.filter(({ isServed }) => isServed).map(({ requestValue }) => requestValue!);
  return { isServed: served.length > 0, requestValue: served.length ? Math.max(...served) : undefined };
}

/** The shared line of one source's circuits, with branches from the outermost inwards. */
function busOf(edges: readonly SchemeEdge[]): SchemeBus {
  const { sourceId, turnLevel, x2: x, y2 } = edges[0]!;
  const left = edges.filter(({ x1 }) => x1 < x - tolerance).sort((one, other) => one.x1 - other.x1);
  const right = edges.filter(({ x1 }) => x1 > x + tolerance).sort((one, other) => other.x1 - one.x1);
  const branches = [left, right].flatMap((side) =>
    side.map(({ x1 }, index) => ({ from: x1, to: side[index + 1]?.x1 ?? x, ...flowOf(side.slice(0, index + 1)) })),
  );
  return { sourceId, level: turnLevel, x, endY: y2, branches, ...flowOf(edges) };
}
