import type { JsonMap } from '../src/core/json/json';

type Point = [longitude: number, latitude: number];

const feature = (kind: string, geometry: JsonMap, name?: readonly [ru: string, en: string]): JsonMap => ({
  type: 'Feature',
  properties: { kind, ...(name && { name: name[0], 'name:ru': name[0], 'name:en': name[1] }) },
  geometry,
});
const area = (kind: string, points: readonly Point[], name?: readonly [string, string]) =>
  feature(kind, { type: 'Polygon', coordinates: [[...points, points[0]!]] }, name);
const line = (kind: string, points: readonly Point[], name?: readonly [string, string]) =>
  feature(kind, { type: 'LineString', coordinates: [...points] }, name);
const place = (kind: string, point: Point, ru: string, en: string) =>
  feature(kind, { type: 'Point', coordinates: point }, [ru, en]);

const continents: readonly (readonly [at: Point, ru: string, en: string, coast: readonly Point[]])[] = [
  // prettier-ignore
  [[80, 52], 'Евразия', 'Eurasia', [
    [-9, 43], [-9, 37], [-5, 36], [0, 39], [3, 42], [8, 44], [12, 42], [16, 38], [18, 40], [13, 45], [19, 42], [23, 37],
    [24, 40], [27, 37], [36, 36], [34, 31], [35, 28], [43, 13], [52, 16], [60, 22], [56, 26], [50, 30], [57, 27], [67, 25],
    [73, 20], [77, 8], [80, 14], [88, 22], [92, 22], [98, 10], [103, 2], [101, 13], [105, 9], [109, 13], [106, 20],
    [114, 22], [122, 30], [119, 37], [125, 40], [127, 35], [129, 37], [128, 40], [140, 48], [138, 54], [155, 59],
    [157, 51], [163, 57], [179, 63], [179, 69], [160, 70], [140, 73], [113, 74], [104, 78], [80, 73], [68, 69], [55, 69],
    [44, 66], [33, 67], [41, 67], [28, 71], [15, 68], [5, 61], [7, 58], [11, 59], [13, 55], [19, 60], [17, 61], [24, 66],
    [22, 61], [30, 60], [21, 57], [19, 54], [10, 54], [8, 57], [8, 54], [2, 51], [-5, 48], [-1, 46], [-2, 43],
  ]],
  // prettier-ignore
  [[20, 5], 'Африка', 'Africa', [
    [-6, 36], [10, 37], [11, 33], [20, 32], [32, 31], [43, 11], [51, 12], [40, -3], [40, -16], [35, -24], [27, -34],
    [18, -34], [12, -17], [13, -5], [9, 4], [-8, 4], [-17, 14], [-16, 24], [-9, 32],
  ]],
  // prettier-ignore
  [[-100, 45], 'Северная Америка', 'North America', [
    [-168, 66], [-156, 71], [-125, 70], [-95, 72], [-82, 68], [-94, 60], [-80, 51], [-78, 62], [-65, 59], [-56, 52],
    [-65, 45], [-75, 39], [-81, 31], [-80, 25], [-84, 30], [-97, 28], [-95, 18], [-87, 21], [-83, 10], [-78, 8],
    [-84, 8], [-105, 20], [-113, 31], [-110, 23], [-122, 37], [-124, 48], [-135, 58], [-152, 60], [-165, 55], [-160, 59],
  ]],
  // prettier-ignore
  [[-60, -15], 'Южная Америка', 'South America', [
    [-78, 8], [-72, 12], [-60, 9], [-50, 1], [-35, -6], [-40, -22], [-48, -27], [-58, -38], [-65, -42], [-69, -52],
    [-74, -50], [-71, -30], [-70, -18], [-81, -5],
  ]],
  // prettier-ignore
  [[134, -25], 'Австралия', 'Australia', [
    [114, -22], [122, -18], [131, -12], [136, -12], [140, -17], [142, -11], [146, -19], [153, -26], [150, -37],
    [140, -38], [131, -32], [116, -35],
  ]],
  // prettier-ignore
  [[-42, 73], 'Гренландия', 'Greenland', [[-45, 60], [-52, 68], [-68, 76], [-60, 82], [-30, 83], [-20, 74], [-32, 68]]],
  // prettier-ignore
  [[20, -80], 'Антарктида', 'Antarctica', [
    [-180, -78], [-120, -74], [-60, -64], [-60, -75], [-20, -72], [50, -67], [110, -66], [170, -71], [180, -78],
    [180, -85], [-180, -85],
  ]],
  [[-2, 54], 'Великобритания', 'Great Britain', [[-5, 50], [1, 51], [0, 54], [-2, 58], [-5, 58], [-3, 54], [-5, 52]]], // prettier-ignore
  [[138, 37], 'Япония', 'Japan', [[131, 32], [135, 34], [140, 36], [142, 43], [145, 44], [141, 45], [139, 38], [132, 35]]], // prettier-ignore
];

/** The centre of the neighbourhood, whose grid of streets is slightly rotated. */
const centre: Point = [37.6173, 55.7558];
const pointAt = (east: number, north: number): Point => [
  Number((centre[0] + (east + north * 0.15) / 62_700).toFixed(6)),
  Number((centre[1] + (north - east * 0.1) / 111_300).toFixed(6)),
];
const streetAlong = (north: number) => [-900, -300, 300, 900].map((east) => pointAt(east, north));
const streetAcross = (east: number) => [-700, -200, 250, 700].map((north) => pointAt(east, north));

const streets: readonly (readonly [kind: string, points: Point[], ru: string, en: string])[] = [
  ['avenue', streetAlong(-60), 'Тёплый проспект', 'Warm Avenue'],
  ['street', streetAlong(160), 'Садовая улица', 'Garden Street'],
  ['street', streetAlong(-290), 'Яблоневая улица', 'Apple Street'],
  ['avenue', streetAcross(-420), 'Речной проспект', 'River Avenue'],
  ['street', streetAcross(70), 'Школьный переулок', 'School Lane'],
  ['street', streetAcross(360), 'Вокзальная улица', 'Station Street'],
];
const park = [pointAt(-380, 190), pointAt(40, 190), pointAt(40, 460), pointAt(-380, 460)];
const river = [pointAt(-900, -520), pointAt(-500, -460), pointAt(-100, -560), pointAt(300, -470), pointAt(900, -540)];

/** The world that all maps show. "name" is in the local language. */
export const world: JsonMap = {
  type: 'FeatureCollection',
  features: [
    ...continents.map(([, , , coast]) => area('land', coast)),
    ...continents.map(([point, ru, en]) => place('continent', point, ru, en)),
    place('city', [37.62, 55.75], 'Москва', 'Moscow'),
    place('city', [30.32, 59.94], 'Санкт-Петербург', 'Saint Petersburg'),
    place('city', [82.92, 55.03], 'Новосибирск', 'Novosibirsk'),
    area('park', park, ['Липовый парк', 'Linden Park']),
    line('river', river, ['Тихая', 'Quiet River']),
    ...streets.map(([kind, points, ru, en]) => line(kind, points, [ru, en])),
  ],
};
