import { action, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import { askInFront } from '../loading';
import { StaleAnswer, Turns } from '../turns';

/** Where a page begins: after so many items, or as the page of this number, from 1. */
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
const lossTime = 60_000;

/** A list that is read page by page with plain requests. Its loads never reject; `failure` tells. */
export abstract class PagedList<T> {
  /** Replaced as a whole with every page. */
  items: readonly T[] = [];
  isLoaded = false;
  isLoading = false;
  isLoadingMore = false;
  hasMore = false;
  failure: unknown = undefined;
  /** It is a further page that has failed, not the first. */
  isMoreMissing = false;
  /** No load has succeeded for a minute, so what is shown may be old. */
  isLost = false;
  private loadedAt = 0;
  private asked: PageStart | undefined;
  private returnedAt = -Infinity;
  private readonly turns = new Turns();
  private readonly stopFollowing: () => void;

  /** With `foreground`, the return to the app refreshes the list, at most every 300 seconds. */
  constructor(foreground?: Foreground) {
    makeObservable<PagedList<T>, 'read'>(this, {
      items: observableRef,
      isLoaded: observable,
      isLoading: observable,
      isLoadingMore: observable,
      hasMore: observable,
      failure: observableRef,
      isMoreMissing: observable,
      isLost: observable,
      read: action,
    });
    this.stopFollowing = reaction(
      () => foreground?.isActive,
      (isActive) => isActive && this.refreshOnReturn(),
    );
  }

  protected abstract fetch(from: PageStart): Promise<Page<T>>;

  /** For the page that goes with it. */
  open(): void {
    void this.refresh();
  }

  /** From the first page; what is shown stays until that is there. */
  refresh(): Promise<void> {
    return this.read(firstPage);
  }

  /** For a list that is on show again. */
  renew(): void {
    if (this.isAtRest) void this.refresh();
  }

  protected get isAtRest(): boolean {
    return this.isLoaded && !this.isLoading && !this.isLoadingMore;
  }

  /** After a failure it asks for nothing, however often the user scrolls: that takes a `retry` or a `refresh`. */
  async loadMore(): Promise<void> {
    if (this.isLoading || this.isLoadingMore || !this.hasMore || this.failure) return;
    await this.read({ count: this.items.length, page: (this.asked?.page ?? 0) + 1 });
  }

  /** All pages that are still missing. It ends when one fails, the list is closed or another load takes over. */
  async loadRest(): Promise<void> {
    const { items } = this;
    await this.loadMore();
    if (this.items !== items) await this.loadRest();
  }

  /** Repeats the load that failed. */
  retry(): Promise<void> {
    return this.read(this.asked ?? firstPage, true);
  }

  /** What is still on its way is dropped. */
  close(): void {
    this.turns.stop();
    this.stopFollowing();
  }

  private async read(from: PageStart, isRetry = false): Promise<void> {
    const turn = this.turns.next();
    const isFirst = from.page === 1;
    this.asked = from;
    this.isLoading = isFirst;
    this.isLoadingMore = !isFirst;
    // Why the rows are old stands until an answer comes.
    if (isRetry || !this.isLoaded) this.failure = undefined;
    try {
      const { items, hasMore } = await askInFront(() => this.fetch(from), turn);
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
          this.isLost = this.isLoaded && Date.now() - this.loadedAt >= lossTime;
        });
    }
    runInAction(() => (this.isLoading = this.isLoadingMore = false));
  }

  private refreshOnReturn() {
    // A clock that was fast may have been put right since.
    const isDue = Math.abs(Date.now() - this.returnedAt) >= freshForMs;
    if (!this.asked || this.isLoading || this.isLoadingMore || !isDue) return;
    this.returnedAt = Date.now();
    void this.refresh();
  }
}
