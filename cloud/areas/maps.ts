/*
 * Serves map styles and the world data that they draw. One builder turns a palette into a complete
 * style, whose layers pick their features from a single source by `kind`. Styles therefore differ
 * only in name and colours, and a new palette gets its route without further code. Layers are
 * drawn in the order of their list, so the background must come first and the labels last.
 */
import type { Json, JsonMap } from '../../src/core/json/json';
import type { Cloud } from '../cloud';
import { world } from '../world';

/**
 * The colours in which styles differ. `land` is also the halo around labels, so it has to contrast
 * with `text`.
 */
interface Palette {
  water: string;
  land: string;
  park: string;
  road: string;
  edge: string;
  text: string;
}

const palettes: Readonly<Record<string, Palette>> = {
  liberty: { water: '#a6cbe3', land: '#f8f4f0', park: '#cfe6bd', road: '#ffffff', edge: '#d9cdbf', text: '#3d3a36' },
  bright: { water: '#8fc4e8', land: '#f2efe6', park: '#b9dd9b', road: '#ffe08a', edge: '#c9a24c', text: '#1f2328' },
  positron: { water: '#cad2d3', land: '#f2f3f0', park: '#e3e8df', road: '#ffffff', edge: '#d8d9d6', text: '#62666b' },
  fiord: { water: '#38435c', land: '#45516e', park: '#4b5f6b', road: '#5b6a8c', edge: '#3a455e', text: '#dbe3f4' },
  dark: { water: '#1b1b1d', land: '#0c0c0c', park: '#151a15', road: '#2a2a2c', edge: '#101010', text: '#a5a5a8' },
};

/**
 * Builds a filter that the map evaluates for each feature: kindIs('street', 'avenue') passes
 * features of either kind. `literal` keeps the list from being read as an expression itself.
 */
const kindIs = (...kinds: string[]): Json => ['in', ['get', 'kind'], ['literal', kinds]];
/** Grows with the zoom level. */
const lineWidth = (from: number, to: number): Json => ['interpolate', ['exponential', 1.6], ['zoom'], 12, from, 18, to];

/**
 * Streets lie on a wider line in the edge colour, which shows as their border: 0.8 on 1.6 at zoom
 * 12, and 18 on 26 at zoom 18. Avenues are as wide as that edge and cover it. Beyond these two
 * zoom levels the widths stay constant.
 */
function styleOf({ water, land, park, road, edge, text }: Palette, styleName: string): JsonMap {
  const paintText = { 'text-color': text, 'text-halo-color': land, 'text-halo-width': 1.4 };
  const layer = (id: string, type: string, filter: Json, more: JsonMap): JsonMap => ({
    id,
    type,
    source: 'home',
    filter,
    ...more,
  });
  const round = { 'line-cap': 'round', 'line-join': 'round' };
  // The text is the feature's `name`. `more` is spread last and here carries zoom limits; a
  // `layout` in it would replace the one built here, text included.
  const label = (id: string, filter: Json, layout: JsonMap, more: JsonMap = {}) =>
    layer(id, 'symbol', filter, { layout: { 'text-field': ['get', 'name'], ...layout }, paint: paintText, ...more });
  // Seen from `map/styles/`, '../world.json' is the route `map/world.json`, so the two paths must
  // change together.
  return {
    version: 8,
    name: styleName,
    sources: { home: { type: 'geojson', data: '../world.json', attribution: 'Sample map' } },
    layers: [
      { id: 'background', type: 'background', paint: { 'background-color': water } },
      layer('land', 'fill', kindIs('land'), { paint: { 'fill-color': land } }),
      layer('park', 'fill', kindIs('park'), { minzoom: 11, paint: { 'fill-color': park } }),
      layer('river', 'line', kindIs('river'), {
        minzoom: 11,
        layout: round,
        paint: { 'line-color': water, 'line-width': lineWidth(4, 60) },
      }),
      layer('street-edge', 'line', kindIs('street', 'avenue'), {
        minzoom: 12,
        layout: round,
        paint: { 'line-color': edge, 'line-width': lineWidth(1.6, 26) },
      }),
      layer('street', 'line', kindIs('street'), {
        minzoom: 12,
        layout: round,
        paint: { 'line-color': road, 'line-width': lineWidth(0.8, 18) },
      }),
      layer('avenue', 'line', kindIs('avenue'), {
        minzoom: 11,
        layout: round,
        paint: { 'line-color': road, 'line-width': lineWidth(1.6, 26) },
      }),
      label('continents', kindIs('continent'), { 'text-size': 15 }, { maxzoom: 4 }),
      label('cities', kindIs('city'), { 'text-size': 14 }, { minzoom: 3, maxzoom: 12 }),
      label('parks', kindIs('park'), { 'text-size': 12 }, { minzoom: 14 }),
      label(
        'street-names',
        kindIs('street', 'avenue', 'river'),
        { 'symbol-placement': 'line', 'text-size': 12 },
        { minzoom: 13 },
      ),
    ],
  };
}

/** Map styles by name, and the small sample world that all of them draw. */
export function maps(cloud: Cloud) {
  for (const [name, palette] of Object.entries(palettes))
    cloud.file(`map/styles/${name}.json`, () => Response.json(styleOf(palette, name)));
  cloud.file('map/world.json', () => Response.json(world));
}
