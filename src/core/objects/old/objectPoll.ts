import { makeObservable, observable, runInAction } from 'mobx';
import { ServerFailure } from '../../api/errors';
import type { Foreground } from '../../api/foreground';
import { showRefusal } from '../../api/showRefusal';
import { isBrokenOff } from '../../loading';
import { logLine } from '../../log/logLine';
import type { Notices } from '../../notices';

const pollInterval = 10_000;
/** After this long without an answer, the object counts as out of date. */
const lossTime = 60_000;

/** Fetches an object again and again while pages show it, and tells the user once if the cloud refuses. */
export class ObjectPoll {
  /** The cloud can't be reached, so that the object may be out of date. */
  isLost = false;
  /** For each page that shows the object, the function that ends its polling. */
  private readonly followers = new Set<() => void>();
  private runningFetch: Promise<void> | undefined = undefined;
  private answeredAt = Date.now();
  private isRefusalShown = false;

  constructor(
    private readonly fetch: () => Promise<void>,
    private readonly services: { foreground: Foreground; notices: Notices },
  ) {
    makeObservable(this, { isLost: observable });
  }

  /** Whether pages keep the object polled. */
  get isFollowed(): boolean {
    return this.followers.size > 0;
  }

  /** Fetches now, every 10 seconds, and when the app or the connection is back. The returned function ends it. */
  follow(): () => void {
    const stop = this.services.foreground.poll(pollInterval, () => {
      this.refresh().catch((failure: unknown) => {
        logFailure(failure);
        // Otherwise an object that is gone would look alive.
        if (failure instanceof ServerFailure && !this.isRefusalShown) this.showFailure(failure);
      });
    });
    this.followers.add(stop);
    return () => {
      this.followers.delete(stop);
      stop();
    };
  }

  close(): void {
    for (const stop of this.followers) stop();
  }

  /** Fetches the object, or joins a fetch that is in flight. */
  refresh(): Promise<void> {
    this.runningFetch ??= this.fetch().finally(() => (this.runningFetch = undefined));
    return this.runningFetch;
  }

  /** Fetches the object anew: a fetch that is in flight may bring a snapshot from before a change. */
  async reload(): Promise<void> {
    await this.runningFetch?.catch(() => {});
    return this.refresh();
  }

  /** Reloads for a user who has pulled the page down. Never fails, but tells the user why nothing new came. */
  async reloadForUser(): Promise<void> {
    try {
      await this.reload();
    } catch (failure) {
      logFailure(failure);
      // The next poll fetches what the app missed while it was away or offline.
      const isPageLeft = !this.followers.size;
      if (!isBrokenOff(failure) && !isPageLeft) this.showFailure(failure);
    }
  }

  /** Notes whether the cloud answers a request for the object. */
  async watch<T>(request: Promise<T>): Promise<T> {
    try {
      const answer = await request;
      this.answeredAt = Date.now();
      this.isRefusalShown = false;
      return answer;
    } catch (failure) {
      if (failure instanceof ServerFailure) this.answeredAt = Date.now();
      throw failure;
    } finally {
      runInAction(() => (this.isLost = Date.now() - this.answeredAt >= lossTime));
    }
  }

  private showFailure(failure: unknown) {
    this.isRefusalShown ||= failure instanceof ServerFailure;
    showRefusal(this.services.notices, failure);
  }
}

export function logFailure(failure: unknown): void {
  logLine(`Object not reloaded: ${failure}`);
}
