import { compareStructural, makeAutoObservable, observableShallow, reaction, runInAction } from 'mobx';
import type { ComponentType } from 'react';
import { translate } from '../../core/texts/translate';
import type { Address } from '../../platform/address';
import type { BackControl } from '../../platform/back';
import { endTyping } from '../fields/isTyping';
import { Entry, type EntryOptions } from './entry';
import { preload } from './lazy';

/** What an address opens. */
export interface Place {
  /** An address with the key of the page on show only gives that page new props. */
  key: string;
  View: ComponentType<Record<string, unknown>>;
  props: object;
  /** The address that "Back" leads to; without one, "Back" leaves the app unless the page has a rule of its own. */
  parent?: string;
}

export function place<P extends object>(
  key: string,
  View: ComponentType<P>,
  props: NoInfer<P>,
  more: { parent?: string } = {},
): Place {
  return { key, View: View as Place['View'], props, ...more };
}

/** What the navigator is told from outside. `redirect` and `session` are observed. */
export interface Surroundings {
  routes(address: string): Place | undefined;
  /** Where an address leads at this moment; the same address if it may stay. */
  redirect(address: string): string;
  /** Another number is another sign-in: nothing of the last one stays open. */
  session(): number;
  address: Pick<Address, 'show'>;
  back: BackControl;
  exit(): void;
}

/** What the view passes to its `close`. */
export type ResultOf<P> = P extends { close: (result?: infer R) => void }
  ? unknown extends R
    ? undefined
    : R
  : undefined;

const home = '/main';
const patience = 200;

/** The stack of what is open: the page of the address, and above it whatever code has opened. */
export class AppNavigator {
  address: string | undefined = undefined;
  /** How often something else has come to stand within a page. */
  news = 0;
  /** A second one in the same place isn't meant for what has come there since. */
  lastTap: { x: number; y: number; at: CSSNumberish | null } | undefined = undefined;
  private bottom: Entry | undefined = undefined;
  private bottomKey = '';
  private above: Entry[] = [];
  private session = 0;
  private count = 0;
  private surroundings: Surroundings | undefined = undefined;

  constructor() {
    makeAutoObservable<AppNavigator, 'above' | 'bottomKey' | 'count' | 'surroundings'>(this, {
      lastTap: false,
      above: observableShallow,
      bottomKey: false,
      count: false,
      surroundings: false,
    });
  }

  /** From now on addresses open pages, and the session may send the user elsewhere. Returns the end of it. */
  connect(surroundings: Surroundings): () => void {
    this.surroundings = surroundings;
    const stopListening = surroundings.back.listen(() => this.back());
    const stopShowing = reaction(
      () => this.shownAddress,
      (address) => address && surroundings.address.show(address),
    );
    const stopFollowing = reaction(
      () => ({ session: surroundings.session(), to: this.address && surroundings.redirect(this.address) }),
      ({ session, to }) => {
        if (to !== undefined && (to !== this.address || session !== this.session)) this.go(to);
      },
      { equals: compareStructural },
    );
    return () => {
      stopListening();
      stopShowing();
      stopFollowing();
    };
  }

  /** Opens an address and closes what lies above. An unknown one ends at the home. */
  go(address: string): void {
    const { surroundings } = this;
    if (!surroundings) throw new Error(`Nothing leads to ${address} yet`);
    const to = surroundings.redirect(address);
    const place = surroundings.routes(to);
    if (!place) {
      if (address !== home) this.go(home);
      return;
    }
    this.session = surroundings.session();
    this.address = to;
    const key = `${this.session} ${place.key}`;
    if (this.bottom && this.bottomKey === key) {
      this.bottom.props = place.props;
      this.bottom.options = place;
    } else {
      this.bottomKey = key;
      this.bottom = new Entry(++this.count, 'page', place.View, place.props, place);
      void this.reveal(this.bottom);
    }
    // From the bottom up: what a page covers goes unseen, only what is in sight moves.
    for (const entry of this.above) {
      if (entry.options.stays || entry.phase === 'leaving') continue;
      entry.isReplaced = true;
      this.close(entry);
    }
  }

  /** Keeps in the address of the page on show what the user has made of it; the page isn't told. */
  note(path: string, query: Readonly<Record<string, string>>): void {
    if (this.address?.split('?', 1)[0] !== path) return;
    const words = String(new URLSearchParams(query));
    this.address = words ? `${path}?${words}` : path;
  }

