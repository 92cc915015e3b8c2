import { isWaitingForCircuits } from '../core/catalog/binding/layout';
import { conditionsHold } from '../core/catalog/binding/values';
import type { CatalogEntry, CatalogSection } from '../core/catalog/settings';
import type { CloudObject } from '../core/objects/cloudObject';

/** The settings whose conditions hold, by card, without the name, which is edited elsewhere. */
export function visibleGroups(object: CloudObject, { id, groups }: CatalogSection): CatalogEntry[][] {
  if (isWaitingForCircuits(object, id)) return [];
  const isVisible = ({ control, conditions }: CatalogEntry) =>
    !('path' in control && control.path === 'name') && conditionsHold(object, conditions);
  return groups.map((entries) => entries.filter(isVisible)).filter((entries) => entries.length > 0);
}
