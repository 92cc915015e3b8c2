import { buderusKind } from '../../../../core/catalog/binding/buderus/modules';
import { lazy } from '../../../../ui/navigation/lazy';
import { buderusSmall } from '../presets';
import type { Face } from '../tile';

/** A Buderus installation, or one of its modules. Lazy-loaded, since few homes have one. */
export const face: Face = {
  View: lazy(
    () => import('./buderus/BuderusFace'),
    () => null,
  ),
  // These two show more values in the place of the chart.
  hasChart: (_, { type }) => !['boiler', 'fm458'].includes(buderusKind(type) ?? ''),
  modeIcons: (preset) => (preset === buderusSmall ? { size: 20 } : undefined),
};
