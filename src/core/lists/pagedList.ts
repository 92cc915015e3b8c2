import { action, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import { retryInForeground } from '../loading';
import { StaleAnswer, Turns } from '../turns';

/** Where a page begins: after `count` items, or as the page of this number, from 1. */
export interface PageStart {
  count: number;
  page: number;
}

export interface Page<T> {
  items: T[];
  hasMore: boolean;
}

const firstPage: PageStart = { count: 0, page: 1 };
const freshForMs = 300_000;
const lostAfterMs = 60_000;

/** A list that loads page by page with plain requests. Its loads never reject; `failure` holds the error. */
export abstract class PagedList<T> {
  /** Replaced as a whole with every page. */
  items: readonly T[] = [];
  isLoaded = false;
  isLoading = false;
  isLoadingMore = false;
  hasMore = false;
  failure: unknown = undefined;
  /** Whether the failed page is a further one, not the first. */
  isMoreMissing = false;
  /** Whether loads still fail a minute after the last success, so that the items may be old. */
  isLost = false;
  private loadedAt = 0;
  private requestedStart: PageStart | undefined;
  private refreshedAt = -Infinity;
  private readonly turns = new Turns();
  private readonly stopFollowing: () => void;

  /** With `foreground`, the list refreshes when the app comes back, at most every 300 seconds. */
  constructor(foreground?: Foreground) {
    makeObservable<PagedList<T>, 'startLoad'>(this, {
      items: observableRef,
      isLoaded: observable,
      isLoading: observable,
      isLoadingMore: observable,
      hasMore: observable,
      failure: observableRef,
      isMoreMissing: observable,
      isLost: observable,
      startLoad: action,
    });
    this.stopFollowing = reaction(
      () => foreground?.isActive,
      (isActive) => isActive && this.refreshOnReturn(),
    );
  }

  protected abstract fetch(from: PageStart): Promise<Page<T>>;

  /** Called when the page of this list opens. */
  open(): void {
    void this.refresh();
  }

  /** Loads the first page again; the current items stay until then. */
  refresh(): Promise<void> {
    return this.startLoad(firstPage);
  }

  /** Called when the list is visible again. */
  renew(): void {
    if (this.isAtRest) void this.refresh();
  }

  protected get isAtRest(): boolean {
    return this.isLoaded && !this.isLoading && !this.isLoadingMore;
  }

  /** Does nothing after a failure, however often the user scrolls, until a `retry` or a `refresh`. */
  async loadMore(): Promise<void> {
    if (this.isLoading || this.isLoadingMore || !this.hasMore || this.failure) return;
    await this.startLoad({ count: this.items.length, page: (this.requestedStart?.page ?? 0) + 1 });
  }

  /** Loads all missing pages. Stops if one fails, the list is closed or another load takes over. */
  async loadRest(): Promise<void> {
    const { items } = this;
    await this.loadMore();
    if (this.items !== items) await this.loadRest();
  }

  /** Repeats the load that failed. */
  retry(): Promise<void> {
    return this.startLoad(this.requestedStart ?? firstPage, true);
  }

  /** Ignores the answer in flight. The caller loads again soon. */
  dropAnswer(): void {
    this.turns.stop();
  }

  /** Ignores the answers that are still in flight. */
  close(): void {
    this.turns.stop();
    this.stopFollowing();
  }

  private async startLoad(from: PageStart, isRetry = false): Promise<void> {
    const turn = this.turns.next();
    const isFirst = from.page === 1;
    this.requestedStart = from;
    this.isLoading = isFirst;
    this.isLoadingMore = !isFirst;
    // The reason why the rows are old stays until an answer arrives.
    if (isRetry || !this.isLoaded) this.failure = undefined;
    try {
      const { items, hasMore } = await retryInForeground(() => this.fetch(from), turn);
      if (turn.isOver) return;
      runInAction(() => {
        this.items = isFirst ? items : [...this.items, ...items];
        this.hasMore = hasMore;
        this.isLoaded = true;
        this.failure = undefined;
        this.isLost = false;
        this.loadedAt = Date.now();
      });
    } catch (error) {
      if (turn.isOver) return;
      if (!(error instanceof StaleAnswer))
        runInAction(() => {
          this.failure = error;
          this.isMoreMissing = !isFirst;
          this.isLost = this.isLoaded && Date.now() - this.loadedAt >= lostAfterMs;
        });
    }
    runInAction(() => (this.isLoading = this.isLoadingMore = false));
  }

  private refreshOnReturn() {
    // The clock may have been set back meanwhile.
    const isDue = Math.abs(Date.now() - this.refreshedAt) >= freshForMs;
    if (!this.requestedStart || this.isLoading || this.isLoadingMore || !isDue) return;
    this.refreshedAt = Date.now();
    void this.refresh();
  }
}
