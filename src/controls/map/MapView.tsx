import type { ReactNode } from 'react';
import { Spinner } from '../../ui/basics/Spinner';
import type { Position } from '../../ui/fields/position';
import { lazy } from '../../ui/navigation/lazy';
import styles from './map.module.css';

export interface MapMark {
  id: string;
  place: Position;
  /** Centred on the place. It needs a button to react to taps. */
  view: ReactNode;
  /** Shown above the mark, but within the map. */
  card?: ReactNode;
  /** Makes the mark draggable; called after a drag. */
  onMove?: (place: Position) => void;
}

export interface MapViewProps {
  /** A change moves the map. If missing, the map opens with all marks in view. */
  centre?: Position;
  /** A change moves the map to its centre again. */
  centreKey?: number;
  zoom?: number;
  /** From 1, the default, to 3. */
  contrast?: number;
  marks?: readonly MapMark[];
  /** Called on a tap beside the marks. */
  onPress?: (place: Position) => void;
  /** Called when the map has opened, moved or zoomed. */
  onMoved?: (place: Position, zoom: number) => void;
  /** Shown if the map can't be displayed. */
  fallback?: ReactNode;
}

const Waiting = () => (
  <div className={styles.map}>
    <div className={styles.waiting}>
      <Spinner />
    </div>
  </div>
);

/** A map with marks, lazy-loaded because its code is large. */
const MapView = lazy<MapViewProps>(() => import('./LiveMap'), Waiting);
export default MapView;
