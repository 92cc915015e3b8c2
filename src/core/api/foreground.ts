import { compareShallow, makeAutoObservable, observe, reaction, when } from 'mobx';
import type { Lifecycle } from '../../platform/lifecycle';
import { NoAnswer } from '../loading';

/** After a prompt the phone needs a moment to bring the app back to the front. */
const returnTime = 1000;

/** Whether the app may send now: only while it is in front. */
export class Foreground {
  isActive: boolean;
  /** How often the app has been put away. */
  absences = 0;
  private kept = 0;
  private readonly senders = new Set<() => void>();

  constructor(
    private readonly lifecycle: Lifecycle,
    private readonly connection: { readonly isLost: boolean } = { isLost: false },
  ) {
    this.isActive = lifecycle.isActive;
    makeAutoObservable<Foreground, 'lifecycle' | 'kept' | 'senders' | 'connection'>(this, {
      lifecycle: false,
      kept: false,
      absences: false,
      senders: false,
      connection: false,
    });
    reaction(
      () => lifecycle.isActive,
      (isActive) => this.follow(isActive),
    );
  }

  /** A system prompt in front is no pause, nor is what has to be finished. The result ends it. */
  keepActive(): () => void {
    this.kept++;
    let isOver = false;
    return () => {
      if (isOver) return;
      isOver = true;
      this.kept--;
      setTimeout(() => this.follow(this.lifecycle.isActive), returnTime);
    };
  }

  /** Calls back right before the app goes to the background: the last moment to send what waits. The result ends it. */
  beforePause(send: () => void): () => void {
    this.senders.add(send);
    return () => void this.senders.delete(send);
  }

  /** Fails when the app hasn't come back in time. */
  async whenActive(limitMs?: number): Promise<void> {
    await when(() => this.isActive, { timeout: limitMs });
  }

  /** Has a failure say that the app was away while it waited for the answer. */
  async wait<T>(answer: Promise<T>): Promise<T> {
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
   * For what the cloud doesn't tell by itself: asks at once, after each pause, and when the app or the connection comes
   * back. The result ends it.
   */
  every(pause: number, ask: () => void): () => void {
    let timer: ReturnType<typeof setInterval> | undefined;
    const begin = (asksNow: boolean) => {
      clearInterval(timer);
      if (!this.isActive) return;
      timer = setInterval(ask, pause);
      if (asksNow) ask();
    };
    const stopWatching = reaction(
      () => [this.isActive, !this.connection.isLost] as const,
      ([, isConnected]) => begin(isConnected),
      { equals: compareShallow },
    );
    begin(true);
    return () => {
      clearInterval(timer);
      stopWatching();
    };
  }

  /**
   * Calls back when something takes too long. While the app is away nobody hears how it ends, so the return begins the
   * time anew. The result ends it.
   */
  limit(time: number, late: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const end = () => {
      clearTimeout(timer);
      stopWatching();
    };
    const begin = (isActive: boolean) => {
      clearTimeout(timer);
      if (isActive)
        timer = setTimeout(() => {
          end();
          late();
        }, time);
    };
    // Not a reaction: that would miss the pause which has the app send what waits.
    const stopWatching = observe(this, 'isActive', ({ newValue }) => begin(newValue));
    begin(this.isActive);
    return end;
  }

  private follow(isActive: boolean) {
    if (isActive === this.isActive || (!isActive && this.kept)) return;
    if (!isActive) {
      for (const send of this.senders) send();
      this.absences++;
    }
    this.isActive = isActive;
  }
}
