import type { WidgetKind } from '../../core/catalog/widgets';
import type { Face } from './tile';

const faces = import.meta.glob<Face>('./faces/*.tsx', { eager: true, import: 'face' });

/** How a kind of tile is drawn. Kinds without a face of their own get the sensor's. */
export const faceOf = (kind: WidgetKind): Face => faces[`./faces/${kind}.tsx`] ?? faces['./faces/sensor.tsx']!;
