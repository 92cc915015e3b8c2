import { makeAutoObservable } from 'mobx';
import { useState } from 'react';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { useNews } from '../useNews';
import { readNumber, roundTo, writeNumber } from './number';

export interface NumberRules {
  /** What may be set at this moment: the limits of a pair hold each other. */
  readonly min: number;
  readonly max: number;
  readonly decimals: number;
  /** A number outside is refused; else the nearest one inside is taken. */
  readonly isStrict?: boolean;
  /** How a stored value looks that can't be set here. The user can still set what is shown. */
  readonly shown?: (value: number) => number;
  /** A text that is no number gives way to the last number, without a word. */
  readonly isSilent?: boolean;
  /** Stepping beyond one end goes on from the other. */
  readonly wraps?: boolean;
  /** The other limit of a pair. */
  readonly partner?: () => NumberDraft;
}

/** One number being edited. It reaches its `Bound` when the user has stepped, or has typed or dragged to the end. */
export class NumberDraft {
  /** Why the last text wasn't taken. */
  problem: 'unreadable' | 'outside' | undefined = undefined;
  private typed: string | undefined = undefined;
  private dragged: number | undefined = undefined;
  hasFocus = false;

  constructor(
    public bound: Bound<number>,
    public rules: NumberRules,
  ) {
    // What reads the bound value is never kept: the value need not be observable.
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

  /** What the user leaves behind: the value, or a text that was refused. */
  get result(): number | string | undefined {
    return this.problem ? this.text : this.bound.value;
  }

  /** The ends, as far as the decimals can reach them. */
  get min(): number {
    return roundTo(this.rules.min, this.rules.decimals, Math.ceil);
  }

  get max(): number {
    return roundTo(this.rules.max, this.rules.decimals, Math.floor);
  }

  /** What to tell the user about the problem. */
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

  /** Takes the typed text, or marks it. What is marked is judged anew each time: the other limit may have made room. */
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

  /** Marks a value that was never right. */
  recheck(): boolean {
    this.type(this.text);
    return this.endTyping();
  }

  /** News from outside replace what was refused, but not while the user edits. */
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

  /** Goes on from what is typed, else from the exact value. Tells whether there is a way further. */
  step(by: number): boolean {
    const { from } = this;
    if (from === undefined) return false;
    const { min, max } = this;
    const next = this.round(from + by);
    if (this.rules.wraps && by > 0 && next > max) this.take(min);
    else if (this.rules.wraps && by < 0 && next < min) this.take(max);
    else this.take(this.hold(next));
    return this.canStep(by);
  }

  /** Shows where the slider is; a strict draft stays where it was when the slider goes too far. */
  drag(to: number): void {
    const next = this.round(to);
    if (this.refuses(next)) return;
    this.forget();
    this.refusedPartner?.forget();
    this.dragged = this.hold(next);
  }

  endDrag(): void {
    if (this.dragged !== undefined) this.take(this.dragged);
  }

  /** The finger was on its way elsewhere. */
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
    this.take(this.hold(next));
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

  private hold(value: number): number {
    return Math.max(Math.min(value, this.max), this.min);
  }
}

/** The rules of the lower limit of a pair: it keeps its distance from the upper one. */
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

/** A draft that lives as long as its view. */
export function useDraft(bound: Bound<number>, rules: NumberRules): NumberDraft {
  const [draft] = useState(() => new NumberDraft(bound, rules));
  // Each drawing may bring another binding of the same value.
  Object.assign(draft, { bound, rules });
  const { value, isBusy } = bound;
  useNews(() => isBusy || draft.follow(), [value, isBusy]);
  return draft;
}
