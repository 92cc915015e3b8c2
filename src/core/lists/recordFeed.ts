import { isJsonMap, type JsonMap } from '../json/json';
import { entriesInOrder, putMember, removeMember } from '../json/order';
import { applyPatch } from '../json/patches';
import { readJsonPath, valueIn } from '../json/read';
import { deepCopyJson } from '../json/write';
import type { TypeRules } from '../objects/storedObject';
import type { ChannelEvent } from '../realtime/channel';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';
import { rootOf } from './recordContent';

/** The sections whose records name the objects that they show. */
const sectionsWithObjects = ['widgets', 'cells', 'tiles'];

/** Delivers a board, a table or a list of these. The cloud sends their records, which name the objects to load. */
export class RecordFeed extends ChannelFeed {
  /** The records, by section and id. */
  private snapshot: JsonMap | undefined;
  /** For each object of a record, the other objects that it needs. */
  private related: ReadonlyMap<number, readonly number[]> = new Map();

  constructor(
    session: LiveSession,
    private readonly path: string,
    private readonly query: JsonMap,
    private readonly rules: Pick<TypeRules, 'measuredObjects'>,
    apply: ApplyEvent,
  ) {
    super(session, [...cardFields, 'settings', 'dashboard', 'versions', 'links', 'store'], apply);
  }

  load(limit?: number): Promise<void> {
    const query = limit === undefined ? this.query : { ...this.query, page: 1, per_page: limit };
    this.channel.openSnapshot(this.path, query);
    this.awaited ??= 'snapshot';
    return this.whenWhole();
  }

  async open(): Promise<void> {}

  protected take({ type, body }: ChannelEvent): void {
    const { objects: _, updates, ...records } = body;
    const own = (Array.isArray(updates) ? updates : []).filter((update) => rootOf(update) !== 'objects');
    const event = deepCopyJson(own.length ? { ...records, updates: own } : records);
    const isOwn = this.isOwn(event);
    if (!Object.keys(event).length || (type === 'add' && isOwn === false)) return;
    if (type === 'add' && isOwn) {
      this.snapshot = event;
      this.awaited = 'objects';
    } else if (this.snapshot) {
      if (this.shown && this.awaited !== 'objects') this.report(type, deepCopyJson(event));
      // The updates of an open table replace whole sections.
      if (type === 'update' && this.path.startsWith('monitoring/'))
        for (const [name, news] of Object.entries(event))
          if (name !== 'updates') this.snapshot[name] = isJsonMap(news) ? news : {};
      change(this.snapshot, type, event);
    }
    this.refresh();
  }

  protected ids(): readonly number[] {
    return this.snapshot ? this.objectsOf(this.snapshot) : [];
  }

  protected override reportSnapshot(there: readonly number[]): void {
    super.reportSnapshot(there, deepCopyJson(this.snapshot!));
  }

  protected reportChanges(there: readonly number[]): void {
    // The old records stay with their objects until those of the new ones have arrived.
    if (this.awaited === 'objects') return;
    const { added, removed } = this.show(there);
    if (removed.length) this.report('remove', { objects: removed });
    if (added.length) this.report('add', { objects: this.copyOf(added) });
  }

  protected override affectsOthers(id: number, members: ReadonlySet<string>): boolean {
    // Most changes are new states, which name no objects.
    if (members.size === 1 && members.has('state')) return false;
    const before = this.related.get(id);
    return !members.size || (before !== undefined && String(before) !== String(this.relatedTo(id)));
  }

  /** True for a whole snapshot, undefined for a part of it, false if the records belong to another one. */
  private isOwn(records: JsonMap): boolean | undefined {
    const [kind, id] = this.path.split('/');
    if (kind === 'widgets') return (records.workspaces !== undefined && records.widgets !== undefined) || undefined;
    const own = records[kind === 'monitoring' ? 'tables' : 'projects'];
    if (own === undefined) return undefined;
    return id ? isJsonMap(own) && Object.hasOwn(own, id) : records.pagination !== undefined || undefined;
  }

  private objectsOf(snapshot: JsonMap): number[] {
    const records = sectionsWithObjects.flatMap((name) => Object.values(readJsonPath([name], snapshot, 'map') ?? {}));
    const ids = records.map((record) => readJsonPath(['object_id'], record, 'integer') ?? -1);
    this.related = new Map(ids.map((id) => [id, this.relatedTo(id)]));
    return [...new Set([...ids, ...[...this.related.values()].flat()])].filter((id) => id > 0);
  }

  /** The object's system, its children, and the objects whose readings it shows. */
  private relatedTo(id: number): number[] {
    const object = this.documents.get(id);
    if (!object) return [];
    const type = readJsonPath(['type'], object, 'integer') ?? -1;
    const measured = this.rules.measuredObjects(type).map((path) => valueIn(object, path) ?? null);
    const children = readJsonPath(['dashboard', 'children'], object, 'integers') ?? [];
    return [...(readJsonPath([], [object.system_id ?? null, ...measured], 'integers') ?? []), ...children];
  }
}

/** Applies an event to the records, as the receiver of the event does. */
function change(snapshot: JsonMap, type: string, event: JsonMap) {
  for (const [name, news] of Object.entries(event)) {
    const section = snapshot[name] ?? {};
    if (!isJsonMap(section)) continue;
    if (type === 'remove' && Array.isArray(news)) for (const id of news) removeMember(section, String(id));
    if (type !== 'add' || !isJsonMap(news)) continue;
    snapshot[name] = section;
    for (const [id, record] of entriesInOrder(news)) {
      const known = section[id];
      putMember(section, id, isJsonMap(known) && isJsonMap(record) ? { ...known, ...record } : record);
    }
  }
  for (const update of readJsonPath(['updates'], event, 'list') ?? []) {
    const section = snapshot[rootOf(update)];
    const id = readJsonPath(['instance', 'id'], update, 'integer');
    const target = id === undefined ? section : readJsonPath([String(id)], section, 'map');
    if (target !== undefined && isJsonMap(update)) applyPatch(target, update);
  }
}
