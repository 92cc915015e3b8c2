import type { Json } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import type { Place } from '../../core/projects/projectBoard';
import type { Position } from '../../ui/fields/position';
import { placeInRows } from './plan/planView';

/** The visible part of a map: its centre and its zoom level. */
export interface MapViewport {
  centre: Position;
  zoom: number;
}

/** The width of the whole earth at zoom level 0, in pixels. */
const earthWidth = 512;
/** How far marks can be spread on the narrowest phone, in pixels. */
const marksWidth = 240;
const [defaultZoom, maxZoom] = [12, 16];
/** The latitude at which maps end. */
const maxLatitude = 85;
/** Where elements without a place on the map are shown if the user has set no centre. */
const defaultViewport: MapViewport = { centre: { latitude: 45, longitude: 60 }, zoom: 3 };

/** How many degrees of latitude are as long on the map as one degree of longitude. */
const latitudePerLongitude = (latitude: number) => Math.cos((latitude * Math.PI) / 180);

/** The centre that the user has set for the map. */
export function centreOf(project: Json | undefined): Position | undefined {
  for (const section of ['zoom', 'settings']) {
    const latitude = readJsonPath([section, 'map', 'lat'], project, 'number');
    const longitude = readJsonPath([section, 'map', 'lng'], project, 'number');
    if (latitude !== undefined && longitude !== undefined) return { latitude, longitude };
  }
  return undefined;
}

/** The highest zoom level around a centre that still shows all places. */
export function zoomToShow(centre: Position, places: readonly Position[]): number {
  if (!places.length) return defaultZoom;
  const distances = places.map(({ latitude, longitude }) =>
    Math.max(
      Math.abs(longitude - centre.longitude),
      Math.abs(latitude - centre.latitude) / latitudePerLongitude(centre.latitude),
    ),
  );
  const width = (2 * Math.max(...distances) * earthWidth) / 360;
  return Math.min(maxZoom, Math.max(1, Math.log2(marksWidth / width)));
}

/**
 * The places of a project's elements on its map. The project may have had a plan before, whose places are pixels. An
 * element that would lie beyond the map's edge because of that is shown in the middle, and keeps its stored place.
 */
export function placesOnMap(elements: readonly Place[], centre: Position | undefined): Position[] {
  const viewport = centre ? { centre, zoom: defaultZoom } : defaultViewport;
  return elements.map((element, index) => {
    const isOnMap = Math.abs(element.x) <= 180 && Math.abs(element.y) <= maxLatitude;
    const { x, y } = isOnMap ? element : placeOnMap(viewport, index, elements.length);
    return { latitude: y, longitude: x };
  });
}

/** A place for one of several new elements, side by side in the middle of the map. */
export function placeOnMap({ centre, zoom }: MapViewport, index: number, count: number): Place {
  const degrees = 360 / (earthWidth * 2 ** zoom);
  const { x, y } = placeInRows(index, count, marksWidth);
  return {
    x: centre.longitude + x * degrees,
    y: centre.latitude - y * degrees * latitudePerLongitude(centre.latitude),
  };
}
