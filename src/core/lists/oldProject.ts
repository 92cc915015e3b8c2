// Nothing yet.
import type { ObjectHolder } from '../objects/objectHolder';
import type { ObjectRecord } from '../model/records/objectRecord';
import type { NamedRecord } from './tables';

/** All in percent of the plan, from its upper left corner. */
export interface OldPlace {
  x: number;
  y: number;
}

/** An object on a plan. One that the cloud doesn't list isn't drawn, but stays in the plan. */
export interface PlacedObject extends OldPlace {
  id: number;
  holder: ObjectHolder | undefined;
}

/** Another project: a box on a picture or a grid, a mark on a map. */
export interface PlacedProject extends OldPlace {
  id: number;
  name: string;
  width: number;
  height: number;
  lat: number;
  lng: number;
}

export type OldProjectType = 1 | 2 | 3;

/** A project of the old cabinet: a picture, a map or a grid, fetched again each 10 seconds and saved whole. */
export interface OldProject {
  readonly id: number;
  readonly name: string;
  /** 1: a picture, 2: a map, 3: a grid. */
  readonly type: OldProjectType;
  readonly isMain: boolean;
  readonly showsNames: boolean;
  /** The name and the id under which the cloud keeps the picture. */
  readonly picture: { src?: string; id?: number };
  readonly centre: { lat: number; lng: number; zoom: number } | undefined;
  readonly objects: readonly PlacedObject[];
  readonly projects: readonly PlacedProject[];
  readonly isLoaded: boolean;
  /** Why the first load has failed. */
  readonly failure: unknown;

  /** Never fails; `failure` tells. */
  load(): Promise<void>;
  /** Asks for fresh copies until the function that it gives is called. */
  follow(): () => void;

  /** What is added is saved at once. */
  addObjects(records: readonly ObjectRecord[]): void;
  addProject(project: NamedRecord): void;
  remove(item: PlacedObject | PlacedProject): void;

  /** While something is dragged no copy from the cloud counts. */
  hold(): void;
  move(item: PlacedObject | PlacedProject, place: OldPlace): void;
  resize(item: PlacedProject, size: { width: number; height: number }): void;
  /** The end of a drag: sends the whole plan. A refusal is told by a notice. */
  save(): Promise<void>;
}
