import type { JsonMap } from '../../../../core/json/json';
import { ChannelFeed } from '../../../../core/lists/channelFeed';
import type { ApplyEvent, FeedSource } from '../../../../core/lists/feeds';
import { ListedObjects } from '../../../../core/lists/listedObjects';
import { LiveList } from '../../../../core/lists/liveList';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { ChannelEvent } from '../../../../core/realtime/channel';
import type { IdList } from '../../../../core/realtime/documents';
import type { LiveSession } from '../../../../core/realtime/liveSession';

const fields = [
  'name',
  'type',
  'state',
  'connection',
  'settings',
  'dashboard',
  'network',
  'serial_number',
  'versions',
  'links',
  'parent_id',
  'system_id',
  'order',
  'used_in_program',
  'customization',
];

/** A controller with all its objects, from a v4 server. */
export class SchemeList extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();

  constructor(session: LiveSession, systemId: number) {
    super({ open: (_, apply) => new SchemeFeed(session, systemId, apply) }, {}, Infinity);
  }

  protected source(): FeedSource {
    return { path: 'connection-scheme' };
  }

  protected apply(type: string, body: JsonMap): void {
    if (this.objects.apply(type, body)) this.publish(this.objects.all, false);
  }
}

class SchemeFeed extends ChannelFeed {
  private readonly list: IdList;
  private readonly name: string;

  constructor(
    session: LiveSession,
    private readonly systemId: number,
    apply: ApplyEvent,
  ) {
    super(session, fields, apply);
    this.name = `connection-scheme-${systemId}`;
    this.list = this.channel.openList(this.name, { domain: 'all', filter: { system_ids: [systemId] } });
  }

  load(): Promise<void> {
    if (this.isBegun) this.channel.askAgain(this.name);
    this.isDue = true;
    return this.whenWhole();
  }

  /** A no-op: nothing can be expanded. */
  open(): Promise<void> {
    return Promise.resolve();
  }

  protected take({ type }: ChannelEvent): void {
    if (type.startsWith('list')) this.refresh();
  }

  protected refresh(): void {
    if (!this.list.isLoaded) return;
    const { there, isWhole } = this.subscribe([...new Set([this.systemId, ...this.list.ids])]);
    if (!isWhole && !this.isBegun) return;
    const isSame = there.length === this.shown.size && there.every((id) => this.shown.has(id));
    if (this.isDue || !isSame) this.reportSnapshot({}, there);
    if (isWhole) this.end();
  }
}
