import { makeAutoObservable } from 'mobx';
import type { Bound } from '../../core/bound';

const pause = 700;

/** One of some fixed values or a number of seconds. Seconds are reported once the user has paused. */
export class TimedDraft {
  /** What the timed choice offers while a fixed one is in force. */
  private offered: number;
  private pending: number | undefined = undefined;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor(
    public bound: Bound<number>,
    public fixed: readonly number[],
    private readonly first = 1,
  ) {
    this.offered = first;
    // What reads the bound value is never kept: the value need not be observable.
    makeAutoObservable<TimedDraft, 'timer' | 'first'>(this, {
      bound: false,
      fixed: false,
      first: false,
      timer: false,
      value: false,
      isTimed: false,
      seconds: false,
    });
  }

  get value(): number | undefined {
    return this.pending ?? this.bound.value;
  }

  get isTimed(): boolean {
    return this.value !== undefined && !this.fixed.includes(this.value);
  }

  get seconds(): number {
    return this.isTimed ? this.value! : this.offered;
  }

  /** Takes a fixed value, or the seconds that were in force last. */
  choose(choice: number | 'timed'): void {
    this.offered = this.seconds;
    this.pending = choice === 'timed' ? this.offered : choice;
    this.flush();
  }

  setSeconds(seconds: number): void {
    // Whoever goes down to a fixed value begins anew.
    this.offered = this.fixed.includes(seconds) ? this.first : seconds;
    this.pending = seconds;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), pause);
  }

  /** Reports what still waits. */
  flush(): void {
    clearTimeout(this.timer);
    const { pending } = this;
    this.pending = undefined;
    if (pending !== undefined && pending !== this.bound.value) this.bound.set(pending);
  }
}
