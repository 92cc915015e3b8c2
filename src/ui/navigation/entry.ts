import { makeAutoObservable, observableRef } from 'mobx';
import type { ComponentType } from 'react';

export interface EntryOptions {
  /** Named by the back button of the page above; what a screen reader calls a sheet, in place of its heading. */
  title?: string;
  /** Outlives a sign-in or sign-out. */
  stays?: boolean;
  /** Where "Back" leads from the page of an address. */
  parent?: string;
  /** A sheet shows a grip. */
  handle?: boolean;
  /**
   * Whether a tap outside and Escape close a sheet or dialog; they do if nothing is said. A function is asked when the
   * user taps, and leaves Escape to the view.
   */
  dismissible?: boolean | (() => boolean);
}

export type BackRule = (isCancelled: boolean) => void;

/** One page, sheet or dialog on the stack. */
export class Entry {
  /** "loading" waits for the code; "entering" and "leaving" are transitions. */
  phase: 'loading' | 'entering' | 'shown' | 'leaving' = 'loading';
  /** What a page calls itself, where its opener couldn't know. */
  title: string | undefined = undefined;
  /** By which a page that was opened from another one can be reached, too. */
  address: string | undefined = undefined;
  /** What stands at the head of a page. */
  heading: string | undefined = undefined;
  element: HTMLElement | null = null;
  /** An address has opened in its place; the user hasn't gone back from it. */
  isReplaced = false;
  /** What had the focus last; it gets it back when the entry is on top again. */
  focused: HTMLElement | null = null;
  private readonly rules = new Map<number, BackRule>();
  private lastPlace = 0;

  constructor(
    readonly id: number,
    readonly kind: 'page' | 'sheet' | 'dialog',
    readonly View: ComponentType<Record<string, unknown>>,
    public props: object,
    public options: EntryOptions,
    readonly answer: (result: unknown) => void = () => undefined,
  ) {
    makeAutoObservable<Entry, 'rules' | 'lastPlace'>(this, {
      id: false,
      kind: false,
      View: false,
      answer: false,
      element: false,
      isReplaced: false,
      focused: false,
      rules: false,
      lastPlace: false,
      nextPlace: false,
      setBackRule: false,
      backRule: false,
      props: observableRef,
      options: observableRef,
    });
  }

  /** Taken while drawing, so that inner views stand above those around them. */
  nextPlace(): number {
    return ++this.lastPlace;
  }

  setBackRule(place: number, rule: BackRule): () => void {
    this.rules.set(place, rule);
    return () => this.rules.delete(place);
  }

  /** The innermost rule for leaving. */
  get backRule(): BackRule | undefined {
    return this.rules.get(Math.max(...this.rules.keys()));
  }
}
