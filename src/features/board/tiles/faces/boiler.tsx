import { objectError } from '../../../../core/catalog/binding/status';
import { lazy } from '../../../../ui/navigation/lazy';
import {
  boilerGauge,
  boilerHeating,
  boilerHeatingChart,
  boilerHeatingGauge,
  boilerHotWater,
  boilerHotWaterChart,
  boilerModulation,
} from '../presets';
import type { Face, ModeIconsLook, TileView } from '../tile';
import { Burner } from './boiler/Burner';

/** Lazy-loaded, since few homes have such a tile. */
const Heated = lazy(
  () => import('./boiler/Heated'),
  () => null,
);

const isHotWater = (preset: number) => preset === boilerHotWater || preset === boilerHotWaterChart;
const isHeating = (preset: number) => preset === boilerHeating || preset === boilerHeatingChart;

/** A boiler: its burner, its heating or its hot water, depending on the preset. */
function BoilerFace({ preset }: TileView) {
  const isWater = isHotWater(preset.id);
  if (isWater || isHeating(preset.id)) return <Heated preset={preset.id} isWater={isWater} />;
  return <Burner preset={preset.id} />;
}

export const face: Face = {
  View: BoilerFace,
  isSmall: (preset) => isHotWater(preset) || isHeating(preset),
  // An error takes the whole tile.
  hasChart: (preset, object) => isHotWater(preset) || isHeating(preset) || !objectError(object).isActive,
  modeIcons: (preset, object): ModeIconsLook | undefined => {
    if (objectError(object).isActive) return undefined;
    if (isHotWater(preset)) return { size: 20, onlyIcon: 'faucet', id: 'tile.dhw.activity' };
    return [boilerGauge, boilerModulation, boilerHeatingGauge].includes(preset) ? { size: 22 } : undefined;
  },
};
