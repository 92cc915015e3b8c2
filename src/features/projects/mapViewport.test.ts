import { expect, test } from 'vitest';
import { centreOf, placeOnMap, placesOnMap, zoomToShow } from './mapViewport';

const moscow = { latitude: 55.75, longitude: 37.62 };

test('a map opens at the centre that the user has set, as close as its marks allow', () => {
  const settings = { map: { lat: 1, lng: 2 } };
  expect(centreOf({ zoom: { map: { lat: 55.75, lng: 37.62 } }, settings })).toEqual(moscow);
  expect(centreOf({ zoom: null, settings })).toEqual({ latitude: 1, longitude: 2 });
  expect(centreOf({ settings: { map: { lat: 'x' } } })).toBeUndefined();

  const far = { latitude: 55.75, longitude: 37.72 };
  const zoom = zoomToShow(moscow, [moscow, far]);
  expect(((far.longitude - moscow.longitude) * 512 * 2 ** zoom) / 360).toBeCloseTo(120);
  expect([zoomToShow(moscow, []), zoomToShow(moscow, [moscow])]).toEqual([12, 16]);
});

test('new elements are placed side by side in the middle of a map, later rows to the south', () => {
  const place = (index: number, count: number) => placeOnMap({ centre: moscow, zoom: 12 }, index, count);
  const places = [place(0, 2), place(1, 2)];
  expect((places[0]!.x + places[1]!.x) / 2).toBeCloseTo(moscow.longitude, 1);
  expect(places[1]!.x).toBeGreaterThan(places[0]!.x);
  expect(places[0]!.y).toBeCloseTo(moscow.latitude, 1);
  expect(place(8, 9).y).toBeLessThan(place(0, 9).y);
});

test('elements that were placed on a plan, in pixels, are shown in the middle of a map, the others at their places', () => {
  const elements = [
    { x: 180, y: 170 },
    { x: 560, y: 60 },
    { x: 37.62, y: 55.75 },
  ];
  const [first, second, third] = placesOnMap(elements, moscow);
  expect(third).toEqual(moscow);
  expect(second!.longitude).toBeGreaterThan(first!.longitude);
  expect(zoomToShow(moscow, [first!, second!])).toBeGreaterThan(11);
  const [unmoved] = placesOnMap(elements, undefined);
  expect(Math.abs(unmoved!.latitude)).toBeLessThan(80);
});
