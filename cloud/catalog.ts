import text from '../assets/schema/catalog.json?raw';
import { parseCatalog } from '../src/core/catalog/parseCatalog';

/** The built-in catalog: what devices of each type hold and how they react. */
export const catalog = parseCatalog(text);
