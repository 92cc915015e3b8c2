import { isJsonMap, type JsonMap } from '../json/json';
import { typeCode } from '../model/typeCode';
import type { Catalog, TypeView } from './catalog';
import { type GraphPreset, tileGraph } from './graphs';
import { integerIn, mapIn, mapsIn, needed, textIn, textFormIn } from './members';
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

export interface ObjectWidget {
  kind: WidgetKind;
  hasRing: boolean;
  unit: string;
  phases: number;
  hasVoltage: boolean;
  /** Offered to users. */
  presets: readonly TilePreset[];
  /** No longer offered, but still used by stored tiles. */
  hiddenPresets: readonly TilePreset[];
}

/** An appearance and size of a tile. */
export interface TilePreset {
  id: number;
  /** (columns − 1) × 5 + rows. */
  size: number;
  sparkline?: Sparkline;
  /** Name of a feature that the object must have. */
  requiredFeature?: string;
}

export interface Sparkline {
  kind: 'status' | 'line';
  line: number;
  windowMinutes: number;
}

/** Presets that stored tiles of a kind may have although no type lists them. */
const unlistedPresets: Partial<Record<WidgetKind, readonly TilePreset[]>> = {
  boiler: [{ id: 10, size: 7 }],
};

export const objectWidget: TypeView<ObjectWidget | undefined> = {
  empty: undefined,
  build: (config, source) => {
    const widget = mapIn(config, 'widget') ?? {};
    const kind = widgetKindIn(widget);
    if (!kind) return undefined;
    const graph = tileGraph.build(config, source);
    const presetSources = mapsIn(source.entry, 'widgetPresets');
    const parse = (preset: JsonMap) => parsePreset(preset, graph);
    const presets = presetSources.filter((preset) => preset.hidden !== true).map(parse);
    if (!presets.length) return undefined;
    const extraPresets = (unlistedPresets[kind] ?? []).filter(({ id }) => !presets.some((preset) => preset.id === id));
    return {
      kind,
      hasRing: widget.ring === true,
      unit: textFormIn(widget, 'unit') ?? '',
      phases: integerIn(widget, 'phases') ?? 3,
      hasVoltage: widget.voltage === true,
      presets,
      hiddenPresets: [...presetSources.filter((preset) => preset.hidden === true).map(parse), ...extraPresets],
    };
  },
};

/** The kind of tile. Undefined if this app doesn't support it. */
export function widgetKindIn(widget: JsonMap): WidgetKind | undefined {
  const name = textIn(widget, 'kind');
  return name === 'discrete' && widget.extended === true ? 'pressure' : kinds.find((kind) => kind === name);
}

function parsePreset(source: JsonMap, graph: GraphPreset | undefined): TilePreset {
  return {
    id: needed(integerIn, source, 'preset'),
    size: needed(integerIn, source, 'size'),
    sparkline: isJsonMap(source.sparkline) ? parseSparkline(source.sparkline, graph) : undefined,
    requiredFeature: textFormIn(source, 'available'),
  };
}

/** Undefined if the type's chart has no such line of the right kind. */
function parseSparkline(source: JsonMap, graph: GraphPreset | undefined): Sparkline | undefined {
  const kind = source.kind === 'status' ? 'status' : 'line';
  const line = needed(integerIn, source, 'line');
  if (graph?.series.get(line)?.kind !== (kind === 'status' ? 'band' : 'line')) return undefined;
  return { kind, line, windowMinutes: needed(integerIn, source, 'windowMinutes') };
}

/** The type whose tile a type uses: its own, that of a base type, or for an unknown type that of a sibling. */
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

/** The sibling whose tile an unknown type uses, if all tiles of the family are of one kind. */
function siblingOf(catalog: Catalog, type: number): number | undefined {
  const codes = catalog.families.get(typeCode(type).family)?.codes ?? [];
  const candidates = codes.filter((code) => catalog.view(code, objectWidget)).sort((one, other) => one - other);
  const kindOfTile = (code: number) => catalog.view(code, objectWidget)?.kind;
  if (new Set(candidates.map(kindOfTile)).size !== 1) return undefined;
  const bases = new Set(codes.map((code) => baseOf(catalog.types.get(code))));
  return candidates.find((code) => bases.has(code)) ?? candidates[0];
}
