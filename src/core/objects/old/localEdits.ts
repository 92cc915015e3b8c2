import { compareStructural as isEqual } from 'mobx';
import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { mergeChanges } from '../../json/merge';
import { copyOrder, putMember } from '../../json/order';
import { valueIn } from '../../json/read';

/** Snapshots requested this close together count as one: hiding the app and returning to it brings several. */
const sameSnapshotTime = 5000;

/**
 * How an edit overrides snapshots, which may be stale: for a number of snapshots, or for some seconds. Both count from
 * the cloud's answer, if the edit is sent.
 */
export interface EditOptions {
  staleSnapshots?: number;
  /** 20 by default. Without effect if `staleSnapshots` is given. */
  seconds?: number;
  /** The user changed only parts of this map or list, such as a week: snapshots still update the other parts. */
  isMerged?: boolean;
}

/** A value that the user has set. */
export interface LocalEdit {
  readonly path: string;
  readonly value: Json;
  readonly options: EditOptions;
  /** The value that the edit replaced on the page. */
  readonly base: Json | undefined;
  /** False for a draft, which the next edit of its path replaces. */
  readonly isSent: boolean;
  /** Whether the edit overrides a snapshot requested at this time. Called once for each, since it counts them. */
  overrides: (askedAt: number) => boolean;
  /** Whether a snapshot has included the edit. */
  isReported?: boolean;
}

/**
 * The newest snapshot of an object from the cloud, and the user's edits that it may lack. Pages show the snapshot with
 * the edits replayed on it in their order.
 */
export class LocalEdits {
  private edits: readonly LocalEdit[] = [];

  constructor(private snapshot: JsonMap) {}

  /** The snapshot with the edits. Neither is changed in place, since other objects can share their JSON. */
  get editedSnapshot(): JsonMap {
    return this.edits.reduce(
      (json, edit) => withValue(json, edit.path.split('.'), this.replay(edit, json)),
      this.snapshot,
    );
  }

  /** The cloud's own value at a path, without the edits. */
  storedAt(path: string): Json | undefined {
    return valueIn(this.snapshot, path);
  }

  add(path: string, value: Json, isSent: boolean, options: EditOptions = {}): LocalEdit {
    this.edits = this.edits.filter((edit) => edit.isSent || edit.path !== path);
    const edit: LocalEdit = {
      path,
      value,
      options,
      base: valueIn(this.editedSnapshot, path),
      isSent,
      overrides: () => true,
    };
    if (!isSent) this.noteAnswer(edit);
    this.edits = [...this.edits, edit];
    return edit;
  }

  /** Notes that the cloud has answered. Earlier snapshots can lack the edit, and so can later ones for a while. */
  noteAnswer(edit: LocalEdit): void {
    const { staleSnapshots, seconds } = edit.options;
    const answeredAt = performance.now();
    const outlasts = staleSnapshots === undefined ? holdForTime(seconds) : holdForSnapshots(staleSnapshots);
    edit.overrides = (askedAt) => askedAt < answeredAt || outlasts(askedAt);
  }

  remove(edit: LocalEdit): void {
    this.edits = this.edits.filter((other) => other !== edit);
  }

  /** Removes all edits of a path. */
  dropAt(path: string): void {
    this.edits = this.edits.filter((edit) => edit.path !== path);
  }

  /**
   * Replaces the snapshot, and drops the edits that it is sure to include.
   * @param askedAt when the snapshot was requested
   */
  replaceSnapshot(snapshot: JsonMap, askedAt: number): void {
    this.snapshot = snapshot;
    const settledIndexes = new Map<string, number>();
    this.edits.forEach((edit, at) => {
      if (!edit.overrides(askedAt)) settledIndexes.set(edit.path, at);
    });
    // A settled edit has also replaced the earlier ones of its path.
    this.edits = this.edits.filter(({ path }, at) => at > (settledIndexes.get(path) ?? -1));
    const { editedSnapshot } = this;
    for (const edit of this.edits)
      edit.isReported ||= isEqual(valueIn(editedSnapshot, edit.path), this.storedAt(edit.path));
  }

