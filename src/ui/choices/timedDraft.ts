import { makeAutoObservable } from 'mobx';
import type { Bound } from '../../core/bound';

const reportDelay = 700;

/** A fixed value or a number of seconds, being edited. Changes of the seconds are debounced. */
export class TimedDraft {
  /** The seconds that the timed choice offers while a fixed value is chosen. */
  private offeredSeconds: number;
  private pendingValue: number | undefined = undefined;
  private reportTimer: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor(
    public bound: Bound<number>,
    public fixedValues: readonly number[],
    private readonly initialSeconds = 1,
  ) {
    this.offeredSeconds = initialSeconds;
    // Getters that read the bound value aren't cached, since the value need not be observable.
    makeAutoObservable<TimedDraft, 'reportTimer' | 'initialSeconds'>(this, {
      bound: false,
      fixedValues: false,
      initialSeconds: false,
      reportTimer: false,
      value: false,
      isTimed: false,
      seconds: false,
    });
  }

  get value(): number | undefined {
    return this.pendingValue ?? this.bound.value;
  }

  get isTimed(): boolean {
    return this.value !== undefined && !this.fixedValues.includes(this.value);
  }

  get seconds(): number {
    return this.isTimed ? this.value! : this.offeredSeconds;
  }

  /** Sets a fixed value, or the seconds that were chosen last. */
  choose(choice: number | 'timed'): void {
    this.offeredSeconds = this.seconds;
    this.pendingValue = choice === 'timed' ? this.offeredSeconds : choice;
    this.flush();
  }

  setSeconds(seconds: number): void {
    // A number that is a fixed value, such as 0, is no time to offer again.
    this.offeredSeconds = this.fixedValues.includes(seconds) ? this.initialSeconds : seconds;
    this.pendingValue = seconds;
    clearTimeout(this.reportTimer);
    this.reportTimer = setTimeout(() => this.flush(), reportDelay);
  }

  /** Reports a pending change at once. */
  flush(): void {
    clearTimeout(this.reportTimer);
    const { pendingValue } = this;
    this.pendingValue = undefined;
    if (pendingValue !== undefined && pendingValue !== this.bound.value) this.bound.set(pendingValue);
  }
}
