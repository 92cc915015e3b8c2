import { compareStructural, createAtom, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { removeMember } from '../json/order';
import { readJsonPath, valueIn } from '../json/read';
import { deepCopyJson, setJsonAtPath } from '../json/write';
import { translate } from '../texts/translate';
import { withTimeout, type Turn, Turns } from '../turns';

const saveLimit = 30_000;

/** Makes a new value from the old one. It has to be idempotent. */
export type Edit = (old: Json | undefined) => Json;

interface PendingChange {
  /** Applied again to the values of each load. */
  edit: Edit;
  /** The value to restore if the save fails. */
  oldValue: Json | undefined;
}

/** A JSON map that is edited by dotted paths, with optimistic updates. */
export abstract class SettingsDocument {
  state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';
  /** Why the last load failed. */
  error: unknown = undefined;
  private defaults: ReadonlyMap<string, Json> = new Map();
  private values: JsonMap = {};
  /** Whether any values have come, and `values` isn't only the user's own changes. */
  private hasValues = false;
  private readonly valuesAtom = createAtom('SettingsDocument');
  private readonly busyIds = observable.set<string>();
  /** Changes that a load may not contain yet, by path. */
  private readonly pendingChanges = new Map<string, PendingChange>();
  private readonly loadTurns = new Turns();
  private latestLoad: Promise<void> = Promise.resolve();

  constructor() {
    makeObservable<SettingsDocument, 'defaults'>(this, {
      state: observable,
      error: observableRef,
      defaults: observableRef,
    });
  }

  /** Whether there are no values yet to change. */
  get isEmpty(): boolean {
    this.valuesAtom.reportObserved();
    return !this.hasValues;
  }

  get(path: string): Json | undefined {
    this.valuesAtom.reportObserved();
    return valueIn(this.values, path) ?? this.defaults.get(path);
  }

  /** The values for paths that the document lacks. They are never saved by themselves. */
  setDefaults(defaults: ReadonlyMap<string, Json>): void {
    runInAction(() => (this.defaults = defaults));
  }

  /** Whether a value is being saved, or a row that saves by itself. */
  isBusy(pathOrId: string): boolean {
    return this.busyIds.has(pathOrId);
  }

  /** Whether any change is still being saved. Some wait for a load or an earlier save. */
  get hasUnsent(): boolean {
    return this.busyIds.size > 0;
  }

  /** Never rejects; `state` and `error` hold the outcome. An overtaken load resolves with the newer one. */
  load(): Promise<void> {
    this.latestLoad = this.read(this.loadTurns.next());
    return this.latestLoad;
  }

  /** Like `load`, but if it fails, the values from before stay in use, and only `error` holds the failure. */
  protected reload(): Promise<void> {
    const isUsable = this.state !== 'failed' && !this.isEmpty;
    this.latestLoad = this.read(this.loadTurns.next(), isUsable ? 'loaded' : 'failed');
    return this.latestLoad;
  }

  /** An optimistic update: if the save fails, the old value returns and this rejects. */
  set(path: string, value: Json): Promise<void> {
    return this.edit(path, () => value);
  }

  /** Like `set`, for a part of a value: a load can still change the rest. */
  async edit(path: string, edit: Edit): Promise<void> {
    if (path === '') throw new RangeError('A setting needs a path');
    if (this.isBusy(path)) throw new Error('Setting is busy');
    const oldValue = valueIn(this.values, path);
    const value = edit(oldValue);
    if (compareStructural(this.get(path), value)) return;
    const change: PendingChange = { edit, oldValue };
    this.pendingChanges.set(path, change);
    this.writeValue(path, value);
    await this.whileBusy(path, async () => {
      try {
        await withSaveLimit(() => this.save(path, value));
      } catch (error) {
        this.pendingChanges.delete(path);
        this.writeValue(path, change.oldValue);
        throw error;
      }
    });
  }

  /** For a row with a save of its own. Does nothing while the row is busy. */
  async saveThrough(id: string, save: () => Promise<unknown>): Promise<void> {
    if (!this.isBusy(id)) await this.whileBusy(id, () => withSaveLimit(save));
  }

  protected abstract fetch(): Promise<JsonMap>;

  protected abstract save(path: string, value: Json): Promise<unknown>;

  /** Changes the loaded values. The user's changes that are still being saved stay on top. */
  protected revise(edit: (values: JsonMap) => void): void {
    if (this.state !== 'loading') this.dropSavedChanges();
    runInAction(() => {
      // A copy, because observers of a part only notice a new object.
      this.values = deepCopyJson(this.values);
      for (const [path, { oldValue }] of this.pendingChanges) this.writeValue(path, oldValue);
      edit(this.values);
      this.applyLoaded(this.values);
    });
  }

  private async read(turn: Turn, stateAfterFailure: 'loaded' | 'failed' = 'failed'): Promise<void> {
    this.dropSavedChanges();
    runInAction(() => {
      this.state = 'loading';
      this.error = undefined;
    });
    try {
      const values = await this.fetch();
      if (!turn.isOver)
        runInAction(() => {
          this.applyLoaded(values);
          this.state = 'loaded';
        });
    } catch (error) {
      if (!turn.isOver)
        runInAction(() => {
          this.error = error;
          this.state = stateAfterFailure;
        });
    }
    if (turn.isOver) await this.latestLoad;
  }

  private applyLoaded(values: JsonMap): void {
    for (const [path, change] of this.pendingChanges) {
      change.oldValue = valueIn(values, path);
      setJsonAtPath(values, path.split('.'), change.edit(change.oldValue));
    }
    this.values = values;
    this.hasValues = true;
    this.valuesAtom.reportChanged();
  }

  private dropSavedChanges(): void {
    for (const path of this.pendingChanges.keys()) if (!this.isBusy(path)) this.pendingChanges.delete(path);
  }

  private writeValue(path: string, value: Json | undefined): void {
    const keys = path.split('.');
    if (value !== undefined) setJsonAtPath(this.values, keys, value);
    else removeMember(readJsonPath(keys.slice(0, -1), this.values, 'map') ?? {}, keys.at(-1)!);
    this.valuesAtom.reportChanged();
  }

  private async whileBusy(id: string, save: () => Promise<unknown>): Promise<void> {
    runInAction(() => this.busyIds.add(id));
    try {
      await save();
    } finally {
      runInAction(() => this.busyIds.delete(id));
    }
  }
}

function withSaveLimit(save: () => Promise<unknown>): Promise<unknown> {
  return withTimeout(
    save,
    saveLimit,
    () => new Error(translate('Не получен ответ на сохранение настройки за {} с', saveLimit / 1000)),
  );
}
