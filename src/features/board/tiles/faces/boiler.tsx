import { objectError } from '../../../../core/catalog/binding/status';
import { lazy } from '../../../../ui/navigation/lazy';
import type { Face, TileView } from '../tile';
import { Burner } from './boiler/Burner';

/** Few homes have it on a tile of its own. */
const Heated = lazy(
  () => import('./boiler/Heated'),
  () => null,
);

const isHotWater = (preset: number) => preset === 20 || preset === 21;
const isHeating = (preset: number) => preset === 22 || preset === 23;

/** A boiler: what its burner does, or one of the two things that it heats. */
function BoilerFace({ preset }: TileView) {
  const isWater = isHotWater(preset.id);
  if (isWater || isHeating(preset.id)) return <Heated preset={preset.id} isWater={isWater} />;
  return <Burner preset={preset.id} />;
}

export const face: Face = {
  View: BoilerFace,
  isSmall: (preset) => isHotWater(preset) || isHeating(preset),
  // An error has the whole tile for itself.
  hasChart: (preset, object) => isHotWater(preset) || isHeating(preset) || !objectError(object).isActive,
  modeIcons: (preset, object) => {
    if (objectError(object).isActive) return undefined;
    if (isHotWater(preset)) return { size: 20, only: 'faucet', id: 'tile.dhw.activity' };
    return [4, 24, 25].includes(preset) ? { size: 22 } : undefined;
  },
};
