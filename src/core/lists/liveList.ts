import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { definedMembers } from '../json/definedMembers';
import type { JsonMap } from '../json/json';
import { retryInForeground } from '../loading';
import { logLine } from '../log/logLine';
import { StaleAnswer, Turns } from '../turns';
import type { Feed, Feeds, FeedSource } from './feeds';

export interface QuickFilters {
  attention?: boolean;
  favorite?: boolean;
  hidden?: boolean;
  statuses?: readonly number[];
}

export interface ListQuery {
  /** Sent unchanged. */
  filters?: JsonMap;
  search?: string;
  quick?: QuickFilters;
  /** The user's own order when undefined. */
  order?: { by: string; isDescending: boolean };
}

/** A list that the cloud keeps current. Its loads never reject; `failure` holds the error. */
export abstract class LiveList<T> {
  /** Replaced as a whole when items are added or removed. */
  items: readonly T[] = [];
  isLoaded = false;
  isLoading = false;
  isLoadingMore = false;
  hasMore = false;
  failure: unknown = undefined;
  /** How many rows were requested. */
  protected limit: number;
  protected feed: Feed | undefined = undefined;
  isClosed = false;
  /** Whether the items belong to the previous query. */
  private isOutdated = false;
  private hasStarted = false;
  private hasAskedForMore = false;
  private readonly turns = new Turns();

  constructor(
    private readonly feeds: Pick<Feeds, 'open'>,
    private query: ListQuery = {},
    /** How many rows are loaded at a time; `Infinity` for all. */
    private readonly pageSize = 40,
  ) {
    this.limit = pageSize;
    makeObservable<LiveList<T>, 'feed' | 'publish' | 'startLoad'>(this, {
      items: observableRef,
      isLoaded: observable,
      isLoading: observable,
      isLoadingMore: observable,
      hasMore: observable,
      failure: observableRef,
      feed: observableRef,
      isLost: computed,
      publish: action,
      startLoad: action,
      setQuery: action,
    });
  }

  protected abstract source(query: JsonMap): FeedSource;
  protected abstract apply(type: string, body: JsonMap): void;

  /** Whether the feed can't update the items at the moment, so that they may be old. */
  get isLost(): boolean {
    return this.feed?.isLost ?? false;
  }

  protected get filters(): JsonMap {
    return this.query.filters ?? {};
  }

  /** Called when the page of this list opens. */
  open(): void {
    void this.refresh();
  }

  /** Loads the first rows again. */
  refresh(): Promise<void> {
    return this.startLoad(this.pageSize);
  }

  /** Loads as many rows as before. */
  reload(): Promise<void> {
    return this.startLoad(this.limit);
  }

  async loadMore(count = this.pageSize): Promise<void> {
    if (this.isLoading || this.isLoadingMore || !this.hasMore || this.failure) return;
    await this.startLoad(this.limit + count, true);
  }

  /** Repeats the load that failed. */
  retry(): Promise<void> {
    return this.startLoad(this.limit, this.hasAskedForMore);
  }

  /** Changes the given parts of the query. A list that was never loaded only stores them. */
  setQuery(changes: ListQuery): void {
    const oldRequest = JSON.stringify(requestOf(this.query));
    this.query = { ...this.query, ...changes };
    if (!this.hasStarted || JSON.stringify(requestOf(this.query)) === oldRequest) return;
    this.feed?.close();
    this.feed = undefined;
    this.isOutdated = true;
    void this.refresh();
  }

  /** Ends all loading and updates. */
  close(): void {
    this.isClosed = true;
    this.turns.stop();
    this.feed?.close();
  }

  /** Shows new items. They belong to the latest query, even if some are still missing. */
  protected publish(items: readonly T[], hasMore = this.hasMore): void {
    this.items = items;
    this.hasMore = hasMore;
    this.isLoaded = true;
    this.isOutdated = false;
  }

  private async load(limit: number): Promise<void> {
    this.feed ??= this.feeds.open(this.source(requestOf(this.query)), (type, body) => {
      // Only a complete list makes up for a failure.
      if (type === 'create') this.failure = undefined;
      this.apply(type, body);
    });
    await this.feed.load(Number.isFinite(limit) ? limit : undefined);
  }

  private async startLoad(limit: number, isMore = false): Promise<void> {
    if (this.isClosed) return;
    const turn = this.turns.next();
    this.hasStarted = true;
    this.hasAskedForMore = isMore;
    this.limit = limit;
    this.isLoading = !isMore;
    this.isLoadingMore = isMore;
    this.failure = undefined;
    const error: unknown = await retryInForeground(() => this.load(limit), turn).catch((reason) => reason);
    if (turn.isOver) return;
    const failure = error instanceof StaleAnswer ? undefined : error;
    if (failure) logLine(`${sourceName(this.source({}))}: загрузка не удалась: ${failure}`);
    runInAction(() => {
      if (failure && this.isOutdated) {
        this.items = [];
        this.isLoaded = false;
      }
      this.failure = failure;
      this.isLoading = this.isLoadingMore = false;
    });
  }
}

const sourceName = (source: FeedSource) => ('path' in source ? source.path : source.domain);

function requestOf({ filters, search, quick = {}, order }: ListQuery): JsonMap {
  const { attention, favorite, hidden, statuses = [] } = quick;
  return {
    ...filters,
    ...definedMembers({
      text: search || undefined,
      attention: attention ? 1 : undefined,
      favorite: favorite ? 1 : undefined,
      hidden: hidden ? 1 : undefined,
      state_statuses: statuses.length ? statuses.join(',') : undefined,
      order_by: order?.by,
      order: order && (order.isDescending ? 'desc' : 'asc'),
    }),
  };
}
