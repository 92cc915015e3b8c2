import type { CloudObject } from '../../objects/cloudObject';
import { catalogIfLoaded } from '../catalog';
import { filterGraph, type GraphPreset, pageGraph, withOwnUnits } from '../graphs';
import { conditionsHold, isSourceConfigured } from './values';

interface CachedGraph {
  preset: GraphPreset;
  signature: string;
  graph: GraphPreset;
}

const cache = new WeakMap<CloudObject, CachedGraph>();

/**
 * The chart of an object: the lines that its settings enable, in its own units. Returns the same record until one of
 * them changes.
 */
export function objectGraph(object: CloudObject): GraphPreset | undefined {
  const preset = catalogIfLoaded()?.view(object.type, pageGraph);
  if (!preset) return undefined;
  const lines = preset.isView
    ? preset
    : filterGraph(
        preset,
        (conditions) => conditionsHold(object, conditions),
        (path) => isSourceConfigured(object, path),
      );
  const graph = withOwnUnits(lines, (path) => object.valueAt(path));
  const signature = JSON.stringify([graph.order, Array.from(graph.axes.values(), ({ unit }) => unit)]);
  const cached = cache.get(object);
  if (cached?.preset === preset && cached.signature === signature) return cached.graph;
  cache.set(object, { preset, signature, graph });
  return graph;
}
