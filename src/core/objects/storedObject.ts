import { createAtom } from 'mobx';
import type { Json, JsonMap, ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** What objects of both cabinets offer to a view. */
export interface ValueSource {
  readonly id: number;
  readonly name: string;
  valueAt(path: string): Json | undefined;
}

/** The few things that objects must know of a type. The catalog tells them. */
export interface TypeRules {
  /** Where the value of a path is looked up first while a change is on its way. */
  mirrorOf(type: number, path: string): string | undefined;
  /** The type has heating circuits that are objects of their own. */
  hasCircuits(type: number): boolean;
  /** The paths of the outside sensor's settings that the type's pages show; none when they show no such section. */
  outsideSensorPaths(type: number): readonly string[];
  /** The type's pages show what the devices below it report. */
  readsChildren(type: number): boolean;
  /** The members of the type's objects that its settings read. */
  settingMembers(type: number): readonly string[];
  /** Where its settings name other objects by id, and the values there that name none. */
  references(type: number): readonly { path: string; special: readonly Json[] }[];
  /** Where it names the objects whose readings it shows. */
  measuredObjects(type: number): readonly string[];
  /** The keys of the service actions that a command with this code carries out. */
  serviceKeys(type: number, code: number): readonly string[];
}

/**
 * The cloud's JSON of one object, changed in place, with one signal for all its changes. Whoever reads it inside an
 * observer follows it; one event of the cloud is one change.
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

  /** Never changes, so reading it observes nothing: lists use it as their keys. */
  get id(): number {
    return readJsonPath(['id'], this.map, 'integer') ?? -1;
  }

  get type(): number {
    return readJsonPath(['type'], this.observed(), 'integer') ?? -1;
  }

  /** Grows with every change; observers need not read it. */
  get revision(): number {
    this.signal.reportObserved();
    return this.count;
  }

  /** For those who apply what the cloud reports: the map itself has changed. */
  changed(): void {
    this.count++;
    this.signal.reportChanged();
  }

  protected observed(): JsonMap {
    this.signal.reportObserved();
    return this.map;
  }
}