  /** Whether the edit still counts, and is the last one of its path. */
  isNewest(edit: LocalEdit): boolean {
    return this.edits.findLast(({ path }) => path === edit.path) === edit;
  }

  /** Whether the newest snapshot includes the edit, or a newer edit replaces it. */
  isSaved(edit: LocalEdit): boolean {
    const { path, options } = edit;
    if (!options.isMerged && !this.isNewest(edit)) return true;
    // A newer merged edit can have been made without this one.
    const editedValue = options.isMerged ? this.replay(edit, this.snapshot) : valueIn(this.editedSnapshot, path);
    // The cloud can leave out a value that the edit has removed.
    return isEqual(editedValue ?? null, this.storedAt(path) ?? null);
  }

  /**
   * Whether another phone has undone merged edits by sending a whole that lacked them: the cloud has a new value, in which
   * a part that one of the edits changed is as before.
   * @param edit the last edit of its path when it was sent; the result is false if there is a newer one
   * @param replaced the cloud's value at that time
   */
  isUndone(edit: LocalEdit, replaced: Json | undefined): boolean {
    const { path } = edit;
    const storedValue = this.storedAt(path);
    if (!this.isNewest(edit) || !storedValue || !replaced || isEqual(storedValue, replaced)) return false;
    const editedValue = valueIn(this.editedSnapshot, path);
    return this.edits.some(({ path: otherPath, options, base, value }) => {
      if (otherPath !== path || !options.isMerged) return false;
      return Object.keys(value!).some((key) => {
        const before = valueIn(base, key);
        const isChanged = (whole: Json | undefined) => !isEqual(valueIn(whole, key), before);
        return isChanged(value) && isChanged(editedValue) && !isChanged(storedValue);
      });
    });
  }

  /** The value that an edit makes of the one in `json`, which already includes the earlier edits. */
  private replay({ path, value, options, base, isReported }: LocalEdit, json: JsonMap): Json {
    if (!options.isMerged || isLeftOut(this.snapshot, path)) return value;
    const currentValue = valueIn(json, path) ?? null;
    // The entry that the edit added or changed may have been removed by another phone.
    const isRemoved = base == null ? isReported && this.storedAt(path) == null : currentValue === null;
    if (isRemoved) return null;
    const merged = mergeChanges(membersOf(base), membersOf(value), membersOf(currentValue))!;
    return Array.isArray(value) ? Object.values(merged) : merged;
  }
}

/** Measures by two clocks: one can be set back, the other stands still while the phone sleeps. */
function holdForTime(seconds = 20): LocalEdit['overrides'] {
  const [date, moment] = [Date.now() + seconds * 1000, performance.now() + seconds * 1000];
  return () => Date.now() < date && performance.now() < moment;
}

function holdForSnapshots(count: number): LocalEdit['overrides'] {
  let countedAt = -Infinity;
  return (askedAt) => {
    if (askedAt < countedAt + sameSnapshotTime) return true;
    countedAt = askedAt;
    return count-- > 0;
  };
}

/**
 * Whether a snapshot tells nothing about a value: those that come within other objects are incomplete. An entry that is
 * missing from a numbered table isn't left out, but removed.
 */
function isLeftOut(snapshot: JsonMap, path: string): boolean {
  const table = /^(.*)\.\d+$/.exec(path)?.[1];
  return valueIn(snapshot, path) == null && (!table || valueIn(snapshot, table) === undefined);
}

/** Makes a list a map, which can be merged: objects by their ids, other items by their positions. */
function membersOf(whole: Json | undefined): Json | undefined {
  if (!Array.isArray(whole)) return whole;
  return Object.fromEntries(whole.map((item, at) => [isJsonMap(item) && 'id' in item ? `id ${item.id}` : at, item]));
}

/** A copy of the map with another value at a key path. */
function withValue(map: JsonMap, [key, ...innerKeys]: readonly string[], value: Json): JsonMap {
  const copy = { ...map };
  copyOrder(map, copy);
  const inner = map[key!];
  putMember(copy, key!, innerKeys.length ? withValue(isJsonMap(inner) ? inner : {}, innerKeys, value) : value);
  return copy;
}
