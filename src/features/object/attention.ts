import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { AttentionSettings } from '../../core/catalog/info';

/** The setting that hides objects from the attention list, if their type offers it. */
export function attentionSettings(type: number): AttentionSettings | undefined {
  const catalog = catalogIfLoaded();
  const config = catalog?.config(type);
  const { attention } = catalog ?? {};
  return config && attention?.excludeConfigFlags.every((flag) => config[flag] !== true) ? attention : undefined;
}
