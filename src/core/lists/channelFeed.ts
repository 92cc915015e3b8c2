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
 * through the feed's own channel, and are read from the session's documents.
 */
export abstract class ChannelFeed implements Feed {
  readonly hash = undefined;
  protected readonly documents: ObjectDocumentCache;
  protected readonly channel: Channel;
  /** The reported objects, in order. */
  protected shown: ReadonlySet<number> = new Set();
  /** Whether a first snapshot has been reported; changes follow after that. */
  protected isBegun = false;
  /** Whether the next snapshot is reported as a "create", even if unchanged. */
  protected isDue = true;
  /** Whether the cloud still has to send the requested snapshot. */
  protected isAsked = true;
  private wanted: ReadonlySet<number> = new Set();
  private waiting: { resolve(): void; reject(failure: unknown): void } | undefined;
  private readonly endings: (() => void)[];

  constructor(
    protected readonly session: LiveSession,
    private readonly fields: readonly string[],
    private readonly apply: ApplyEvent,
  ) {
    this.documents = session.documents;
    this.channel = session.openChannel();
    this.endings = [
      this.documents.onChange((changed) => this.follow(changed)),
      session.onEvent((event) => this.reportRunning(event)),
      this.channel.onEvent((event) => this.take(event)),
      this.channel.onFailure((failure) => this.end(failure)),
    ];
  }

  get isLost(): boolean {
    return this.channel.isLost;
  }

  abstract load(limit?: number): Promise<void>;
  abstract open(id: number): Promise<void>;

  close(): void {
    for (const end of this.endings) end();
    this.channel.close();
    this.end(new StaleAnswer());
  }

  protected abstract take(event: ChannelEvent): void;
  /** Reports added and removed objects. */
  protected abstract refresh(): void;

  /** Whether a change of these members can add other objects to the snapshot, or remove them. */
  protected affectsOthers(_id: number, _members: ReadonlySet<string>): boolean {
    return false;
  }

  protected report(type: string, body: JsonMap): void {
    runInAction(() => this.apply(type, body));
  }

  /** Reports the whole snapshot. */
  protected reportSnapshot(snapshot: JsonMap, ids: readonly number[]): void {
    const { commands, processes } = this.session.account;
    this.shown = new Set(ids);
    this.isBegun = true;
    this.isDue = false;
    this.report('create', { ...snapshot, objects: this.copyOf(ids), ...deepCopyJson({ commands, processes }) });
  }

  /** Stores the visible objects. The caller has to report the difference. */
  protected show(ids: readonly number[]): { added: number[]; removed: number[] } {
    const before = this.shown;
    this.shown = new Set(ids);
    return { added: ids.filter((id) => !before.has(id)), removed: [...before].filter((id) => !this.shown.has(id)) };
  }

  /** Resolves with the next whole snapshot. Refused objects are requested once more. */
  protected whenWhole(): Promise<void> {
    this.end();
    if (this.channel.isClosed) return Promise.resolve();
    this.watch([...this.wanted]);
    return new Promise((resolve, reject) => {
      this.waiting = { resolve, reject };
      this.refresh();
    });
  }

  /** Settles the pending load. */
  protected end(failure?: unknown): void {
    const { waiting } = this;
    this.waiting = undefined;
    if (failure === undefined || failure instanceof StaleAnswer) waiting?.resolve();
    else waiting?.reject(failure);
  }

  /** Subscribes to these objects. Returns the ones that have arrived, and whether no accessible one is missing. */
  protected subscribe(ids: readonly number[]): { there: number[]; isWhole: boolean } {
    const before = this.wanted;
    this.wanted = new Set(ids);
    const removed = [...before].filter((id) => !this.wanted.has(id));
    if (removed.length) this.channel.unwatch(removed);
    this.watch(ids.filter((id) => !before.has(id)));
    const there = ids.filter((id) => this.isThere(id));
    return { there, isWhole: ids.every((id) => this.isThere(id) || this.documents.isMissing(id)) };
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

  private watch(ids: readonly number[]) {
    // The channel passes the failure to `end`.
    if (ids.length) this.channel.watch(ids, this.fields).catch(() => {});
  }

  private isThere(id: number): boolean {
    const document = this.documents.get(id);
    return document?.name !== undefined && document.type !== undefined;
  }

  private follow(changed: ChangedDocuments) {
    const updates: JsonMap[] = [];
    let isMoving = false;
    for (const [id, members] of changed) {
      if (!this.wanted.has(id)) continue;
      const isShown = this.shown.has(id);
      isMoving ||= this.isThere(id) !== isShown || this.affectsOthers(id, members);
      if (isShown && this.isThere(id)) updates.push(...this.updatesOf(id, members));
    }
    if (updates.length) this.report('update', { updates });
    if (isMoving) this.refresh();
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
    if (this.isBegun && running.length)
      this.report(type === 'add' ? 'running' : type, deepCopyJson(Object.fromEntries(running)));
  }
}
