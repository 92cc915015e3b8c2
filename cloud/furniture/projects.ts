import type { JsonMap } from '../../src/core/json/json';
import type { OldHome } from '../oldHome';

const [floor, places, desk] = [31, 32, 33];

const atPlaces = (...placements: [id: number, x: number, y: number][]): JsonMap =>
  Object.fromEntries(placements.map(([id, x, y]) => [id, { id, x, y }]));

/** One project of each kind: a picture that leads to a grid, and a map that leads to both. */
export function otto(home: OldHome) {
  home.projects.push(
    {
      id: floor,
      name: 'Cottage, ground floor',
      project_type: 1,
      main_project: 0,
      project_data: {
        img: { src: 'cottage.svg', id: 900 },
        equipments: atPlaces([3101, 26, 28], [3102, 76, 30], [3103, 74, 76]),
        projects: { [desk]: { id: desk, x: 12, y: 66, height: 20, width: 26 } },
        clouse_name: false,
      },
    },
    {
      id: places,
      name: 'Our places',
      project_type: 2,
      main_project: 0,
      project_data: {
        zoom: { lat: 55.7552, lng: 37.619, zoom: 14 },
        elements: {
          0: { id: floor, lat: 55.7558, lng: 37.6173, name: 'Cottage, ground floor', num: 0 },
          1: { id: desk, lat: 55.7539, lng: 37.6231, name: 'Heating', num: 1 },
        },
      },
    },
    {
      id: desk,
      name: 'Heating',
      project_type: 3,
      main_project: 0,
      project_data: {
        equipments: atPlaces([3103, 20, 20], [3102, 45, 40], [3201, 70, 60]),
        projects: {},
        clouse_name: false,
      },
    },
  );
}
