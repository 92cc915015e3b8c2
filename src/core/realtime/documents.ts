import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder, putMember, removeMember } from '../json/order';
import { applyPatch, parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import { deepCopyJson } from '../json/write';
import { Signal } from './signal';

/** A stream that delivers objects. */
export interface Watcher {
  /** Requests these objects in full once more. */
  renew(ids: number[]): void;
}

/** The objects that an event has changed, each with its changed members, or none if it is gone. */
export type ChangedDocuments = ReadonlyMap<number, ReadonlySet<string>>;

interface Document {
  /** The members that each stream delivers. */
  readonly watchers: Map<Watcher, Set<string>>;
  /**
   * The one stream that keeps each member current. Others may deliver the same changes, and would insert list items
   * twice.
   */
  readonly keepers: Map<string, Watcher>;
  json: JsonMap | undefined;
  isMissing: boolean;
}

/** The objects of one session by id, each with only the members that are being watched. */
export class ObjectDocumentCache {
  private readonly documents = new Map<number, Document>();
  private readonly changes = new Signal<ChangedDocuments>();

  /** The next event changes it in place, so callers that keep it need a copy. */
  get(id: number): JsonMap | undefined {
    return this.documents.get(id)?.json;
  }

  /** Whether the cloud has reported that the account has no access to this object. */
  isMissing(id: number): boolean {
    return this.documents.get(id)?.isMissing ?? false;
  }

  /** Called once for each event of the cloud. */
  onChange(listener: (changed: ChangedDocuments) => void): () => void {
    return this.changes.listen(listener);
  }

  /** Accepts these members from this stream from now on. */
  want(watcher: Watcher, id: number, members: readonly string[]): void {
    let document = this.documents.get(id);
    if (!document) {
      document = { watchers: new Map(), keepers: new Map(), json: undefined, isMissing: false };
      this.documents.set(id, document);
    }
    document.watchers.set(watcher, new Set([...(document.watchers.get(watcher) ?? []), ...members]));
  }

  /** Ends a stream's delivery of these or all objects. Members that no other stream delivers are removed. */
  release(watcher: Watcher, ids: Iterable<number> = [...this.documents.keys()]): void {
    const orphans = new Map<Watcher, Set<number>>();
    for (const id of ids) {
      const document = this.documents.get(id);
      if (!document?.watchers.delete(watcher)) continue;
      if (!document.watchers.size) this.documents.delete(id);
      for (const [member, keeper] of document.keepers) {
        if (keeper !== watcher) continue;
        document.keepers.delete(member);
        const heir = [...document.watchers].find(([, members]) => members.has(member))?.[0];
        if (heir) orphans.set(heir, (orphans.get(heir) ?? new Set()).add(id));
        else removeMember(document.json!, member);
      }
    }
    for (const [heir, own] of orphans) heir.renew([...own]);
  }

  /** Takes whole objects: a map by id. */
  take(watcher: Watcher, objects: Json | undefined): void {
    const changed = new Map<number, Set<string>>();
    for (const object of isJsonMap(objects) ? Object.values(objects) : []) {
      const id = readJsonPath(['id'], object, 'integer') ?? -1;
      const document = this.documents.get(id);
      const wanted = document?.watchers.get(watcher);
      if (!document || !wanted || !isJsonMap(object)) continue;
      document.json ??= { id };
      document.isMissing = false;
      const own = [...wanted].filter((member) => Object.hasOwn(object, member) && isKept(document, member, watcher));
      for (const member of own) {
        putMember(document.json, member, deepCopyJson(object[member]!));
        document.keepers.set(member, watcher);
      }
      changed.set(id, new Set(own));
    }
    this.tell(changed);
  }

  /** Applies a list of changes, each to the object that it names. */
  patch(watcher: Watcher, updates: Json | undefined): void {
    const changed = new Map<number, Set<string>>();
    for (const update of Array.isArray(updates) ? updates : [updates]) {
      if (!isJsonMap(update) || readJsonPath(['instance', 'root'], update, 'text') !== 'objects') continue;
      const id = readJsonPath(['instance', 'id'], update, 'integer') ?? -1;
      const document = this.documents.get(id);
      const member = parsePatchPath(String(update.jsonpath ?? ''))[0] ?? String(update.key);
      if (!document?.json || !document.watchers.get(watcher)?.has(member) || !isKept(document, member, watcher))
        continue;
      if (!applyPatch(document.json, deepCopyJson(update))) continue;
      document.keepers.set(member, watcher);
      changed.set(id, (changed.get(id) ?? new Set()).add(member));
    }
    this.tell(changed);
  }

  /** The account has no access to these objects. */
  miss(ids: readonly number[]): void {
    for (const id of ids) {
      const document = this.documents.get(id);
      if (!document) continue;
      document.json = undefined;
      document.keepers.clear();
      document.isMissing = true;
    }
    this.tell(new Map(ids.map((id) => [id, new Set()])));
  }

  /** Removes what this stream has delivered: the objects have moved, and will be sent again. */
  drop(watcher: Watcher, ids: readonly number[]): void {
    for (const id of ids) {
      const { json, keepers } = this.documents.get(id) ?? {};
      for (const [member, keeper] of keepers ?? []) {
        if (keeper !== watcher) continue;
        keepers!.delete(member);
        removeMember(json!, member);
      }
    }
    this.tell(new Map(ids.map((id) => [id, new Set()])));
  }

  private tell(changed: ChangedDocuments) {
    if (changed.size) this.changes.emit(changed);
  }
}

const isKept = ({ keepers }: Document, member: string, by: Watcher) => (keepers.get(member) ?? by) === by;

/** Which objects a list contains. */
export interface ListRequest extends JsonMap {
  domain: string;
  filter: JsonMap;
}

/** A named list or tree of ids that the cloud keeps current. */
export class IdList {
  /** In the cloud's order. */
  ids: readonly number[] = [];
  /** A tree's top objects by id, each with its `id` and `children`, which have the same form. */
  systems: JsonMap = {};
  /** Stays true while the list is requested again, since the old one still shows. */
  isLoaded = false;
  private version: number | undefined;

  constructor(readonly isTree: boolean) {}

  /** Accepts no more changes until the whole list has arrived again. */
  loseBase(): void {
    this.version = undefined;
  }

  /** Returns false for a message that doesn't fit: the whole list has to be requested. */
  apply(type: string, message: JsonMap): boolean {
    const version = readJsonPath(['version'], message, 'integer');
    const fits = this.version !== undefined && message.base === this.version;
    if (
      version === undefined ||
      !(this.isTree ? this.takeTree(type, message, fits) : this.takeIds(type, message, fits))
    )
      return false;
    this.version = version;
    this.isLoaded = true;
    return true;
  }

  private takeIds(type: string, { ids, remove, insert }: JsonMap, fits: boolean): boolean {
    const next = type === 'list' ? ids : type === 'list_diff' && fits ? changed(this.ids, remove, insert) : undefined;
    if (!Array.isArray(next) || !next.every(Number.isInteger)) return false;
    this.ids = next as number[];
    return true;
  }

  private takeTree(type: string, { systems }: JsonMap, fits: boolean): boolean {
    if (!isJsonMap(systems) || !(type === 'tree' || (type === 'tree_diff' && fits))) return false;
    if (type === 'tree') this.systems = {};
    for (const [id, system] of entriesInOrder(systems))
      if (system === null) removeMember(this.systems, id);
      else putMember(this.systems, id, system);
    return true;
  }
}

/** Removes and inserts ids. Each insertion follows the id that it names, which can be an earlier insertion. */
function changed(ids: readonly number[], remove: Json | undefined, insert: Json | undefined): Json[] | undefined {
  const removed = new Set(Array.isArray(remove) ? remove : []);
  const next: Json[] = ids.filter((id) => !removed.has(id));
  for (const entry of Array.isArray(insert) ? insert : []) {
    if (!isJsonMap(entry) || entry.id === undefined || entry.after === undefined) return undefined;
    const place = entry.after === null ? 0 : next.indexOf(entry.after) + 1;
    if (entry.after !== null && place === 0) return undefined;
    next.splice(place, 0, entry.id);
  }
  return next;
}
