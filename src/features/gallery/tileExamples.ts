import type { Catalog } from '../../core/catalog/catalog';
import type { ObjectWidget } from '../../core/catalog/widgets';
import { isJsonMap, type Json } from '../../core/json/json';

/** A type whose tiles are an example for all types with the same look. */
export interface TileExample {
  type: number;
  /** Includes the type itself. */
  types: readonly number[];
  widget: ObjectWidget;
}

/** The members of a type's config that don't affect its tiles. */
const irrelevantMembers = new Set(['name', 'icon', 'variant', 'info', 'settings', 'service', 'graph']);

/** One example for each look of tiles in the catalog. */
export function tileExamples(catalog: Catalog): TileExample[] {
  const examples = new Map<string, TileExample & { types: number[] }>();
  for (const type of catalog.types.keys()) {
    const widget = catalog.widgetOf(type);
    if (!widget) continue;
    const config = Object.entries(catalog.config(type) ?? {}).filter(([name]) => !irrelevantMembers.has(name));
    const look = JSON.stringify([widget, Object.fromEntries(config)], sortMembers);
    const example = examples.get(look);
    if (example) example.types.push(type);
    else examples.set(look, { type, types: [type], widget });
  }
  return [...examples.values()];
}

/** Makes `JSON.stringify` ignore the order of members. */
const sortMembers = (_: string, value: Json) =>
  isJsonMap(value)
    ? Object.fromEntries(Object.entries(value).toSorted(([one], [other]) => (one < other ? -1 : 1)))
    : value;
