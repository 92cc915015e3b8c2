import type { Catalog } from '../../core/catalog/catalog';
import type { ObjectWidget } from '../../core/catalog/widgets';
import { isJsonMap, type Json } from '../../core/json/json';

/** A type that shows its tiles, also for all others whose tiles look the same. */
export interface TileExample {
  type: number;
  /** The type itself among them. */
  types: readonly number[];
  widget: ObjectWidget;
}

/** Members of a type's description that its tiles don't depend on. */
const unseen = new Set(['name', 'icon', 'variant', 'info', 'settings', 'service', 'graph']);

/** Every look that tiles of the catalog have. */
export function tileExamples(catalog: Catalog): TileExample[] {
  const examples = new Map<string, TileExample & { types: number[] }>();
  for (const type of catalog.types.keys()) {
    const widget = catalog.widgetOf(type);
    if (!widget) continue;
    const config = Object.entries(catalog.config(type) ?? {}).filter(([name]) => !unseen.has(name));
    const look = JSON.stringify([widget, Object.fromEntries(config)], inOrder);
    const known = examples.get(look);
    if (known) known.types.push(type);
    else examples.set(look, { type, types: [type], widget });
  }
  return [...examples.values()];
}

/** Members count, not their order. */
const inOrder = (_: string, value: Json) =>
  isJsonMap(value)
    ? Object.fromEntries(Object.entries(value).toSorted(([one], [other]) => (one < other ? -1 : 1)))
    : value;
