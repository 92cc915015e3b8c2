import type { WidgetKind } from '../../../core/catalog/widgets';
import type { Face } from './tile';

const faces = import.meta.glob<Face>('./faces/*.tsx', { eager: true, import: 'face' });

/** How a kind of tile is drawn. Kinds without a face of their own get the sensor's, and so do small mixers. */
export function faceOf(kind: WidgetKind, preset?: number): Face {
  const isSensor = kind === 'mixer' && (preset === 1 || preset === 2);
  return (isSensor ? undefined : faces[`./faces/${kind}.tsx`]) ?? faces['./faces/sensor.tsx']!;
}
