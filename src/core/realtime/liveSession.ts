import { makeObservable, observableRef } from 'mobx';
import type { Access } from '../api/access';
import { type Turn, Turns } from '../turns';
import { AccountState } from './accountState';
import { Channel, type ChannelEvent, type ChannelServices, type Watched } from './channel';
import { type IdList, ObjectDocumentCache } from './documents';

/** What lists and object pages need of an object that they don't open. */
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

/** Live changes from a server that speaks v4: the account's own, and channels for whatever a page shows. */
export class LiveSession {
  /** The objects that any of the channels brings. */
  readonly documents = new ObjectDocumentCache();
  readonly account = new AccountState();
  /** What the attention list shows while it is open. */
  listedAttention: ReadonlySet<number> = new Set();
  private readonly channel: Channel;
  private systemIds: readonly number[] = [];

  constructor(private readonly services: ChannelServices) {
    makeObservable(this, { listedAttention: observableRef });
    this.channel = new Channel(services, this.documents, 'session');
    this.channel.onEvent(({ type, body }) => {
      this.account.apply(type, body);
      // The channel has logged the failure.
      if (body.filters !== undefined) this.watchSystems().catch(() => {});
    });
  }

  /** The account, token or server that it belongs to is over. */
  get isClosed(): boolean {
    return this.channel.isClosed;
  }

  /** Events of the account, each after `account` has taken it; the result ends it. */
  onEvent(listener: (event: ChannelEvent) => void): () => void {
    return this.channel.onEvent(listener);
  }

  /** Whoever opens a channel closes it. */
  openChannel(): Channel {
    return new Channel(this.services, this.documents, 'page');
  }

  /** Lists which of these objects need attention, in place of those asked about before. */
  listAttention(ids: readonly number[]): IdList | undefined {
    const name = 'attention-hidden';
    if (ids.length) return this.channel.openList(name, { domain: 'all', filter: { ids: [...ids], attention: true } });
    this.channel.closeList(name);
    return undefined;
  }

  /** Brings the systems that the filters name; a system that was refused is asked for once more. */
  watchSystems(): Promise<Watched> {
    const ids = this.account.systemIds;
    this.channel.unwatch(this.systemIds.filter((id) => !ids.includes(id)));
    this.systemIds = ids;
    return this.channel.watch(ids, [...cardFields, 'settings']);
  }
}

/** Keeps one session for each account, token and server. */
export class Live {
  private latest: { session: LiveSession; turn: Turn } | undefined;
  private readonly turns: Turns;

  constructor(
    private readonly services: ChannelServices,
    access: Access,
  ) {
    this.turns = new Turns(() => access.epoch);
  }

  session(): LiveSession {
    if (!this.latest || this.latest.turn.isOver || this.latest.session.isClosed)
      this.latest = { session: new LiveSession(this.services), turn: this.turns.next() };
    return this.latest.session;
  }
}
