import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';

/** A position in percent of the plan's size, from its upper left corner. */
export interface OldPlace {
  x: number;
  y: number;
}

export interface OldPlanObject extends OldPlace {
  id: number;
}

/** Another project on the plan: a box on a picture or a grid, a marker on a map. */
export interface PlacedProject extends OldPlace {
  id: number;
  name: string;
  width: number;
  height: number;
  lat: number;
  lng: number;
}

export const onPicture = 1 as const;
export const onMap = 2 as const;
export const onGrid = 3 as const;
export type OldProjectType = typeof onPicture | typeof onMap | typeof onGrid;

/** Everything that the cloud stores of a project in the old cabinet. */
export interface OldPlan {
  name: string;
  type: OldProjectType;
  isMain: boolean;
  showsNames: boolean;
  /** The name and the id of the picture in the cloud. */
  picture: { src?: string; id?: Json };
  centre?: { lat: number; lng: number; zoom: number };
  objects: readonly OldPlanObject[];
  projects: readonly PlacedProject[];
}

/** The first position and size of another project, before the user moves it. */
export const defaultBox = { x: 50, y: 50, width: 20, height: 20, lat: 0, lng: 0 };

export function readOldPlan(json: JsonMap): OldPlan {
  const type = readJsonPath(['project_type'], json, 'integer');
  const data = readJsonPath(['project_data'], json, 'map') ?? {};
  const zoom = readJsonPath(['zoom'], data, 'map');
  const mapsAt = (key: string) => Object.values(readJsonPath([key], data, 'map') ?? {}).filter(isJsonMap);
  const number = (key: string, from: JsonMap) => readJsonPath([key], from, 'number') ?? 0;
  const placeOf = (item: JsonMap) => ({
    id: readJsonPath(['id'], item, 'integer') ?? -1,
    x: number('x', item),
    y: number('y', item),
  });
  const projects = mapsAt('projects');
  return {
    name: readJsonPath(['name'], json, 'text') ?? '',
    type: type === onPicture || type === onMap ? type : onGrid,
    isMain: readJsonPath(['main_project'], json, 'integer') === 1,
    // `clouse_name` means that the names are hidden.
    showsNames: readJsonPath(['clouse_name'], data, 'integer') === 0,
    picture: {
      src: readJsonPath(['img', 'src'], data, 'text'),
      id: readJsonPath(['img'], data, 'map')?.id ?? undefined,
    },
    centre: zoom && {
      lat: number('lat', zoom),
      lng: number('lng', zoom),
      zoom: readJsonPath(['zoom'], zoom, 'integer') ?? 1,
    },
    objects: mapsAt('equipments').map(placeOf),
    projects: (projects.length ? projects : mapsAt('elements')).map((item) => ({
      ...placeOf(item),
      name: readJsonPath(['name'], item, 'text') ?? '',
      // The user could neither see nor touch a box without a size.
      width: number('width', item) || defaultBox.width,
      height: number('height', item) || defaultBox.height,
      lat: number('lat', item),
      lng: number('lng', item),
    })),
  };
}

/** A save always sends the whole plan. */
export function writeOldPlan(plan: OldPlan): JsonMap {
  const { type, showsNames, objects, projects } = plan;
  const byId = (items: readonly (JsonMap & { id: number })[]) =>
    Object.fromEntries(items.map((item) => [item.id, item]));
  if (type === onMap) {
    const elements = projects.map(({ id, lat, lng, name }, num) => ({ id, lat, lng, name, num }));
    return { ...headOf(plan), project_data: { zoom: centreOf(plan), elements: { ...elements } as unknown as JsonMap } };
  }
  return {
    ...headOf(plan),
    project_data: {
      ...(type === onPicture && { img: pictureOf(plan) }),
      equipments: byId(objects.map(({ id, x, y }) => ({ id, x, y }))),
      projects: byId(projects.map(({ id, x, y, height, width }) => ({ id, x, y, height, width }))),
      clouse_name: !showsNames,
    },
  };
}

/** The data of a new project, which is still empty. */
export function writeNewPlan(plan: OldPlan): JsonMap {
  const { type } = plan;
  const empty: JsonMap = { equipments: [], projects: [] };
  const data: JsonMap =
    type === onMap ? { zoom: centreOf(plan) } : type === onPicture ? { img: pictureOf(plan), ...empty } : empty;
  return { ...headOf(plan), project_data: data };
}

const headOf = ({ type, name, isMain }: OldPlan): JsonMap => ({ type, name, set_main: isMain ? 1 : 0 });
const centreOf = ({ centre }: OldPlan): JsonMap => ({ ...(centre ?? { lat: 0, lng: 0, zoom: 1 }) });
const pictureOf = ({ picture: { src, id } }: OldPlan): JsonMap => ({ src: src ?? null, id: id ?? null });
