import type { HolderProps } from '../../../controls/old/showRecord';
import { DeviceFacts } from '../parts/DeviceFacts';

/** A touch-memory key, which has nothing to set. */
export default function TouchKey({ holder }: HolderProps) {
  return <DeviceFacts holder={holder} />;
}
