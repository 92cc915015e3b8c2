import { makeAutoObservable, observableRef } from 'mobx';
import type { ComponentType } from 'react';

export interface EntryOptions {
  /** The entry's name for screen readers. */
  title?: string;
  /** Stays open when the user signs in or out. */
  stays?: boolean;
  /** The address that "Back" leads to. */
  parent?: string;
  /** Whether a sheet has a grip; true by default. */
  handle?: boolean;
  /** Gives a sheet the background of a page, on which its cards stand out. */
  hasCards?: boolean;
  /**
   * Whether a tap outside or Escape closes a sheet or dialog; true by default. A function is asked on each tap outside,
   * and leaves Escape to the view.
   */
  dismissible?: boolean | (() => boolean);
}

export type BackRule = (isCancelled: boolean) => void;

/** One page, sheet or dialog on the stack. */
export class Entry {
  /** "loading" waits for the code; "entering" and "leaving" are transitions. */
  phase: 'loading' | 'entering' | 'shown' | 'leaving' = 'loading';
  /** The address of a page that was opened by code, if it has one too. */
  address: string | undefined = undefined;
  heading: string | undefined = undefined;
  element: HTMLElement | null = null;
  /** An address has replaced the entry; the user hasn't left it by "Back". */
  isReplaced = false;
  /** The last focused element; it is focused again when the entry is back on top. */
  focusedElement: HTMLElement | null = null;
  /** Asks whether to save any unsaved changes before they are discarded; false if the user stays. */
  confirmLeaving: (() => Promise<boolean>) | undefined = undefined;
  private readonly backRules = new Map<number, BackRule>();
  private lastViewNumber = 0;

  constructor(
    readonly id: number,
    readonly kind: 'page' | 'sheet' | 'dialog',
    readonly View: ComponentType<Record<string, unknown>>,
    public props: object,
    public options: EntryOptions,
    readonly resolveResult: (result: unknown) => void = () => undefined,
  ) {
    makeAutoObservable<Entry, 'backRules' | 'lastViewNumber'>(this, {
      id: false,
      kind: false,
      View: false,
      resolveResult: false,
      element: false,
      isReplaced: false,
      focusedElement: false,
      confirmLeaving: false,
      backRules: false,
      lastViewNumber: false,
      nextViewNumber: false,
      setBackRule: false,
      backRule: false,
      props: observableRef,
      options: observableRef,
    });
  }

  /** Called during render, so that inner views get higher numbers than outer ones. */
  nextViewNumber(): number {
    return ++this.lastViewNumber;
  }

  setBackRule(viewNumber: number, rule: BackRule): () => void {
    this.backRules.set(viewNumber, rule);
    return () => this.backRules.delete(viewNumber);
  }

  /** The innermost view's rule for "Back". */
  get backRule(): BackRule | undefined {
    return this.backRules.get(Math.max(...this.backRules.keys()));
  }
}
