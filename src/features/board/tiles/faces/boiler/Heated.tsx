import { Heating } from './Heating';
import { HotWater } from './HotWater';

/** The hot water or the heating of a boiler. */
export default function Heated({ preset, isWater }: { preset: number; isWater: boolean }) {
  return isWater ? <HotWater /> : <Heating preset={preset} />;
}
