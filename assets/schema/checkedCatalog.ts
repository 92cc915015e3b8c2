import type { Catalog } from '../../src/core/catalog/catalog';
import { pageGraph } from '../../src/core/catalog/graphs';
import { infoCards } from '../../src/core/catalog/info';
import { settingsLayout } from '../../src/core/catalog/pageTabs';
import { parseCatalog } from '../../src/core/catalog/parseCatalog';
import { pageMetrics } from '../../src/core/catalog/readings';
import { objectWidget } from '../../src/core/catalog/widgets';
import type { JsonMap } from '../../src/core/json/json';
import { joinCatalog } from './joinCatalog';

/** Builds and validates the built-in catalog. Returns its text and the keys of its texts. */
export function checkedCatalog(revisionOf: (content: string) => JsonMap): { text: string; keys: ReadonlySet<string> } {
  const content = joinCatalog();
  const text = JSON.stringify({ revision: revisionOf(JSON.stringify(content)), ...content });
  const catalog = parseCatalog(text);
  for (const type of catalog.types.keys()) checkPage(catalog, type);
  return { text, keys: new Set(catalog.texts.keys()) };
}

/** Builds the views that the app doesn't validate in a download. */
function checkPage(catalog: Catalog, type: number): void {
  for (const view of [pageMetrics, pageGraph, settingsLayout, infoCards, objectWidget])
    catalog.view<unknown>(type, view);
}
