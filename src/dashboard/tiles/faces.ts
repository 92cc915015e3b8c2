import { useEffect, useReducer } from 'react';
import type { WidgetKind } from '../../core/catalog/widgets';
import type { Face } from './tile';

const files = import.meta.glob<{ face: Face }>('./faces/*.tsx');
const faces = new Map<string, Face>();
const loads = new Map<string, Promise<void>>();

const pathOf = (kind: WidgetKind) => [`./faces/${kind}.tsx`, './faces/sensor.tsx'].find((path) => path in files)!;

/** The face of a kind of tile; undefined until its code is there. Kinds without one of their own get the sensor's. */
export function useFace(kind: WidgetKind | undefined): Face | undefined {
  const path = kind && pathOf(kind);
  const face = path && faces.get(path);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (path && !face) load(path).then(drawAgain, (error: unknown) => reportError(error));
  }, [path, face]);
  return face || undefined;
}

function load(path: string): Promise<void> {
  const known = loads.get(path);
  if (known) return known;
  const load = files[path]!().then(
    (file) => void faces.set(path, file.face),
    (error: unknown) => {
      // The next tile tries again.
      loads.delete(path);
      throw error;
    },
  );
  loads.set(path, load);
  return load;
}