  /** Opens a page over all others; resolves with what it passes to `close`, else with undefined. */
  push<P extends object>(
    Page: ComponentType<P>,
    props: Omit<NoInfer<P>, 'close'>,
    options: { title?: string; stays?: boolean } = {},
  ): Promise<ResultOf<P> | undefined> {
    return this.open('page', Page, props, options);
  }

  /** Opens a sheet from the lower edge; the page below stays in sight and active. */
  sheet<P extends object>(
    View: ComponentType<P>,
    props: Omit<NoInfer<P>, 'close'>,
    options: Omit<EntryOptions, 'parent'> = {},
  ): Promise<ResultOf<P> | undefined> {
    return this.open('sheet', View, props, options);
  }

  dialog<P extends object>(
    View: ComponentType<P>,
    props: Omit<NoInfer<P>, 'close'>,
    options: { dismissible?: boolean; stays?: boolean } = {},
  ): Promise<ResultOf<P> | undefined> {
    return this.open('dialog', View, props, options);
  }

  /**
   * The one way back, for the page's own control, the phone and the browser. Whoever takes it has typed to the end; a
   * field that goes otherwise tells nobody what stands in it.
   * @param isCancelled by Escape, which hands over nothing of what a sheet was to set
   */
  back(isCancelled = false): void {
    const { top } = this;
    if (!top) return;
    endTyping();
    const rule = top.backRule;
    if (rule) rule(isCancelled);
    else if (this.canLeave(top)) this.close(top);
    else this.surroundings?.exit();
  }

  /** From the bottom up, with those that are just leaving. */
  get entries(): Entry[] {
    return this.bottom ? [this.bottom, ...this.above] : this.above;
  }

  get top(): Entry | undefined {
    return this.entries.findLast((entry) => entry.phase !== 'leaving');
  }

  private get shownAddress(): string | undefined {
    return this.entries.findLast(({ phase, address }) => phase !== 'leaving' && address)?.address ?? this.address;
  }

  get isMoving(): boolean {
    return this.entries.some((entry) => entry.phase !== 'shown');
  }

  canLeave(entry: Entry): boolean {
    return entry !== this.bottom || entry.options.parent !== undefined;
  }

  /** Whether a page that has slid in hides the entry. */
  isCovered(entry: Entry): boolean {
    const { entries } = this;
    return entries.slice(entries.indexOf(entry) + 1).some(({ kind, phase }) => kind === 'page' && phase === 'shown');
  }

  pageBelow(entry: Entry): Entry | undefined {
    const { entries } = this;
    return entries.slice(0, entries.indexOf(entry)).findLast(({ kind }) => kind === 'page');
  }

  /** What "Back" leads to, by name. */
  backTitle(entry: Entry): string | undefined {
    if (entry === this.bottom) return entry.options.parent === home ? translate('Main') : undefined;
    const below = this.pageBelow(entry);
    return below?.title ?? below?.options.title;
  }

  /** Closes an entry with its result; the page of an address gives way to that of its parent. */
  close(entry: Entry, result?: unknown): void {
    if (entry.phase === 'leaving') return;
    if (entry === this.bottom) return this.goUp(entry);
    const isSeen = entry.phase !== 'loading' && !this.isCovered(entry);
    entry.phase = 'leaving';
    if (!isSeen) this.settle(entry);
    entry.answer(result);
  }

  renew(): void {
    this.news++;
  }

  /** The entry's transition has ended. */
  settle(entry: Entry): void {
    if (entry.phase === 'leaving') this.above = this.above.filter((other) => other !== entry);
    else entry.phase = 'shown';
  }

  /** The page slides away over its parent, as if that had been open all the time. */
  private goUp(from: Entry): void {
    if (from.options.parent === undefined) return;
    this.go(from.options.parent);
    if (this.bottom === from) return;
    from.phase = 'leaving';
    this.above = [from, ...this.above];
  }

  private open<P extends object>(
    kind: Entry['kind'],
    View: ComponentType<P>,
    props: object,
    options: EntryOptions,
  ): Promise<ResultOf<P> | undefined> {
    return new Promise((resolve) => {
      const answer = resolve as (result: unknown) => void;
      const entry = new Entry(++this.count, kind, View as Entry['View'], props, options, answer);
      runInAction(() => this.above.push(entry));
      void this.reveal(entry);
    });
  }

  /** Code that comes at once spares the user an empty page sliding in. */
  private async reveal(entry: Entry): Promise<void> {
    const code = preload(entry.View);
    if (code) await Promise.race([code, new Promise((resolve) => setTimeout(resolve, patience))]);
    runInAction(() => {
      if (entry.phase === 'loading') entry.phase = entry === this.bottom ? 'shown' : 'entering';
    });
  }
}
