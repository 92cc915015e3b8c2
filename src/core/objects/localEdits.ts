import { compareStructural as isEqual } from 'mobx';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { mergeChanges } from '../json/merge';
import { valueIn } from '../json/read';
import { setJsonAtPath } from '../json/write';

/** Copies that are asked for so soon after each other show the same: whoever hides the app and returns gets several. */
const sameCopy = 5000;

/** How long a value is held against stale copies: so many copies, else so many seconds, 20 unless given. */
export interface Held {
  copies?: number;
  seconds?: number;
  /** Of a map, or of a list such as a week or sensors, the user has changed only parts: in the others the copies count. */
  isWhole?: boolean;
}

/** A value that the user has set, until the cloud's copies are sure to have it. */
export interface LocalEdit {
  readonly path: string;
  readonly value: Json;
  readonly isWhole?: boolean;
  /** What stood there when the user set it. */
  readonly base?: Json;
  /** What the cloud last reported. */
  stored: Json | undefined;
  /** The same when it went out. */
  sentOver?: Json;
  /** A copy has had it. */
  isTold?: boolean;
  /** Against how many more copies it is held; without a number it is held until a moment. */
  copies?: number;
  /** When the last copy that counted was asked for. */
  countedAt: number;
  readonly isOver: () => boolean;
  /** It has gone to the cloud, or is about to. */
  readonly isSent: boolean;
  /** When the cloud had it, `Infinity` until then: no copy that was asked for before can be sure to have it. */
  answeredAt: number;
  isRefused?: boolean;
  /** What was sent before, which counts again if this is refused. */
  readonly before?: LocalEdit;
}

/** Keeps what the user has set on an object against copies that the cloud made before it heard of it. */
export class LocalEdits {
  private readonly edits = new Map<string, LocalEdit>();

  set(map: JsonMap, path: string, value: Json, isSent: boolean, held: Held = {}): LocalEdit {
    const last = this.edits.get(path);
    const stored = last ? last.stored : valueIn(map, path);
    // What hasn't gone out gives way: all that it has changed counts as changed now.
    if (last && !last.isSent) this.undo(map, last);
    const base = valueIn(map, path);
    const before = last?.isSent ? last : last?.before;
    const isOver = elapsed((held.seconds ?? 20) * 1000);
    const answeredAt = isSent ? Infinity : performance.now();
    const edit = { ...held, path, value, base, stored, countedAt: -Infinity, isOver, isSent, answeredAt, before };
    // As the last one, so that it also wins where another edit has changed the same part.
    this.edits.delete(path);
    this.edits.set(path, edit);
    write(map, path, value);
    return edit;
  }

  /** What the cloud last reported where something is held. */
  storedAt(path: string): Json | undefined {
    return this.edits.get(path)?.stored;
  }

  /** What stands there goes out now. */
  noteSending(path: string): void {
    const edit = this.edits.get(path);
    if (edit) edit.sentOver = edit.stored;
  }

  /** The cloud has news of a whole, and where it was changed here still what was there before. */
  isOverwritten(path: string): boolean {
    const { value, base, stored, sentOver } = this.edits.get(path) ?? {};
    if (!value || !sentOver || isEqual(stored, sentOver)) return false;
    return Object.keys(value).some((key) => {
      const [now, before, set] = [stored, base, value].map((whole) => valueIn(whole, key));
      return isEqual(now, before) && !isEqual(set, before);
    });
  }

  /** Puts what is still held into a copy that was asked for at this moment. */
  keepIn(copy: JsonMap, askedAt: number): void {
    // All before the first is written: that can make the table which the copy leaves out.
    for (const edit of this.edits.values()) edit.stored = toldIn(copy, edit.path);
    for (const edit of this.edits.values()) {
      const { path, copies } = edit;
      const value = heldValue(edit, edit.stored);
      edit.isTold ||= isEqual(value, edit.stored);
      if (askedAt < edit.answeredAt) {
        write(copy, path, value);
        continue;
      }
      const isCounted = askedAt < edit.countedAt + sameCopy;
      if (copies === undefined ? !edit.isOver() : copies > 0 || isCounted) write(copy, path, value);
      else this.edits.delete(path);
      if (copies === undefined || isCounted) continue;
      edit.copies = copies - 1;
      edit.countedAt = askedAt;
    }
  }

  /** The cloud has refused the value: the one before it comes back, unless the user has set yet another. */
  undo(map: JsonMap, edit: LocalEdit): void {
    const { path, stored } = edit;
    edit.isRefused = true;
    if (this.edits.get(path) !== edit) return;
    const before = lastBefore(edit);
    if (before) {
      before.stored = stored;
      this.edits.set(path, before);
      write(map, path, heldValue(before, stored));
    } else {
      this.edits.delete(path);
      write(map, path, stored ?? null);
    }
  }
}

/** Tells whether so many milliseconds are over. One clock may be put back, the other stands still while a phone sleeps. */
function elapsed(time: number): () => boolean {
  const [date, moment] = [Date.now() + time, performance.now() + time];
  return () => Date.now() >= date || performance.now() >= moment;
}

/**
 * What was sent before and hasn't been refused, as long as copies may lack it: later on it isn't done anew, since others
 * may have changed the same.
 */
function lastBefore({ before }: LocalEdit): LocalEdit | undefined {
  while (before?.isRefused) before = before.before;
  return before && (before.answeredAt === Infinity || !before.isOver()) ? before : undefined;
}

/**
 * With what others have changed of it; null once they have removed it. Each change is done anew by itself: on and off
 * again would together be none, and a copy may have the first.
 */
function heldValue(edit: LocalEdit, stored: Json | undefined): Json {
  const { value, isWhole, base, isTold } = edit;
  if (!isWhole || stored === undefined) return value;
  const before = lastBefore(edit);
  const now = before ? heldValue(before, stored) : stored;
  if (now === null && (base != null || isTold)) return null;
  const merged = mergeChanges(membersOf(base), membersOf(value), membersOf(now))!;
  return Array.isArray(value) ? Object.values(merged) : merged;
}

/** A list as a map: objects by their ids, all else by its place. */
function membersOf(whole: Json | undefined): Json | undefined {
  if (!Array.isArray(whole)) return whole;
  return Object.fromEntries(whole.map((item, at) => [isJsonMap(item) && 'id' in item ? `id ${item.id}` : at, item]));
}

/** Null for a numbered entry that its table no longer has; undefined of what a copy within another object leaves out. */
function toldIn(copy: JsonMap, path: string): Json | undefined {
  const table = /^(.*)\.\d+$/.exec(path)?.[1];
  return valueIn(copy, path) ?? (table && valueIn(copy, table) !== undefined ? null : undefined);
}

function write(map: JsonMap, path: string, value: Json) {
  setJsonAtPath(map, path.split('.'), value);
}
