import { makeAutoObservable } from 'mobx';
import { useState } from 'react';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { useExternalChange } from '../useExternalChange';
import { readNumber, roundTo, writeNumber } from './number';

export interface NumberRules {
  /** The current limits; those of a pair restrict each other. */
  readonly min: number;
  readonly max: number;
  readonly decimals: number;
  /** Refuses a number outside the range, instead of taking the nearest one. */
  readonly isStrict?: boolean;
  /** What to show for a stored value that can't be set here. The user can still set the shown value. */
  readonly shown?: (value: number) => number;
  /** Replaces a text that is no number by the last number, without a message. */
  readonly isSilent?: boolean;
  /** Stepping beyond one end continues at the other. */
  readonly wraps?: boolean;
  /** The other limit of a pair. */
  readonly partner?: () => NumberDraft;
}

/** A number being edited. It is written to its `Bound` after each step, and when typing or dragging ends. */
export class NumberDraft {
  /** Why the last typed text was refused. */
  problem: 'unreadable' | 'outside' | undefined = undefined;
  private typed: string | undefined = undefined;
  private dragged: number | undefined = undefined;
  hasFocus = false;

  constructor(
    public bound: Bound<number>,
    public rules: NumberRules,
  ) {
    // Getters that read the bound value aren't cached, since the value need not be observable.
    const plain = {
      bound: false,
      rules: false,
      value: false,
      text: false,
      min: false,
      max: false,
      message: false,
      result: false,
      from: false,
      refusedPartner: false,
      hasFocus: false,
    } as const;
    makeAutoObservable<NumberDraft, 'from' | 'refusedPartner'>(this, {
      ...plain,
      write: false,
      canStep: false,
    });
  }

  get value(): number | undefined {
    const { value } = this.bound;
    return this.dragged ?? (value === undefined ? undefined : (this.rules.shown?.(value) ?? value));
  }

  get text(): string {
    return this.typed ?? (this.value === undefined ? '' : this.write(this.value));
  }

  /** The value, or the typed text if it was refused. */
  get result(): number | string | undefined {
    return this.problem ? this.text : this.bound.value;
  }

  /** The lowest allowed number, rounded up to the decimals. */
  get min(): number {
    return roundTo(this.rules.min, this.rules.decimals, Math.ceil);
  }

  get max(): number {
    return roundTo(this.rules.max, this.rules.decimals, Math.floor);
  }

  get message(): string | undefined {
    if (!this.problem) return undefined;
    if (!this.rules.isStrict) return translate('Enter a number');
    return translate('Value must be between {} and {}', this.write(this.min), this.write(this.max));
  }

  write(value: number): string {
    return writeNumber(value, this.rules.decimals);
  }

  startTyping(): void {
    this.hasFocus = true;
  }

  type(text: string): void {
    this.typed = text;
    this.problem = undefined;
  }

  /** Commits the typed text or marks it. Marked text is checked again each time: the other limit may have changed. */
  endTyping(): boolean {
    this.hasFocus = false;
    if (this.typed === undefined) return true;
    this.problem = undefined;
    const number = readNumber(this.typed);
    if (number !== undefined) return this.offer(number);
    if (this.rules.isSilent || (!this.typed && this.value === undefined)) this.typed = undefined;
    else this.problem = 'unreadable';
    return !this.problem;
  }

  dropTyping(): void {
    this.hasFocus = false;
    this.forget();
  }

  /** Checks the initial value as if it had been typed. */
  recheck(): boolean {
    this.type(this.text);
    return this.endTyping();
  }

  /** Drops refused texts after a change from elsewhere, unless the user is editing. */
  follow(): void {
    const both = [this, this.rules.partner?.()];
    if (both.every((draft) => !draft?.hasFocus && draft?.dragged === undefined))
      for (const draft of both) draft?.forget();
  }

  canStep(direction: number): boolean {
    const { from } = this;
    if (from === undefined || !this.bound.isEnabled) return false;
    return !!this.rules.wraps || (direction > 0 ? from < this.max : from > this.min);
  }

  /** Steps from the typed number, otherwise from the exact value. Returns whether a further step is possible. */
  step(by: number): boolean {
    const { from } = this;
    if (from === undefined) return false;
    const { min, max } = this;
    const next = this.round(from + by);
    if (this.rules.wraps && by > 0 && next > max) this.take(min);
    else if (this.rules.wraps && by < 0 && next < min) this.take(max);
    else this.take(this.clamp(next));
    return this.canStep(by);
  }

  /** Shows the slider's number while it is dragged. A strict draft ignores numbers outside the range. */
  drag(to: number): void {
    const next = this.round(to);
    if (this.refuses(next)) return;
    this.forget();
    this.refusedPartner?.forget();
    this.dragged = this.clamp(next);
  }

  endDrag(): void {
    if (this.dragged !== undefined) this.take(this.dragged);
  }

  /** The drag has become a scroll of the page. */
  dropDrag(): void {
    this.dragged = undefined;
  }

  private get from(): number | undefined {
    return this.typed === undefined ? this.value : readNumber(this.typed);
  }

  private get refusedPartner(): NumberDraft | undefined {
    const partner = this.rules.partner?.();
    return partner?.problem && partner;
  }

  private offer(number: number): boolean {
    const next = this.round(number);
    if (this.refuses(next)) {
      this.typed = this.write(next);
      this.problem = 'outside';
      return false;
    }
    this.take(this.clamp(next));
    return true;
  }

  private refuses(value: number): boolean {
    return !!this.rules.isStrict && (value < this.min || value > this.max);
  }

  private take(value: number): void {
    this.forget();
    this.dragged = undefined;
    if (value !== this.bound.value) this.bound.set(value);
    this.refusedPartner?.endTyping();
  }

  private forget(): void {
    this.typed = undefined;
    this.problem = undefined;
  }

  private round(value: number): number {
    return roundTo(value, this.rules.decimals);
  }

  private clamp(value: number): number {
    return Math.max(Math.min(value, this.max), this.min);
  }
}

/** Returns the rules for the lower limit of a pair, which stays `gap` below the upper one. */
export function lowRules(rules: NumberRules, gap: number, high: () => NumberDraft): NumberRules {
  return {
    ...rules,
    partner: high,
    get max() {
      return Math.min(rules.max, (high().value ?? Infinity) - gap);
    },
  };
}

export function highRules(rules: NumberRules, gap: number, low: () => NumberDraft): NumberRules {
  return {
    ...rules,
    partner: low,
    get min() {
      return Math.max(rules.min, (low().value ?? -Infinity) + gap);
    },
  };
}

/** Makes a draft that lives as long as its view. */
export function useDraft(bound: Bound<number>, rules: NumberRules): NumberDraft {
  const [draft] = useState(() => new NumberDraft(bound, rules));
  // Each render may bring a new binding of the same value.
  Object.assign(draft, { bound, rules });
  const { value, isBusy } = bound;
  useExternalChange(() => isBusy || draft.follow(), [value, isBusy]);
  return draft;
}
