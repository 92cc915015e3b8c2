import { isJsonMap, type JsonMap } from '../json/json';
import { typeCode } from '../model/typeCode';
import type { Catalog, TypeView } from './catalog';
import { type GraphPreset, tileGraph } from './graphs';
import { integerIn, mapIn, mapsIn, needed, textIn, wordingIn } from './members';
import { baseOf } from './typeFacts';

const kinds = [
  'analog',
  'discrete',
  'pressure',
  'relay',
  'energy',
  'system',
  'boiler',
  'circuit',
  'multiCircuit',
  'program',
  'mixer',
  'buderus',
] as const;
export type WidgetKind = (typeof kinds)[number];

/** Which sort of tile draws a type, and its presets. */
export interface ObjectWidget {
  kind: WidgetKind;
  hasRing: boolean;
  unit: string;
  phases: number;
  hasVoltage: boolean;
  /** What users may choose. */
  presets: readonly TilePreset[];
  /** What stored tiles may still name. */
  hiddenPresets: readonly TilePreset[];
}

/** One look and size of a tile. */
export interface TilePreset {
  id: number;
  /** (columns − 1) × 5 + rows. */
  size: number;
  sparkline?: Sparkline;
  /** Names what an object must have. */
  available?: string;
}

export interface Sparkline {
  kind: 'status' | 'line';
  line: number;
  windowMinutes: number;
}

/** Presets that tiles of a kind may name though no type lists them. */
const builtIn: Partial<Record<WidgetKind, readonly TilePreset[]>> = {
  boiler: [{ id: 10, size: 7 }],
};

export const objectWidget: TypeView<ObjectWidget | undefined> = {
  empty: undefined,
  build: (config, source) => {
    const widget = mapIn(config, 'widget') ?? {};
    const kind = widgetKindIn(widget);
    if (!kind) return undefined;
    const graph = tileGraph.build(config, source);
    const all = mapsIn(source.entry, 'widgetPresets');
    const parse = (preset: JsonMap) => parsePreset(preset, graph);
    const presets = all.filter((preset) => preset.hidden !== true).map(parse);
    if (!presets.length) return undefined;
    const spare = (builtIn[kind] ?? []).filter(({ id }) => !presets.some((preset) => preset.id === id));
    return {
      kind,
      hasRing: widget.ring === true,
      unit: wordingIn(widget, 'unit') ?? '',
      phases: integerIn(widget, 'phases') ?? 3,
      hasVoltage: widget.voltage === true,
      presets,
      hiddenPresets: [...all.filter((preset) => preset.hidden === true).map(parse), ...spare],
    };
  },
};

/** None for a name that this app has no tile for. */
export function widgetKindIn(widget: JsonMap): WidgetKind | undefined {
  const name = textIn(widget, 'kind');
  return name === 'discrete' && widget.extended === true ? 'pressure' : kinds.find((kind) => kind === name);
}

function parsePreset(source: JsonMap, graph: GraphPreset | undefined): TilePreset {
  return {
    id: needed(integerIn, source, 'preset'),
    size: needed(integerIn, source, 'size'),
    sparkline: isJsonMap(source.sparkline) ? parseSparkline(source.sparkline, graph) : undefined,
    available: wordingIn(source, 'available'),
  };
}

/** None when the type's chart has no such line of that sort. */
function parseSparkline(source: JsonMap, graph: GraphPreset | undefined): Sparkline | undefined {
  const kind = source.kind === 'status' ? 'status' : 'line';
  const line = needed(integerIn, source, 'line');
  if (graph?.series.get(line)?.kind !== (kind === 'status' ? 'band' : 'line')) return undefined;
  return { kind, line, windowMinutes: needed(integerIn, source, 'windowMinutes') };
}

/** The type whose tile draws the given one: itself, one that it was made from, or a sibling of an unknown type. */
export function widgetTypeOf(catalog: Catalog, type: number): number | undefined {
  if (!catalog.types.has(type)) return siblingOf(catalog, type);
  const visited = new Set<number>();
  let code: number | undefined = type;
  while (code !== undefined && !visited.has(code)) {
    if (catalog.view(code, objectWidget)) return code;
    visited.add(code);
    code = baseOf(catalog.types.get(code));
  }
  return undefined;
}

/** A family whose tiles are all of one kind lends the tile that most of its types rely on. */
function siblingOf(catalog: Catalog, type: number): number | undefined {
  const codes = catalog.families.get(typeCode(type).family)?.codes ?? [];
  const candidates = codes.filter((code) => catalog.view(code, objectWidget)).sort((one, other) => one - other);
  const kindOfTile = (code: number) => catalog.view(code, objectWidget)?.kind;
  if (new Set(candidates.map(kindOfTile)).size !== 1) return undefined;
  const bases = new Set(codes.map((code) => baseOf(catalog.types.get(code))));
  return candidates.find((code) => bases.has(code)) ?? candidates[0];
}
