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

const batchSize = 1000;
const maxObjects = 50_000;

const limitReached = () => new StateFailure('Search continuation limit reached');

/** All objects of the account, to be searched on the phone. They load by themselves, a thousand at a time. */
export class SearchSource extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();
  /** The objects that accept commands. */
  private readonly openedObjects = new Set<CloudObject>();
  private readonly extensions = new Turns();
  private readonly stopFollowing: () => void;

  constructor(
    feeds: Feeds,
    private readonly newCabinet: Pick<NewCabinetClient, 'accountRequest' | 'version'>,
    private readonly store: ObjectOpener,
  ) {
    super(feeds, {}, batchSize);
    this.stopFollowing = reaction(
      () => this.hasMore && !this.isLoading && !this.isLoadingMore && !this.failure,
      (isDue) => {
        if (isDue && this.limit >= maxObjects) runInAction(() => (this.failure = limitReached()));
        else if (isDue) void this.loadMore();
      },
    );
  }

  /** Goes on until the commands that were sent from the list have ended, so that the user learns of a refusal. */
  override close(): void {
    this.stopFollowing();
    this.extensions.stop();
    const closeObject = (object: CloudObject) =>
      new Promise<void>((resolve) => this.store.closeObject(object, resolve));
    void Promise.all([...this.openedObjects].map(closeObject)).then(() => super.close());
  }

  /** Has an object accept commands until the list is closed, which keeps it current. */
  openObject(object: CloudObject): void {
    if (this.openedObjects.has(object)) return;
    this.openedObjects.add(object);
    this.store.openObject(object, { subscribe: false });
    this.objects.addRunningTo(object);
  }

  protected source(): FeedSource {
    return { path: 'objects/search' };
  }

  protected apply(type: string, body: JsonMap): void {
    const isStream = this.newCabinet.version === 'v3';
    const hasMembershipChanged = this.objects.apply(type, body);
    if (hasMembershipChanged)
      this.publish(this.objects.all, !isStream && type === 'create' ? hasMorePages(body) : this.hasMore);
    if (isStream && type === 'create') void this.loadRest();
  }

  /** Requests further rows for a v3 stream until there are none. The stream's own pagination is ignored. */
  private async loadRest(): Promise<void> {
    const turn = this.extensions.next();
    await when(() => !this.isLoading && this.feed?.hash !== undefined);
    if (turn.isOver) return;
    const hash = this.feed!.hash!;
    runInAction(() => (this.isLoadingMore = true));
    let failure: unknown = undefined;
    try {
      let cursor = batchSize;
      while (!turn.isOver && (await this.requestMore(hash, cursor))) cursor += batchSize;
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
  private async requestMore(hash: string, cursor: number): Promise<boolean> {
    if (cursor >= maxObjects) throw limitReached();
    const { content } = await this.newCabinet.accountRequest('objects/search/add', {
      method: 'PUT',
      params: { cursor, limit: batchSize },
      headers: { 'Subscription-Hash': hash },
      anyContent: true,
      quiet: true,
    });
    return content !== null;
  }
}
