import { createAtom } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** The cloud's JSON as views see it. Who writes into it does not compile. */
export type ReadonlyJson = null | boolean | number | string | readonly ReadonlyJson[] | ReadonlyJsonMap;
export interface ReadonlyJsonMap {
  readonly [key: string]: ReadonlyJson;
}

/** What objects of both cabinets offer to a view. */
export interface ValueSource {
  readonly id: number;
  readonly name: string;
  valueAt(path: string): Json | undefined;
}

/** The few things that objects must know of a type. The catalog tells them. */
export interface TypeRules {
  /** The type keeps its outside sensor in its heating circuits. */
  hasCircuits(type: number): boolean;
  /** Where the value of a path is looked up first while a change is on its way. */
  mirrorOf(type: number, path: string): string | undefined;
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

  get id(): number {
    return readJsonPath(['id'], this.observed(), 'integer') ?? -1;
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
