import { makeAutoObservable } from 'mobx';
import type { Bound } from '../../core/bound';

const reportDelay = 700;

/** A fixed value or a number of seconds, being edited. Changes of the seconds are debounced. */
export class TimedDraft {
  /** The seconds that the timed choice offers while a fixed value is chosen. */
  private offered: number;
  private pending: number | undefined = undefined;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor(
    public bound: Bound<number>,
    public fixed: readonly number[],
    private readonly first = 1,
  ) {
    this.offered = first;
    // Getters that read the bound value aren't cached, since the value need not be observable.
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

  /** Sets a fixed value, or the seconds that were chosen last. */
  choose(choice: number | 'timed'): void {
    this.offered = this.seconds;
    this.pending = choice === 'timed' ? this.offered : choice;
    this.flush();
  }

  setSeconds(seconds: number): void {
    // A number that is a fixed value, such as 0, is no time to offer again.
    this.offered = this.fixed.includes(seconds) ? this.first : seconds;
    this.pending = seconds;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), reportDelay);
  }

  /** Reports a pending change at once. */
  flush(): void {
    clearTimeout(this.timer);
    const { pending } = this;
    this.pending = undefined;
    if (pending !== undefined && pending !== this.bound.value) this.bound.set(pending);
  }
}
