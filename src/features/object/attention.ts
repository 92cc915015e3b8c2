import { runningCatalog } from '../../core/catalog/catalog';
import type { AttentionSettings } from '../../core/catalog/info';

/** How the user keeps objects of a type out of the attention list; undefined where they always belong there. */
export function attentionSettings(type: number): AttentionSettings | undefined {
  const catalog = runningCatalog();
  const config = catalog?.config(type);
  const { attention } = catalog ?? {};
  return config && attention?.excludeConfigFlags.every((flag) => config[flag] !== true) ? attention : undefined;
}
