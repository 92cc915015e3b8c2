import { buderusKind } from '../../../../core/catalog/binding/buderus/modules';
import { lazy } from '../../../../ui/navigation/lazy';
import { buderusSmall } from '../presets';
import type { Face } from '../tile';

/** A Buderus installation summed up, or one of its modules. Few homes have one, so its code comes when it is there. */
export const face: Face = {
  View: lazy(
    () => import('./buderus/BuderusFace'),
    () => null,
  ),
  // These two have more to tell in that place.
  hasChart: (_, { type }) => !['boiler', 'fm458'].includes(buderusKind(type) ?? ''),
  modeIcons: (preset) => (preset === buderusSmall ? { size: 20 } : undefined),
};
