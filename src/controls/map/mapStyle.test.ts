import { expect, test } from 'vitest';
import { readStyle, styleName } from './mapStyle';
import { plainPlace } from './place';

test.each([
  [{ latitude: 55.12345678, longitude: 190 }, [55.123457, -170]],
  [{ latitude: 95, longitude: -540.5 }, [90, 179.5]],
  [{ latitude: Number.NaN, longitude: Infinity }, [0, 0]],
])('the place %j is normalised to %j', (place, [latitude, longitude]) => {
  expect(plainPlace(place)).toEqual({ latitude, longitude });
});

test('each theme and contrast has its own style', () => {
  const names = [false, true].map((isDark) => [1, 2, 3].map((contrast) => styleName({ isDark, contrast })));
  expect(names).toEqual([
    ['liberty', 'bright', 'positron'],
    ['fiord', 'fiord', 'dark'],
  ]);
});

test('a style gets absolute URLs and labels in the language', () => {
  const label = (field: unknown) => ({ id: 'a', type: 'symbol', layout: { 'text-field': field } });
  const style = {
    sources: {
      home: { type: 'vector', tiles: ['../tiles/{z}/{x}.pbf'] },
      far: { type: 'geojson', data: 'http://b/c' },
    },
    glyphs: '/fonts/{fontstack}/{range}.pbf',
    layers: [label('{name}'), label(['get', 'ref']), label(['step', ['zoom'], '', 9, ['get', 'name:latin']])],
  };
  const named = ['get', 'name:en'];
  expect(readStyle(style as never, 'http://a/map/styles/x.json', 'en')).toEqual({
    sources: {
      home: { type: 'vector', tiles: ['http://a/map/tiles/{z}/{x}.pbf'] },
      far: { type: 'geojson', data: 'http://b/c' },
    },
    glyphs: 'http://a/fonts/{fontstack}/{range}.pbf',
    layers: [
      label(['coalesce', named, ['get', 'name']]),
      label(['get', 'ref']),
      label(['step', ['zoom'], '', 9, ['coalesce', named, ['get', 'name:latin']]]),
    ],
  });
});
