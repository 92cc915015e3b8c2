import { createAtom } from 'mobx';
import type { Json, JsonMap, ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** The members that objects of both cabinets offer to views. */
export interface ValueSource {
  readonly id: number;
  readonly name: string;
  valueAt(path: string): Json | undefined;
}

/** The properties of types that objects need. The catalog provides them. */
export interface TypeRules {
  /** Another path whose pending value is shown at this path, in place of this path's own pending value. */
  mirrorOf(type: number, path: string): string | undefined;
  /** Whether the type has heating circuits that are objects of their own. */
  hasCircuits(type: number): boolean;
  /** The paths of the outside sensor's settings on the type's pages; empty if they have no such section. */
  outsideSensorPaths(type: number): readonly string[];
  /** Whether the type's pages show readings of the devices below the object. */
  readsChildren(type: number): boolean;
  /** The members of an object that the type's settings read. */
  settingMembers(type: number): readonly string[];
  /** The paths at which settings hold ids of other objects, and the special values there that are no ids. */
  references(type: number): readonly { path: string; special: readonly Json[] }[];
  /** The paths that hold the ids of objects whose readings are shown. */
  measuredObjects(type: number): readonly string[];
  /** The keys of the service actions that a command with this code carries out. */
  serviceKeys(type: number, code: number): readonly string[];
}

/**
 * The cloud's JSON of one object. It is observable as a whole: an observer that reads any part of it runs again after
 * each event of the cloud.
 */
export abstract class StoredObject implements ValueSource {
  private readonly signal = createAtom('StoredObject');
  private count = 0;

  constructor(protected map: JsonMap) {}

  abstract readonly name: string;
  abstract valueAt(path: string): Json | undefined;

  get json(): ReadonlyJsonMap {
    return this.observed();
  }

  /** Not observable, since it never changes. Lists use it as a key. */
  get id(): number {
    return readJsonPath(['id'], this.map, 'integer') ?? -1;
  }

  get type(): number {
    return readJsonPath(['type'], this.observed(), 'integer') ?? -1;
  }

  /** The number of changes so far. */
  get revision(): number {
    this.signal.reportObserved();
    return this.count;
  }

  /** Notifies observers. To be called after each change of the JSON. */
  reportChange(): void {
    this.count++;
    this.signal.reportChanged();
  }

  protected observed(): JsonMap {
    this.signal.reportObserved();
    return this.map;
  }
}
