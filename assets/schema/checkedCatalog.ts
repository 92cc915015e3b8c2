import { parseCatalog } from '../../src/core/catalog/parseCatalog';
import type { JsonMap } from '../../src/core/json/json';
import { joinCatalog } from './joinCatalog';

/** The text of the built-in catalog, which has passed every check of the app. */
export function checkedCatalog(revisionOf: (content: string) => JsonMap): string {
  const content = joinCatalog();
  const text = JSON.stringify({ ...content, revision: revisionOf(JSON.stringify(content)) });
  parseCatalog(text);
  return text;
}
