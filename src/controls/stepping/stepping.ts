import { computed, makeAutoObservable } from 'mobx';
import type { Bound } from '../../core/bound';
import { normalized, rounded } from '../../core/catalog/binding/controlBinding';
import type { NumberControl } from '../../core/catalog/controls';
import { type Turn, Turns } from '../../core/turns';
import { readNumber } from '../../ui/fields/number';
import { stepSetpoint } from './stepSetpoint';

export type StepRange = Pick<NumberControl, 'min' | 'max' | 'step' | 'precision'>;

export interface SteppingRule {
  range: StepRange;
  /** With 'account' a step leads to the next point on the grid that the user has chosen; a number is added. */
  step: 'account' | number;
  /** Milliseconds between the last step and the command. */
  pause: number;
  /** Asked before each step and before the command. It tells the user why not. */
  mayStep?: () => boolean;
}

export interface SteppingServices {
  /** The step that the user has chosen for the account. */
  accountStep(): number;
  /** Another number is another account. */
  epoch(): number;
  /** A value can't be sent any more. */
  refuse(): void;
}

/** A number changed by steps. It shows at once and goes out after a pause, or when its view goes. */
export class Stepping {
  private pending: number | undefined = undefined;
  /** Where the user's last step has led. */
  private reached: number | undefined = undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly turns = new Turns(() => this.services.epoch());
  /** Of the account for which something waits. */
  private turn: Turn | undefined;

  constructor(
    public bound: Bound<number>,
    public rule: SteppingRule,
    private readonly services: SteppingServices,
  ) {
    // What reads the bound value is never kept: each drawing may bring another binding of it.
    makeAutoObservable<Stepping, 'timer' | 'turns' | 'turn' | 'services' | 'isFree'>(this, {
      bound: false,
      rule: false,
      timer: false,
      turns: false,
      turn: false,
      services: false,
      shown: false,
      isFree: false,
      canStep: false,
      news: false,
    });
  }

  get shown(): number | undefined {
    return this.pending ?? this.bound.value;
  }

  /** What the user's own steps have made of the number; nobody else's change is news. */
  get news(): number | undefined {
    return this.reached === this.shown ? this.reached : undefined;
  }

  get canStep(): boolean {
    return this.isFree && this.shown !== undefined;
  }

  /** Goes down for a negative number. Tells whether a held button may go on. */
  step(times: number): boolean {
    const { shown, rule } = this;
    if (shown === undefined || !this.isFree || rule.mayStep?.() === false) return false;
    const next = this.beyond(shown, times);
    if (next !== shown) this.pending = this.reached = next;
    if (this.pending === undefined) return true;
    this.turn ??= this.turns.next();
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), rule.pause);
    return true;
  }

  /** Takes a typed number, which goes out at once. A text that is none changes nothing. */
  type(text: string): void {
    const number = readNumber(text);
    if (number === undefined || !this.isFree) return;
    this.pending = normalized(this.rule.range, number);
    this.flush();
  }

  /** Sends what waits. If its account has gone, nobody needs to hear why it can't go out. */
  flush(): void {
    const { pending, turn, rule, bound } = this;
    clearTimeout(this.timer);
    this.pending = this.turn = undefined;
    if (pending === undefined || turn?.isOver || rule.mayStep?.() === false) return;
    if (this.isFree) bound.set(pending);
    else this.services.refuse();
  }

  private get isFree(): boolean {
    // Other objects have a say in this. A view shall not be drawn again for all else that they report.
    return computed(() => this.bound.isEnabled && !this.bound.isBusy).get();
  }

  private beyond(value: number, times: number): number {
    const { step, range } = this.rule;
    const isOwn = step !== 'account';
    const size = isOwn ? step : this.services.accountStep();
    const from = rounded(value, range.precision);
    // Ever longer strides are for the account's smallest step alone.
    const strides = !isOwn && size === 0.1 ? times : Math.sign(times);
    const next = isOwn ? normalized(range, from + strides * size) : stepSetpoint(from, strides, size, range);
    // From beyond a limit, plus would else lead down to it.
    return (next - from) * times > 0 ? next : value;
  }
}
