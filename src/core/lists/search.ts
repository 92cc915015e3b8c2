import { reaction, runInAction, when } from 'mobx';
import { StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { JsonMap } from '../json/json';
import type { CloudObject } from '../objects/cloudObject';
import { StaleAnswer, Turns } from '../turns';
import type { Feeds, FeedSource } from './feeds';
import { ListedObjects } from './listedObjects';
import { hasMorePages } from './listRequest';
import { LiveList } from './liveList';
import type { ObjectOpener } from './objectBoard';

const step = 1000;
const most = 50_000;

const limitReached = () => new StateFailure('Search continuation limit reached');

/** All objects of the account, to be searched on the phone. They load by themselves, a thousand at a time. */
export class SearchSource extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();
  /** Objects that accept commands, with the number of their holders. */
  private readonly held = new Map<CloudObject, number>();
  private readonly asking = new Turns();
  private readonly stopFollowing: () => void;

  constructor(
    feeds: Feeds,
    private readonly newCabinet: Pick<NewCabinetClient, 'accountRequest' | 'version'>,
    private readonly store: ObjectOpener,
  ) {
    super(feeds, {}, step);
    this.stopFollowing = reaction(
      () => this.hasMore && !this.isLoading && !this.isLoadingMore && !this.failure,
      (isDue) => {
        if (isDue && this.limit >= most) runInAction(() => (this.failure = limitReached()));
        else if (isDue) void this.loadMore();
      },
    );
  }

  override close(): void {
    this.stopFollowing();
    this.asking.stop();
    super.close();
    for (const object of this.held.keys()) this.store.closeObject(object);
    this.held.clear();
  }

  /** Has an object accept commands until the returned function is called. The list itself keeps it current. */
  keepOpen(object: CloudObject): () => void {
    const holders = this.held.get(object) ?? 0;
    this.held.set(object, holders + 1);
    if (!holders) {
      this.store.openObject(object, { subscribe: false });
      this.objects.tellOpened(object);
    }
    return () => this.release(object);
  }

  protected source(): FeedSource {
    return { path: 'objects/search' };
  }

  protected apply(type: string, body: JsonMap): void {
    const isStream = this.newCabinet.version === 'v3';
    const hasMoved = this.objects.apply(type, body);
    if (hasMoved) this.publish(this.objects.all, !isStream && type === 'create' ? hasMorePages(body) : this.hasMore);
    if (isStream && type === 'create') void this.extend();
  }

  private release(object: CloudObject): void {
    const holders = this.held.get(object);
    if (!holders) return;
    if (holders > 1) return void this.held.set(object, holders - 1);
    this.held.delete(object);
    this.store.closeObject(object);
  }

  /** Requests further rows for a v3 stream until there are none. The stream's own pagination is ignored. */
  private async extend(): Promise<void> {
    const turn = this.asking.next();
    await when(() => !this.isLoading && this.feed?.hash !== undefined);
    if (turn.isOver) return;
    const hash = this.feed!.hash!;
    runInAction(() => (this.isLoadingMore = true));
    let failure: unknown = undefined;
    try {
      for (let cursor = step; !turn.isOver && (await this.askForMore(hash, cursor)); cursor += step);
    } catch (error) {
      if (!(error instanceof StaleAnswer)) failure = error;
    }
    if (turn.isOver) return;
    runInAction(() => {
      this.failure = failure;
      this.isLoadingMore = false;
    });
  }

  /** Returns false if no rows are left. */
  private async askForMore(hash: string, cursor: number): Promise<boolean> {
    if (cursor >= most) throw limitReached();
    const { content } = await this.newCabinet.accountRequest('objects/search/add', {
      method: 'PUT',
      params: { cursor, limit: step },
      headers: { 'Subscription-Hash': hash },
      anyContent: true,
      quiet: true,
    });
    return content !== null;
  }
}
