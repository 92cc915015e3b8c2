import text from '../assets/schema/catalog.json?raw';
import { parseCatalog } from '../src/core/catalog/parseCatalog';

/** The built-in catalog: what devices of each type hold and how they react. */
export const catalog = parseCatalog(text);

/** What the cloud calls a new object of this type. */
export function nameFor(type: number, language: string): string {
  const names = catalog.texts.get(String(catalog.config(type)?.name));
  return String(names?.[language] ?? names?.ru);
}
