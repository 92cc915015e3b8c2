/*
 * Derives the graph of heat requests from a programme and its circuits, and arranges it as a tree
 * for the layout. The first step reads raw values into plain nodes and links, with at most one
 * link per circuit. The second merges the boilers of the cascade into one node, finds the depth of
 * each node and puts it below its source or among the roots. The links themselves stay unchanged,
 * even where the tree has to drop a parent to break a cycle.
 */
import { numberAt } from '../../../../core/catalog/binding/metrics';
import { typeCode } from '../../../../core/model/typeCode';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { acceptsRequests, isOff, isSwitchedOff } from './schemeRules';

export interface SchemeNode {
  id: number;
  isBoiler: boolean;
}

/** A circuit's request for heat from a source. */
export interface HeatRequestLink {
  receiverId: number;
  sourceId: number;
  /** Whether the source currently provides the heat. */
  isServed: boolean;
  /** In °C; undefined while no heat is needed. */
  requestValue?: number;
}

export interface SchemeModel {
  nodes: SchemeNode[];
  /**
   * As listed by the programme, so it can hold duplicates and ids without a node.
   */
  cascadeOrder: number[];
  isCascadeEnabled: boolean;
  links: HeatRequestLink[];
}

/** The node id that stands for all boilers of the cascade. */
export const cascade = -1;

/** A tree with the circuits below their sources. */
export interface SchemeTree {
  depths: ReadonlyMap<number, number>;
  /**
   * A node without children has no entry.
   */
  children: ReadonlyMap<number, readonly number[]>;
  /** The root nodes, the cascade first. */
  top: number[];
  /**
   * Without duplicates, in the order of the cascade, and limited to boilers among the nodes.
   */
  cascadeBoilers: number[];
  /** The largest number of nodes next to each other. */
  breadth: number;
}

/** The subtype of boiler circuits. */
const boilerSubtype = 7;

export function idsAt(object: CloudObject, path: string): number[] {
  const list = object.valueAt(path);
  // Anything but an array gives an empty list. The check doesn't convert, so numeric strings are
  // dropped along with NaN, and 12.7 becomes 12.
  return Array.isArray(list) ? list.filter((id) => Number.isFinite(id)).map((id) => Math.trunc(Number(id))) : [];
}

export function buildSchemeModel(programme: CloudObject, circuits: readonly CloudObject[]): SchemeModel {
  // Ids must be positive, which also keeps them apart from the negative id of the cascade. If an
  // id occurs twice, the later circuit replaces the earlier one.
  const byId = new Map(circuits.filter(({ id }) => id > 0).map((circuit) => [circuit.id, circuit]));
  // Circuits without an order go to the end, where the stable sort keeps them as given.
  const orderOf = (circuit: CloudObject) => Math.trunc(numberAt(circuit, 'order') ?? Number.MAX_SAFE_INTEGER);
  const sorted = [...byId.values()].sort((one, other) => orderOf(one) - orderOf(other));
  const cascadeOrder = idsAt(programme, 'dashboard.cascade.order');
  const isCascadeEnabled = !isOff(programme.valueAt('settings.cascade.enabled'));
  // A link needs the id of a real object, so the first boiler found stands for the whole cascade
  // when a circuit asks the cascade.
  const cascadeHead = cascadeOrder.find((id) => byId.has(id));

  const sourceOf = (circuit: CloudObject) => {
    const sourceId = circuit.valueAt('settings.heat_request.source_id');
    // An explicit source takes precedence over the cascade. If its id is unknown, the circuit has
    // no source and doesn't fall back to the cascade.
    if (sourceId != null && sourceId !== 0) return byId.get(sourceId as number);
    const asksCascade = circuit.valueAt('settings.heat_request.source_cascade') === true;
    return asksCascade && cascadeHead !== undefined ? byId.get(cascadeHead) : undefined;
  };
  // Members of the cascade depend on the cascade's switch alone, not on their own settings.
  const serves = (source: CloudObject) =>
    cascadeOrder.includes(source.id) ? isCascadeEnabled : !isSwitchedOff(source) && acceptsRequests(source);
  const linkOf = (circuit: CloudObject): HeatRequestLink[] => {
    const isEnabled = circuit.valueAt('settings.heat_request.enabled');
    const source = sourceOf(circuit);
    // The setting can be true or 1. A circuit that names itself as its source gets no link.
    if ((isEnabled !== true && isEnabled !== 1) || !source || source === circuit) return [];
    const requestedHeat = numberAt(circuit, 'dashboard.heat_request.out') ?? 0;
    // An enabled link without a request is kept as unserved, so its line still appears.
    const requestValue = requestedHeat > 0 ? requestedHeat : undefined;
    const isServed = requestValue !== undefined && serves(source);
    return [{ receiverId: circuit.id, sourceId: source.id, isServed, requestValue }];
  };

  return {
    nodes: sorted.map(({ id, type }) => ({ id, isBoiler: typeCode(type).subtype === boilerSubtype })),
    cascadeOrder,
    isCascadeEnabled,
    links: sorted.flatMap(linkOf),
  };
}

