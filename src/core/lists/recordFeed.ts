import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath, valueIn } from '../json/read';
import { deepCopyJson } from '../json/write';
import type { TypeRules } from '../objects/storedObject';
import type { ChannelEvent } from '../realtime/channel';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';
import { integerIn, RecordContent, rootOf } from './recordContent';

/** The sections whose records name the objects that they show. */
const sectionsWithObjects = ['widgets', 'cells', 'tiles'];

/** Delivers a board, a table or a list of these. The cloud sends their records, which name the objects to load. */
export class RecordFeed extends ChannelFeed {
  /** The current records that name objects. */
  private readonly content: RecordContent;
  /** The records of a new snapshot and their later changes, until its objects have arrived. */
  private held: { type: string; records: JsonMap }[] = [];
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
    this.content = new RecordContent(sectionsWithObjects, path.startsWith('monitoring/'));
  }

  load(limit?: number): Promise<void> {
    const query = limit === undefined ? this.query : { ...this.query, page: 1, per_page: limit };
    this.channel.openSnapshot(this.path, query);
    this.awaited ??= 'snapshot';
    return this.whenWhole();
  }

  async open(): Promise<void> {}

  protected take({ type, body }: ChannelEvent): void {
    const { objects: _, updates, ...sections } = body;
    const own = (Array.isArray(updates) ? updates : []).filter((update) => rootOf(update) !== 'objects');
    const records = deepCopyJson(own.length ? { ...sections, updates: own } : sections);
    const isOwn = this.isOwn(records);
    if (!Object.keys(records).length || (type === 'add' && isOwn === false)) return;
    const isWhole = type === 'add' && isOwn === true;
    if (isWhole) {
      this.awaited = 'objects';
      this.held = [];
    } else if (!this.shown && this.awaited === 'snapshot') return;
    this.content.apply(isWhole ? 'create' : type, deepCopyJson(records));
    if (this.awaited === 'objects') this.held.push({ type, records });
    else this.report(type, records);
    this.refresh();
  }

  protected ids(): readonly number[] {
    const records = sectionsWithObjects.flatMap((name) => [...this.content.records(name).values()]);
    const ids = records.map((record) => integerIn(record, 'object_id') ?? -1);
    this.related = new Map(ids.map((id) => [id, this.relatedTo(id)]));
    return [...new Set([...ids, ...[...this.related.values()].flat()])].filter((id) => id > 0);
  }

  protected override reportSnapshot(there: readonly number[]): void {
    const [snapshot, ...changes] = this.held.splice(0);
    super.reportSnapshot(there, snapshot!.records);
    for (const { type, records } of changes) this.report(type, records);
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
