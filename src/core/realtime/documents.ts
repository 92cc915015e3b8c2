import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder, putMember, removeMember } from '../json/order';
import { applyPatch, parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import { deepCopyJson } from '../json/write';
import { Signal } from './signal';

/** Changed objects, each with its changed members, or none if it is gone or will be sent again. */
export type ChangedDocuments = ReadonlyMap<number, ReadonlySet<string>>;

/** The objects that a channel delivers, by id, each with only the members that it subscribes to. */
export class ObjectDocumentCache {
  private readonly documents = new Map<number, JsonMap>();
  private readonly missingIds = new Set<number>();
  private readonly changes = new Signal<ChangedDocuments>();

  /** @param others caches whose objects a page shows until its own have arrived */
  constructor(private readonly others: ReadonlySet<ObjectDocumentCache> = new Set()) {}

  /** The next event changes it in place, so callers that keep it need a copy. */
  get(id: number): JsonMap | undefined {
    if (this.missingIds.has(id)) return undefined;
    const document = this.documents.get(id);
    if (document) return document;
    for (const { documents } of this.others) if (documents.has(id)) return documents.get(id);
    return undefined;
  }

  /** Whether the cloud has reported that the account has no access to this object. */
  isMissing(id: number): boolean {
    return this.missingIds.has(id);
  }

  /** Called once for all objects that change together. */
  onChange(listener: (changed: ChangedDocuments) => void): () => void {
    return this.changes.listen(listener);
  }

  /** Takes whole objects: a map by id. Ignores unwanted ones, which can still arrive after `unwatch`. */
  addObjects(objects: Json | undefined, unwantedIds: ReadonlySet<number>): void {
    const changed = new Map<number, Set<string>>();
    for (const object of isJsonMap(objects) ? Object.values(objects) : []) {
      const id = readJsonPath(['id'], object, 'integer');
      if (id === undefined || unwantedIds.has(id) || !isJsonMap(object)) continue;
      const { id: _, ...members } = deepCopyJson(object);
      this.documents.set(id, { id, ...this.documents.get(id), ...members });
      this.missingIds.delete(id);
      changed.set(id, new Set(Object.keys(members)));
    }
    this.notify(changed);
  }

  /** Applies a list of changes, each to the object that it names. */
  applyUpdates(updates: Json | undefined): void {
    const changed = new Map<number, Set<string>>();
    for (const update of Array.isArray(updates) ? updates : [updates]) {
      if (!isJsonMap(update) || readJsonPath(['instance', 'root'], update, 'text') !== 'objects') continue;
      const id = readJsonPath(['instance', 'id'], update, 'integer') ?? -1;
      const document = this.documents.get(id);
      if (!document || !applyPatch(document, deepCopyJson(update))) continue;
      const member = parsePatchPath(String(update.jsonpath ?? ''))[0] ?? String(update.key);
      changed.set(id, (changed.get(id) ?? new Set()).add(member));
    }
    this.notify(changed);
  }

  /** The account has no access to these objects. */
  markMissing(ids: readonly number[]): void {
    for (const id of ids) {
      this.documents.delete(id);
      this.missingIds.add(id);
    }
    this.notify(new Map(ids.map((id) => [id, new Set()])));
  }

  /** Removes objects that the channel no longer delivers, or will send again. */
  drop(ids: readonly number[]): void {
    for (const id of ids) {
      this.documents.delete(id);
      this.missingIds.delete(id);
    }
    this.notify(new Map(ids.map((id) => [id, new Set()])));
  }

  private notify(changed: ChangedDocuments) {
    if (changed.size) this.changes.emit(changed);
  }
}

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
  invalidate(): void {
    this.version = undefined;
  }

  /** Returns false for a message that doesn't fit: the whole list has to be requested. */
  apply(type: string, message: JsonMap): boolean {
    const version = readJsonPath(['version'], message, 'integer');
    const wholeType = this.isTree ? 'tree' : 'list';
    const isWhole = type === wholeType;
    const isNext = type === `${wholeType}_diff` && this.version !== undefined && message.base === this.version;
    if (version === undefined || !(isWhole || isNext)) return false;
    if (!(this.isTree ? this.applyTree(message, isWhole) : this.applyIds(message, isWhole))) return false;
    this.version = version;
    this.isLoaded = true;
    return true;
  }

  private applyIds({ ids, remove, insert }: JsonMap, isWhole: boolean): boolean {
    const newIds = isWhole ? ids : applyDiff(this.ids, remove, insert);
    if (!Array.isArray(newIds) || !newIds.every(Number.isInteger)) return false;
    this.ids = newIds as number[];
    return true;
  }

  private applyTree({ systems }: JsonMap, isWhole: boolean): boolean {
    if (!isJsonMap(systems)) return false;
    if (isWhole) this.systems = {};
    for (const [id, system] of entriesInOrder(systems))
      if (system === null) removeMember(this.systems, id);
      else putMember(this.systems, id, system);
    return true;
  }
}

/** Removes and inserts ids. Each insertion follows the id that it names, which can be an earlier insertion. */
function applyDiff(ids: readonly number[], remove: Json | undefined, insert: Json | undefined): Json[] | undefined {
  const removedIds = new Set(Array.isArray(remove) ? remove : []);
  const newIds: Json[] = ids.filter((id) => !removedIds.has(id));
  for (const entry of Array.isArray(insert) ? insert : []) {
    if (!isJsonMap(entry) || entry.id === undefined || entry.after === undefined) return undefined;
    const index = entry.after === null ? 0 : newIds.indexOf(entry.after) + 1;
    if (entry.after !== null && index === 0) return undefined;
    newIds.splice(index, 0, entry.id);
  }
  return newIds;
}
