// Nothing yet.
import type { ReactNode } from 'react';
import type { Position } from '../../ui/fields/position';

export interface MapMark {
  id: string;
  place: Position;
  /** Stands on its place; a button of its own takes taps. */
  view: ReactNode;
  /** Makes the mark one that can be dragged. */
  onMove?: (place: Position) => void;
}

export interface MapViewProps {
  /** Without it the map opens so close that all marks show. */
  centre?: Position;
  zoom?: number;
  /** From 1, the plain one. */
  contrast?: number;
  marks?: readonly MapMark[];
  /** A tap beside the marks. */
  onPress?: (place: Position) => void;
  /** When the user has moved or zoomed it. */
  onMoved?: (place: Position, zoom: number) => void;
}

const MapView: (props: MapViewProps) => ReactNode = () => null;
export default MapView;
