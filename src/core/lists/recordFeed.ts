import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath, valueIn } from '../json/read';
import { deepCopyJson } from '../json/write';
import type { TypeRules } from '../objects/storedObject';
import type { ChannelEvent } from '../realtime/channel';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';
import { integerIn, RecordContent, sectionOf } from './recordContent';

/** The sections whose records name the objects that they show. */
const sectionsWithObjects = ['widgets', 'cells', 'tiles'];

/** Delivers a board, a table or a list of these. The cloud sends their records, which name the objects to load. */
export class RecordFeed extends ChannelFeed {
  /** The current records that name objects. */
  private readonly content: RecordContent;
  /** The records of a new snapshot and their later changes, until its objects have arrived. */
  private heldEvents: { type: string; records: JsonMap }[] = [];
  /** For each object of a record, the other objects that it needs. */
  private relatedIds: ReadonlyMap<number, readonly number[]> = new Map();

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
    return this.whenComplete();
  }

  async open(): Promise<void> {}

  protected handleEvent({ type, body }: ChannelEvent): void {
    const records = recordsIn(body);
    if (!Object.keys(records).length) return;
    const extent = type === 'add' ? this.extentOf(records) : 'part';
    if (extent === 'foreign') return;
    if (extent === 'snapshot') {
      this.awaited = 'objects';
      this.heldEvents = [];
      this.requestMissing();
    } else if (!this.shownIds && this.awaited === 'snapshot') {
      // Before the first snapshot, there is nothing to change.
      return;
    }
    this.content.apply(extent === 'snapshot' ? 'create' : type, deepCopyJson(records));
    if (this.awaited === 'objects') this.heldEvents.push({ type, records });
    else this.report(type, records);
    this.refresh();
  }

  protected ids(): readonly number[] {
    const records = sectionsWithObjects.flatMap((name) => [...this.content.records(name).values()]);
    const ids = records.map((record) => integerIn(record, 'object_id') ?? -1);
    this.relatedIds = new Map(ids.map((id) => [id, this.findRelated(id)]));
    return [...new Set([...ids, ...[...this.relatedIds.values()].flat()])].filter((id) => id > 0);
  }

  protected override reportSnapshot(arrivedIds: readonly number[]): void {
    const [snapshot, ...changes] = this.heldEvents.splice(0);
    super.reportSnapshot(arrivedIds, snapshot!.records);
    for (const { type, records } of changes) this.report(type, records);
  }

  protected reportChanges(arrivedIds: readonly number[]): void {
    // The old records stay with their objects until those of the new ones have arrived.
    if (this.awaited === 'objects') return;
    const { added, removed } = this.setShown(arrivedIds);
    if (removed.length) this.report('remove', { objects: removed });
    if (added.length) this.report('add', { objects: this.copyOf(added) });
  }

  protected override affectsOthers(id: number, members: ReadonlySet<string>): boolean {
    // Most changes are new states, which name no objects.
    if (members.size === 1 && members.has('state')) return false;
    const oldRelated = this.relatedIds.get(id);
    return oldRelated !== undefined && String(oldRelated) !== String(this.findRelated(id));
  }

  /** Whether the records are a whole snapshot, a part of it, or belong to another table or project. */
  private extentOf(records: JsonMap): 'snapshot' | 'part' | 'foreign' {
    const [kind, id] = this.path.split('/');
    if (kind === 'widgets')
      return records.workspaces !== undefined && records.widgets !== undefined ? 'snapshot' : 'part';
    const boards = records[kind === 'monitoring' ? 'tables' : 'projects'];
    if (boards === undefined) return 'part';
    if (!id) return records.pagination === undefined ? 'part' : 'snapshot';
    return isJsonMap(boards) && Object.hasOwn(boards, id) ? 'snapshot' : 'foreign';
  }

  /** The object's system, its children, and the objects whose readings it shows. */
  private findRelated(id: number): number[] {
    const object = this.documents.get(id);
    if (!object) return [];
    const type = readJsonPath(['type'], object, 'integer') ?? -1;
    const measured = this.rules.measuredObjects(type).map((path) => valueIn(object, path) ?? null);
    const children = readJsonPath(['dashboard', 'children'], object, 'integers') ?? [];
    return [...(readJsonPath([], [object.system_id ?? null, ...measured], 'integers') ?? []), ...children];
  }
}

/** The sections in an event and the changes of their records, without objects: those come from the documents. */
function recordsIn(body: JsonMap): JsonMap {
  const { objects: _, updates, ...sections } = body;
  const recordUpdates = (Array.isArray(updates) ? updates : []).filter((update) => sectionOf(update) !== 'objects');
  return deepCopyJson(recordUpdates.length ? { ...sections, updates: recordUpdates } : sections);
}
