import type { ChannelEvent } from '../realtime/channel';
import type { IdList, ListRequest } from '../realtime/documents';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';
import { pagination } from './listRequest';

/** Delivers a list of objects. The cloud sends the ids of all, but only the requested rows are loaded. */
export class RowFeed extends ChannelFeed {
  protected readonly list: IdList;
  private limit = 0;
  /** Whether the last report has announced further rows. */
  private hasMore = false;

  constructor(
    session: LiveSession,
    request: ListRequest,
    apply: ApplyEvent,
    fields: readonly string[] = cardFields,
    private readonly name = 'rows',
  ) {
    super(session, fields, apply);
    this.list = this.channel.openList(name, request);
  }

  load(limit = Infinity): Promise<void> {
    // The ids of further rows are known already.
    if (limit > this.limit) this.awaited ??= 'objects';
    else {
      this.awaited = 'snapshot';
      this.channel.requestAgain(this.name);
    }
    this.limit = limit;
    return this.whenComplete();
  }

  async open(): Promise<void> {}

  protected handleEvent({ type }: ChannelEvent): void {
    if (!type.startsWith('list')) return;
    this.awaited &&= 'objects';
    this.refresh();
  }

  protected override refresh(): void {
    // The old rows stay until the requested list arrives.
    if (this.awaited !== 'snapshot') super.refresh();
  }

  protected ids(): readonly number[] {
    return this.list.ids.slice(0, this.limit);
  }

  protected override reportSnapshot(arrivedIds: readonly number[]): void {
    this.hasMore = this.list.ids.length > this.limit;
    super.reportSnapshot(arrivedIds, { pagination: pagination(this.hasMore) });
  }

  protected reportChanges(arrivedIds: readonly number[]): void {
    const reportedIds = [...this.shownIds!];
    const isSame = arrivedIds.length === reportedIds.length && arrivedIds.every((id, i) => id === reportedIds[i]);
    if (!isSame || this.hasMore !== this.list.ids.length > this.limit) this.reportSnapshot(arrivedIds);
  }
}
