import { compareShallow, makeAutoObservable, observe, reaction, when } from 'mobx';
import type { Lifecycle } from '../../platform/lifecycle';
import { NoAnswer } from '../loading';

/** After a prompt the phone needs a moment to bring the app back to the front. */
const returnDelay = 1000;

/** Whether the app may send requests now: only in the foreground. */
export class Foreground {
  isActive: boolean;
  /** How often the app has gone to the background. */
  absences = 0;
  private keepActiveCount = 0;
  private readonly pauseListeners = new Set<() => void>();

  constructor(
    private readonly lifecycle: Lifecycle,
    private readonly connection: { readonly isLost: boolean } = { isLost: false },
  ) {
    this.isActive = lifecycle.isActive;
    makeAutoObservable<Foreground, 'lifecycle' | 'keepActiveCount' | 'pauseListeners' | 'connection'>(this, {
      lifecycle: false,
      keepActiveCount: false,
      absences: false,
      pauseListeners: false,
      connection: false,
    });
    reaction(
      () => lifecycle.isActive,
      (isActive) => this.setActive(isActive),
    );
  }

  /** Keeps the app active behind a system prompt or until a task ends. The returned function stops this. */
  keepActive(): () => void {
    this.keepActiveCount++;
    let isOver = false;
    return () => {
      if (isOver) return;
      isOver = true;
      this.keepActiveCount--;
      setTimeout(() => this.setActive(this.lifecycle.isActive), returnDelay);
    };
  }

  /** Calls `send` right before the app goes to the background, for pending changes. The returned function ends this. */
  beforePause(send: () => void): () => void {
    this.pauseListeners.add(send);
    return () => void this.pauseListeners.delete(send);
  }

  /** Rejects if the app isn't back within the limit. */
  async whenActive(limitMs?: number): Promise<void> {
    await when(() => this.isActive, { timeout: limitMs });
  }

  /** Gives a failure its `whenActive` if the app was in the background meanwhile. */
  async markFailure<T>(answer: Promise<T>): Promise<T> {
    const { absences, isActive } = this;
    try {
      return await answer;
    } catch (failure) {
      const wasAway = !isActive || absences !== this.absences;
      if (failure instanceof NoAnswer && wasAway) failure.whenActive = () => this.whenActive();
      throw failure;
    }
  }

  /**
   * Polls for data that the cloud doesn't push: at once, after each pause, and when the app or the connection comes
   * back. The returned function stops it.
   */
  poll(pauseMs: number, request: () => void): () => void {
    let timer: ReturnType<typeof setInterval> | undefined;
    const restart = (isRequestDue: boolean) => {
      clearInterval(timer);
      if (!this.isActive) return;
      timer = setInterval(request, pauseMs);
      if (isRequestDue) request();
    };
    const stopWatching = reaction(
      () => [this.isActive, !this.connection.isLost] as const,
      ([, isConnected]) => restart(isConnected),
      { equals: compareShallow },
    );
    restart(true);
    return () => {
      clearInterval(timer);
      stopWatching();
    };
  }

  /**
   * Calls `onTimeout` after the time limit. In the background the app hears no results, so the limit starts anew when it
   * returns. The returned function cancels it.
   */
  limit(limitMs: number, onTimeout: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const cancel = () => {
      clearTimeout(timer);
      stopWatching();
    };
    const restart = (isActive: boolean) => {
      clearTimeout(timer);
      if (isActive)
        timer = setTimeout(() => {
          cancel();
          onTimeout();
        }, limitMs);
    };
    // Not a reaction: created in a `beforePause` callback, it would miss the pause that follows.
    const stopWatching = observe(this, 'isActive', ({ newValue }) => restart(newValue));
    restart(this.isActive);
    return cancel;
  }

  private setActive(isActive: boolean) {
    if (isActive === this.isActive || (!isActive && this.keepActiveCount)) return;
    if (!isActive) {
      for (const send of this.pauseListeners) send();
      this.absences++;
    }
    this.isActive = isActive;
  }
}
