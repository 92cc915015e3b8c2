import { runInAction } from 'mobx';
import type { JsonMap } from '../json/json';
import { putMember } from '../json/order';
import { deepCopyJson } from '../json/write';
import type { Channel, ChannelEvent } from '../realtime/channel';
import type { ChangedDocuments, ObjectDocumentCache } from '../realtime/documents';
import type { LiveSession } from '../realtime/liveSession';
import { StaleAnswer } from '../turns';
import type { ApplyEvent, Feed } from './feeds';

/**
 * A feed from a v4 server, with the events of a v3 stream. The cloud names the objects of the snapshot; they arrive
 * through the feed's own channel.
 */
export abstract class ChannelFeed implements Feed {
  readonly hash = undefined;
  protected readonly documents: ObjectDocumentCache;
  protected readonly channel: Channel;
  /** The reported objects, in order; undefined before the first "create". */
  protected shownIds: ReadonlySet<number> | undefined;
  /** What the next "create" waits for: first the requested snapshot, then its objects. Undefined if none is due. */
  protected awaited: 'snapshot' | 'objects' | undefined = 'snapshot';
  private watchedIds: ReadonlySet<number> = new Set();
  private pendingLoads: { resolve(): void; reject(failure: unknown): void }[] = [];
  private readonly unsubscribers: (() => void)[];

  constructor(
    protected readonly session: LiveSession,
    private readonly fields: readonly string[],
    private readonly apply: ApplyEvent,
  ) {
    this.channel = session.openChannel();
    this.documents = this.channel.documents;
    session.knownObjects.add(this.documents);
    this.unsubscribers = [
      () => session.knownObjects.delete(this.documents),
      this.documents.onChange((changed) => this.applyChanges(changed)),
      session.onEvent((event) => this.reportRunning(event)),
      this.channel.onEvent((event) => this.handleEvent(event)),
      this.channel.onFailure((failure) => this.settleLoads(failure)),
    ];
  }

  get isLost(): boolean {
    return this.channel.isLost;
  }

  abstract load(limit?: number): Promise<void>;
  abstract open(id: number): Promise<void>;

  close(): void {
    for (const unsubscribe of this.unsubscribers) unsubscribe();
    this.channel.close();
    this.settleLoads(new StaleAnswer());
  }

  protected abstract handleEvent(event: ChannelEvent): void;
  /** The objects of the snapshot. */
  protected abstract ids(): readonly number[];
  /** Reports which objects have come and gone since the last report. */
  protected abstract reportChanges(arrivedIds: readonly number[]): void;

  /** Whether a change of these members can add other objects to the snapshot, or remove them. */
  protected affectsOthers(_id: number, _members: ReadonlySet<string>): boolean {
    return false;
  }

  /** Subscribes to the snapshot's objects, and reports those that have arrived. The first report waits for all. */
  protected refresh(): void {
    const ids = this.ids();
    this.subscribe(ids);
    const arrivedIds = ids.filter((id) => this.hasArrived(id));
    const isComplete = ids.every((id) => this.hasArrived(id) || this.documents.isMissing(id));
    if (isComplete && this.awaited === 'objects') {
      this.awaited = undefined;
      this.reportSnapshot(arrivedIds);
    } else if (this.shownIds) this.reportChanges(arrivedIds);
    if (isComplete && !this.awaited) this.settleLoads();
  }

  protected report(type: string, body: JsonMap): void {
    runInAction(() => this.apply(type, body));
  }

  /** Reports the whole snapshot: these objects, and the `records` that show them. */
  protected reportSnapshot(arrivedIds: readonly number[], records: JsonMap = {}): void {
    const { commands, processes } = this.session.account;
    this.shownIds = new Set(arrivedIds);
    this.report('create', { ...records, objects: this.copyOf(arrivedIds), ...deepCopyJson({ commands, processes }) });
  }

  /** Stores the visible objects. The caller has to report the difference. */
  protected setShown(ids: readonly number[]): { added: number[]; removed: number[] } {
    const [oldIds, newIds] = [this.shownIds!, new Set(ids)];
    this.shownIds = newIds;
    return { added: ids.filter((id) => !oldIds.has(id)), removed: [...oldIds].filter((id) => !newIds.has(id)) };
  }

  /** Resolves once all objects of the snapshot have arrived. Refused ones are requested once more. */
  protected whenComplete(): Promise<void> {
    if (this.channel.isClosed) return Promise.resolve();
    this.requestMissing();
    return new Promise((resolve, reject) => {
      this.pendingLoads.push({ resolve, reject });
      this.refresh();
    });
  }

  /** Requests the objects that the cloud has refused or removed: the user may have access to them again. */
  protected requestMissing(): void {
    this.watch([...this.watchedIds]);
  }

  /** Settles the pending loads. */
  protected settleLoads(failure?: unknown): void {
    for (const { resolve, reject } of this.pendingLoads.splice(0))
      if (failure === undefined || failure instanceof StaleAnswer) resolve();
      else reject(failure);
  }

  /** The reported members of an object. */
  protected fieldsOf(_id: number): readonly string[] {
    return this.fields;
  }

  protected copyOf(ids: readonly number[]): JsonMap {
    const objects: JsonMap = {};
    for (const id of ids) {
      const document = this.documents.get(id)!;
      const fields = this.fieldsOf(id);
      const members = Object.entries(document).filter(([name]) => fields.includes(name));
      putMember(objects, String(id), { id, ...deepCopyJson(Object.fromEntries(members)) });
    }
    return objects;
  }

  /** Subscribes to these objects, and to no others. */
  private subscribe(ids: readonly number[]) {
    const oldIds = this.watchedIds;
    this.watchedIds = new Set(ids);
    const removedIds = [...oldIds].filter((id) => !this.watchedIds.has(id));
    if (removedIds.length) this.channel.unwatch(removedIds);
    this.watch(ids.filter((id) => !oldIds.has(id)));
  }

  private watch(ids: readonly number[]) {
    // The channel passes the failure to `settleLoads`.
    if (ids.length) this.channel.watch(ids, this.fields).catch(() => {});
  }

  private hasArrived(id: number): boolean {
    const document = this.documents.get(id);
    return document?.name !== undefined && document.type !== undefined;
  }

  private applyChanges(changed: ChangedDocuments) {
    const updates: JsonMap[] = [];
    let hasMembershipChanged = false;
    for (const [id, members] of changed) {
      if (!this.watchedIds.has(id)) continue;
      const isShown = this.shownIds?.has(id) ?? false;
      // Without members, the object is gone: the snapshot may have waited for it alone.
      hasMembershipChanged ||= !members.size || this.hasArrived(id) !== isShown || this.affectsOthers(id, members);
      if (isShown && this.hasArrived(id)) updates.push(...this.updatesOf(id, members));
    }
    if (updates.length) this.report('update', { updates });
    if (hasMembershipChanged) this.refresh();
  }

  private updatesOf(id: number, members: ReadonlySet<string>): JsonMap[] {
    const document = this.documents.get(id)!;
    const fields = this.fieldsOf(id);
    return [...members]
      .filter((member) => fields.includes(member))
      .map((member) => ({
        instance: { root: 'objects', id },
        jsonpath: member,
        operation: 'update',
        value: deepCopyJson(document[member] ?? null),
      }));
  }

  /** Running commands arrive in the account's own events. */
  private reportRunning({ type, body }: ChannelEvent) {
    const running = Object.entries(body).filter(([name]) => name === 'commands' || name === 'processes');
    if (this.shownIds && running.length)
      this.report(type === 'add' ? 'running' : type, deepCopyJson(Object.fromEntries(running)));
  }
}
