import type { Json } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import type { Place } from '../../core/projects/projectBoard';
import type { Position } from '../../ui/fields/position';
import { sideBySide } from './plan/planView';

/** What a map shows: its middle, and how close it is. */
export interface Sight {
  place: Position;
  zoom: number;
}

/** At level 0 the whole earth is so many pixels wide. */
const earth = 512;
/** On the narrowest phone, with room for the marks themselves. */
const room = 240;
const [usual, closest] = [12, 16];

const northward = (latitude: number) => Math.cos((latitude * Math.PI) / 180);

/** Where the user wants the map to open. */
export function centreOf(project: Json | undefined): Position | undefined {
  for (const holder of ['zoom', 'settings']) {
    const latitude = readJsonPath([holder, 'map', 'lat'], project, 'number');
    const longitude = readJsonPath([holder, 'map', 'lng'], project, 'number');
    if (latitude !== undefined && longitude !== undefined) return { latitude, longitude };
  }
  return undefined;
}

/** The closest look around a place that still shows all the others. */
export function zoomToShow(centre: Position, places: readonly Position[]): number {
  if (!places.length) return usual;
  const ways = places.map(({ latitude, longitude }) =>
    Math.max(Math.abs(longitude - centre.longitude), Math.abs(latitude - centre.latitude) / northward(centre.latitude)),
  );
  const width = (2 * Math.max(...ways) * earth) / 360;
  return Math.min(closest, Math.max(1, Math.log2(room / width)));
}

/** Places side by side in the middle of a map. */
export function placeOnMap({ place, zoom }: Sight, index: number, count: number): Place {
  const degrees = 360 / (earth * 2 ** zoom);
  const { x, y } = sideBySide(index, count, room);
  return {
    x: place.longitude + x * degrees,
    y: place.latitude - y * degrees * northward(place.latitude),
  };
}