export function buildSchemeTree({ nodes, cascadeOrder, links }: SchemeModel): SchemeTree {
  const boilerIds = new Set(nodes.filter(({ isBoiler }) => isBoiler).map(({ id }) => id));
  const cascadeBoilers = [...new Set(cascadeOrder)].filter((id) => boilerIds.has(id));
  const parents = new Map(
    links.map(({ receiverId, sourceId }) => [receiverId, cascadeBoilers.includes(sourceId) ? cascade : sourceId]),
  );
  // Boilers start at 0 even if they request heat themselves, so they remain in the first row.
  const depths = depthsOf(nodes, parents, cascadeBoilers.length ? [cascade, ...boilerIds] : [...boilerIds]);

  const children = new Map<number, number[]>();
  const roots: number[] = [];
  for (const { id } of nodes) {
    const parent = parents.get(id);
    // The parent counts only if it is exactly one level higher. This fails for a boiler with a
    // request and at the point where a cycle was broken; such nodes become roots, except for
    // boilers of the cascade, which its own node already represents.
    if (parent !== undefined && depths.get(id) === depths.get(parent)! + 1)
      children.set(parent, [...(children.get(parent) ?? []), id]);
    else if (!cascadeBoilers.includes(id)) roots.push(id);
  }
  roots.sort((one, other) => depths.get(one)! - depths.get(other)!);
  const top = cascadeBoilers.length ? [cascade, ...roots] : roots;

  // A node is as wide as its children together, but at least one column, or one per boiler for the
  // cascade. Two boilers above three circuits without children give 3. The recursion ends because
  // children are always deeper than their parent.
  const breadthOf = (id: number): number => {
    const below = (children.get(id) ?? []).reduce((sum, child) => sum + breadthOf(child), 0);
    return Math.max(below, id === cascade ? cascadeBoilers.length : 1);
  };
  return { depths, children, top, cascadeBoilers, breadth: top.reduce((sum, id) => sum + breadthOf(id), 0) };
}

/** The depth of each node below the sources of heat, which are at 0. A circuit without a source is at 1. */
function depthsOf(
  nodes: readonly SchemeNode[],
  parents: ReadonlyMap<number, number>,
  sources: readonly number[],
): ReadonlyMap<number, number> {
  const depths = new Map(sources.map((id) => [id, 0]));
  const findDepth = (id: number, below: readonly number[]): number => {
    const knownDepth = depths.get(id);
    if (knownDepth !== undefined) return knownDepth;
    const parent = parents.get(id);
    // Circuits can request heat in a cycle, which is broken here.
    const isEnd = parent === undefined || below.includes(id);
    // If A and B request heat from each other, the second visit to A returns 1, B gets 2, and the
    // first visit then overwrites A with 3. B thus becomes a root with A below it.
    const depth = isEnd ? 1 : findDepth(parent, [...below, id]) + 1;
    depths.set(id, depth);
    return depth;
  };
  for (const { id } of nodes) findDepth(id, []);
  return depths;
}
