import { makeObservable, observableRef } from 'mobx';
import type { Access } from '../api/access';
import { type Turn, Turns } from '../turns';
import { AccountState } from './accountState';
import { Channel, type ChannelEvent, type ChannelServices, type WatchResult } from './channel';
import type { IdList, ObjectDocumentCache } from './documents';

/** The fields that lists and object pages need of objects that they don't open. */
export const cardFields = [
  'name',
  'type',
  'state',
  'customization',
  'order',
  'connection',
  'network',
  'power',
  'serial_number',
  'access',
  'blocked',
  'favorite',
  'hidden',
  'parent_id',
  'system_id',
  'used_in_program',
] as const;

/** Live updates from a v4 server: those of the account itself, and channels for the objects on pages. */
export class LiveSession {
  readonly account = new AccountState();
  /** The objects on the attention list while it is open. */
  listedAttention: ReadonlySet<number> = new Set();
  /** The account's systems and the objects of open lists. Other pages show them until their own copies arrive. */
  readonly knownObjects = new Set<ObjectDocumentCache>();
  private readonly channel: Channel;
  private systemIds: readonly number[] = [];

  constructor(private readonly services: ChannelServices) {
    makeObservable(this, { listedAttention: observableRef });
    this.channel = new Channel(services, 'session');
    this.knownObjects.add(this.documents);
    this.channel.onEvent(({ type, body }) => {
      this.account.apply(type, body);
      // The channel has logged the failure.
      if (body.filters !== undefined) this.watchSystems().catch(() => {});
    });
  }

  /** The account's systems. */
  get documents(): ObjectDocumentCache {
    return this.channel.documents;
  }

  /** True once the account, token or server has changed. */
  get isClosed(): boolean {
    return this.channel.isClosed;
  }

  /** Called for each event, after `account` has changed. */
  onEvent(listener: (event: ChannelEvent) => void): () => void {
    return this.channel.onEvent(listener);
  }

  /** The caller has to close the channel. */
  openChannel(): Channel {
    return new Channel(this.services, 'page', this.knownObjects);
  }

  /** Lists which of these objects need attention. The list replaces the previous one. */
  listAttention(ids: readonly number[]): IdList | undefined {
    const name = 'attention-hidden';
    if (ids.length) return this.channel.openList(name, { domain: 'all', filter: { ids: [...ids], attention: true } });
    this.channel.closeList(name);
    return undefined;
  }

  /** Subscribes to the systems that the filters name. Whatever was refused is requested once more. */
  watchSystems(): Promise<WatchResult> {
    this.channel.retryRefused();
    const ids = this.account.systemIds;
    this.channel.unwatch(this.systemIds.filter((id) => !ids.includes(id)));
    this.systemIds = ids;
    return this.channel.watch(ids, [...cardFields, 'settings']);
  }
}

/** Provides one session for each account, token and server. */
export class LiveSessions {
  private current: { session: LiveSession; turn: Turn } | undefined;
  private readonly turns: Turns;

  constructor(
    private readonly services: ChannelServices,
    access: Access,
  ) {
    this.turns = new Turns(() => access.epoch);
  }

  session(): LiveSession {
    if (!this.current || this.current.turn.isOver || this.current.session.isClosed)
      this.current = { session: new LiveSession(this.services), turn: this.turns.next() };
    return this.current.session;
  }
}
