import { computed, makeAutoObservable } from 'mobx';
import type { Bound } from '../../core/bound';
import { nearestAllowed, rounded } from '../../core/catalog/binding/controlBinding';
import type { NumberControl } from '../../core/catalog/controls';
import { type Turn, Turns } from '../../core/turns';
import { readNumber } from '../../ui/fields/number';
import { stepSetpoint } from './stepSetpoint';

export type StepRange = Pick<NumberControl, 'min' | 'max' | 'step' | 'precision'>;

export interface SteppingRule {
  range: StepRange;
  /** Added to the value; 'account' leads to the next point on the grid that the user has chosen. */
  step: 'account' | number;
  /** Milliseconds between the last step and the command. */
  pause: number;
  /** Called before each step and before the command; tells the user why not. */
  mayStep?: () => boolean;
}

export interface SteppingServices {
  /** The step that the user has chosen for the account. */
  accountStep(): number;
  /** Changes with the account. */
  epoch(): number;
  /** Called if a pending value can't be sent any more, or a step that may be taken isn't possible now. */
  refuse(): void;
}

/** A number that changes in steps: on the screen at once, in the cloud after a pause or when its view closes. */
export class Stepping {
  private pendingValue: number | undefined = undefined;
  /** The value after the user's last step, or the allowed one nearest to what the user has typed. */
  private steppedValue: number | undefined = undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly turns = new Turns(() => this.services.epoch());
  /** Over once the account of the pending value is gone. */
  private turn: Turn | undefined;

  constructor(
    public bound: Bound<number>,
    public rule: SteppingRule,
    private readonly services: SteppingServices,
  ) {
    // Nothing that reads the bound value is computed, since each render can bring another binding.
    makeAutoObservable<Stepping, 'timer' | 'turns' | 'turn' | 'services' | 'isFree'>(this, {
      bound: false,
      rule: false,
      timer: false,
      turns: false,
      turn: false,
      services: false,
      shownValue: false,
      isFree: false,
      canStep: false,
      announcement: false,
    });
  }

  get shownValue(): number | undefined {
    return this.pendingValue ?? this.bound.value;
  }

  /** The value to announce to screen readers, only after the user's own changes. */
  get announcement(): number | undefined {
    return this.steppedValue === this.shownValue ? this.steppedValue : undefined;
  }

  get canStep(): boolean {
    return this.isFree && this.shownValue !== undefined;
  }

  /** Steps up, or down for a negative number. Returns whether a held button may repeat. */
  step(times: number): boolean {
    const { shownValue, rule } = this;
    // `mayStep` comes first, since it tells the user why a tap that ends during a command changes nothing.
    if (shownValue === undefined || rule.mayStep?.() === false) return false;
    if (!this.isFree) {
      if (rule.mayStep) this.services.refuse();
      return false;
    }
    const next = this.nextValue(shownValue, times);
    if (next !== shownValue) this.pendingValue = this.steppedValue = next;
    if (this.pendingValue === undefined) return true;
    this.turn ??= this.turns.next();
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), rule.pause);
    return true;
  }

  /** Sends a typed number at once. Ignores a text that isn't a number. */
  type(text: string): void {
    const number = readNumber(text);
    if (number === undefined || !this.isFree) return;
    this.pendingValue = this.steppedValue = nearestAllowed(this.rule.range, number);
    this.flush();
  }

  /** Sends the pending value, or drops it silently if its account is gone. */
  flush(): void {
    const { pendingValue, turn, rule, bound } = this;
    clearTimeout(this.timer);
    this.pendingValue = this.turn = undefined;
    if (pendingValue === undefined || turn?.isOver || rule.mayStep?.() === false) return;
    if (this.isFree) bound.set(pendingValue);
    else this.services.refuse();
  }

  private get isFree(): boolean {
    // Reads other objects, too. Computed, so that their other updates don't re-render the view.
    return computed(() => this.bound.isEnabled && !this.bound.isBusy).get();
  }

  private nextValue(value: number, times: number): number {
    const { step, range } = this.rule;
    const isFixed = step !== 'account';
    const size = isFixed ? step : this.services.accountStep();
    const start = rounded(value, range.precision);
    // Only the account's smallest step grows while a button is held.
    const strides = !isFixed && size === 0.1 ? times : Math.sign(times);
    const next = isFixed ? nearestAllowed(range, start + strides * size) : stepSetpoint(start, strides, size, range);
    // Above the upper limit, plus would otherwise lower the value.
    return (next - start) * times > 0 ? next : value;
  }
}
