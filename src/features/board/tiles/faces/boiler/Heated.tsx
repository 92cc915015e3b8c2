import { Heating } from './Heating';
import { HotWater } from './HotWater';

/** One of the two things that a boiler heats. */
export default function Heated({ preset, isWater }: { preset: number; isWater: boolean }) {
  return isWater ? <HotWater /> : <Heating preset={preset} />;
}
