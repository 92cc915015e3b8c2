import type { ReactNode } from 'react';
import { Spinner } from '../../ui/basics/Spinner';
import type { Position } from '../../ui/fields/position';
import { lazy } from '../../ui/navigation/lazy';
import styles from './map.module.css';

export interface MapMark {
  id: string;
  place: Position;
  /** Stands with its middle on the place; a button of its own takes taps. */
  view: ReactNode;
  /** Stands above the mark, but never leaves the map. */
  card?: ReactNode;
  /** Makes the mark one that can be dragged. */
  onMove?: (place: Position) => void;
}

export interface MapViewProps {
  /** Without it the map opens so close that all marks show. Another one moves the map. */
  centre?: Position;
  /** Another number leads the map to its centre anew, wherever it has been moved since. */
  lead?: number;
  zoom?: number;
  /** From 1, the plain one. */
  contrast?: number;
  marks?: readonly MapMark[];
  /** A tap beside the marks. */
  onPress?: (place: Position) => void;
  /** When the map has opened, been moved or zoomed. */
  onMoved?: (place: Position, zoom: number) => void;
  /** Stands in for a map that can't be shown here. */
  fallback?: ReactNode;
}

const Waiting = () => (
  <div className={styles.map}>
    <div className={styles.waiting}>
      <Spinner />
    </div>
  </div>
);

/** A map with marks. The code that draws it is large and comes with the first one. */
const MapView = lazy<MapViewProps>(() => import('./LiveMap'), Waiting);
export default MapView;
