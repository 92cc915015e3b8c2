import { makeAutoObservable, observableRef } from 'mobx';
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
  readonly toShown?: (value: number) => number;
  /** What to show while no value is stored. The user can still set it. */
  readonly emptyValue?: number;
  /** Replaces a text that is no number by the last number, without a message. */
  readonly isSilent?: boolean;
  /** Stepping beyond one end continues at the other. */
  readonly wraps?: boolean;
  /** The other limit of a pair. */
  readonly partner?: () => NumberDraft;
}

/** A number being edited. It is written to its `Bound` after each step, and when typing or dragging ends. */
export class NumberDraft {
  /** The text in the field until its number is taken, and why it was refused, if it was. */
  private typed: { text: string; problem?: 'unreadable' | 'outside' } | undefined = undefined;
  /** The number under the slider's thumb. */
  private draggedNumber: number | undefined = undefined;

  constructor(
    public bound: Bound<number>,
    public rules: NumberRules,
  ) {
    // Getters that read the bound value aren't cached, since the value need not be observable.
    makeAutoObservable<NumberDraft, 'typed' | 'currentNumber' | 'refusedPartner'>(this, {
      bound: false,
      rules: false,
      typed: observableRef,
      value: false,
      text: false,
      min: false,
      max: false,
      message: false,
      result: false,
      currentNumber: false,
      refusedPartner: false,
      write: false,
      canStep: false,
    });
  }

  get value(): number | undefined {
    const { value } = this.bound;
    return this.draggedNumber ?? (value === undefined ? this.rules.emptyValue : (this.rules.toShown?.(value) ?? value));
  }

  get text(): string {
    return this.typed?.text ?? (this.value === undefined ? '' : this.write(this.value));
  }

  /** Why the typed text was refused. */
  get problem(): 'unreadable' | 'outside' | undefined {
    return this.typed?.problem;
  }

  /** The value, or the number or text that was refused. */
  get result(): number | string | undefined {
    return this.problem ? (readNumber(this.text) ?? this.text) : this.bound.value;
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

  type(text: string): void {
    this.typed = { text };
  }

  /** Takes the typed number or refuses it. A refused one is checked again each time: the other limit may have changed. */
  endTyping(): void {
    if (!this.typed) return;
    const { text } = this.typed;
    const number = readNumber(text);
    if (number === undefined) {
      const isIgnored = this.rules.isSilent || (!text && this.value === undefined);
      this.typed = isIgnored ? undefined : { text, problem: 'unreadable' };
      return;
    }
    const next = this.round(number);
    if (this.refuses(next)) this.typed = { text: this.write(next), problem: 'outside' };
    else this.commit(this.clamp(next));
  }

  dropTyping(): void {
    this.typed = undefined;
  }

  /** Checks the initial value as if it had been typed. */
  recheck(): void {
    this.type(this.text);
    this.endTyping();
  }

  /** Replaces refused texts by the values after a change from elsewhere. */
  dropRefusedTexts(): void {
    if (this.problem) this.dropTyping();
    this.refusedPartner?.dropTyping();
  }

  canStep(direction: number): boolean {
    const { currentNumber } = this;
    if (currentNumber === undefined || !this.bound.isEnabled) return false;
    return !!this.rules.wraps || (direction > 0 ? currentNumber < this.max : currentNumber > this.min);
  }

  /** Steps from the typed number, otherwise from the exact value. Returns whether a further step is possible. */
  step(difference: number): boolean {
    const { currentNumber } = this;
    if (currentNumber === undefined) return false;
    const { min, max } = this;
    const next = this.round(currentNumber + difference);
    if (this.rules.wraps && difference > 0 && next > max) this.commit(min);
    else if (this.rules.wraps && difference < 0 && next < min) this.commit(max);
    else this.commit(this.clamp(next));
    return this.canStep(difference);
  }

  /** Shows the slider's number while it is dragged. A strict draft ignores numbers outside the range. */
  drag(number: number): void {
    const next = this.round(number);
    if (this.refuses(next)) return;
    this.dropTyping();
    this.refusedPartner?.dropTyping();
    this.draggedNumber = this.clamp(next);
  }

  endDrag(): void {
    if (this.draggedNumber !== undefined) this.commit(this.draggedNumber);
  }

  /** The drag has become a scroll of the page. */
  dropDrag(): void {
    this.draggedNumber = undefined;
  }

  private get currentNumber(): number | undefined {
    return this.typed ? readNumber(this.typed.text) : this.value;
  }

  private get refusedPartner(): NumberDraft | undefined {
    const partner = this.rules.partner?.();
    return partner?.problem && partner;
  }

  private refuses(value: number): boolean {
    return !!this.rules.isStrict && (value < this.min || value > this.max);
  }

  private commit(value: number): void {
    this.typed = undefined;
    this.draggedNumber = undefined;
    if (value !== this.bound.value) this.bound.set(value);
    this.refusedPartner?.endTyping();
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
  useExternalChange(() => isBusy || draft.dropRefusedTexts(), [value, isBusy]);
  return draft;
}
