import { compareStructural, makeAutoObservable, observableShallow, reaction, runInAction } from 'mobx';
import type { ComponentType } from 'react';
import { translate } from '../../core/texts/translate';
import type { Address } from '../../platform/address';
import type { BackControl } from '../../platform/back';
import { endTyping } from '../fields/isTyping';
import { Entry, type EntryOptions } from './entry';
import { preload } from './lazy';

/** The page that an address opens. */
export interface Place {
  /** An address with the current page's key only gives that page new props. */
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

/** The parts of the app that the navigator depends on. MobX observes `redirect` and `session`. */
export interface NavigatorHost {
  routes(address: string): Place | undefined;
  /** Returns the address to open instead, or the same one if the user may go there. */
  redirect(address: string): string;
  /** Changes with each session; then only entries with `stays` remain open. */
  session(): number;
  address: Pick<Address, 'show'>;
  back: BackControl;
  exit(): void;
}

/** The type of the result passed to a view's `close`. */
export type ResultOf<P> = P extends { close: (result?: infer R) => void }
  ? unknown extends R
    ? undefined
    : R
  : undefined;

const home = '/main';
const longestWait = 200;

/** The stack of open entries: the page of the address at the bottom, and above it all that code has opened. */
export class AppNavigator {
  address: string | undefined = undefined;
  /** Counts the changes of content within pages; see `useDoubleTapGuard`. */
  steps = 0;
  /** The last tap, by which `DoubleTapShield` recognises the second tap of a double tap. */
  lastTap: { x: number; y: number; at: CSSNumberish | null } | undefined = undefined;
  private bottom: Entry | undefined = undefined;
  private bottomKey = '';
  private above: Entry[] = [];
  private session = 0;
  private count = 0;
  private surroundings: NavigatorHost | undefined = undefined;

  constructor() {
    makeAutoObservable<AppNavigator, 'above' | 'bottomKey' | 'count' | 'surroundings'>(this, {
      lastTap: false,
      above: observableShallow,
      bottomKey: false,
      count: false,
      surroundings: false,
    });
  }

  /** Starts to open pages by address and to follow the session's redirects. Returns a function that stops it. */
  connect(surroundings: NavigatorHost): () => void {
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

  /** Opens an address and closes everything above its page. An unknown one leads to the home. */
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
    // Closed from the bottom up: covered entries go at once, and only visible ones are animated.
    for (const entry of this.above) {
      if (entry.options.stays || entry.phase === 'leaving') continue;
      entry.isReplaced = true;
      this.close(entry);
    }
  }

  /** Stores the current page's state, such as its filters, in its address. The page gets no new props. */
  saveQuery(path: string, query: Readonly<Record<string, string>>): void {
    if (this.address?.split('?', 1)[0] !== path) return;
    const words = String(new URLSearchParams(query));
    this.address = words ? `${path}?${words}` : path;
  }

  /** Opens a page on top. Resolves with the result that it passes to `close`, otherwise with undefined. */
  push<P extends object>(
    Page: ComponentType<P>,
    props: Omit<NoInfer<P>, 'close'>,
    options: { title?: string; stays?: boolean } = {},
  ): Promise<ResultOf<P> | undefined> {
    return this.open('page', Page, props, options);
  }

  /** Opens a sheet from the lower edge. The page below stays visible and active. */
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
   * Handles every "Back": the page's own button, the phone's and the browser's. Ends typing first, since a field that
   * is removed doesn't report its text.
   * @param isCancelled Whether Escape was pressed, which discards what was chosen in a sheet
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

  /** From the bottom up, including entries that are sliding out. */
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

  /** Whether a page that has fully slid in hides the entry. */
  isCovered(entry: Entry): boolean {
    const { entries } = this;
    return entries.slice(entries.indexOf(entry) + 1).some(({ kind, phase }) => kind === 'page' && phase === 'shown');
  }

  pageBelow(entry: Entry): Entry | undefined {
    const { entries } = this;
    return entries.slice(0, entries.indexOf(entry)).findLast(({ kind }) => kind === 'page');
  }

  /** The title of the page that "Back" leads to. */
  backTitle(entry: Entry): string | undefined {
    if (entry === this.bottom) return entry.options.parent === home ? translate('Main') : undefined;
    const below = this.pageBelow(entry);
    return below?.title ?? below?.options.title;
  }

  /** Closes an entry with its result. The page of an address gives place to its parent. */
  close(entry: Entry, result?: unknown): void {
    if (entry.phase === 'leaving') return;
    if (entry === this.bottom) return this.goUp(entry);
    const isSeen = entry.phase !== 'loading' && !this.isCovered(entry);
    entry.phase = 'leaving';
    if (!isSeen) this.settle(entry);
    entry.answer(result);
  }

  countStep(): void {
    this.steps++;
  }

  /** Called when the entry's transition has ended. */
  settle(entry: Entry): void {
    if (entry.phase === 'leaving') this.above = this.above.filter((other) => other !== entry);
    else entry.phase = 'shown';
  }

  /** Slides the page out over its parent, as if that had been open all the time. */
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

  /** Waits briefly for the code, so that the page seldom slides in empty. */
  private async reveal(entry: Entry): Promise<void> {
    const code = preload(entry.View);
    if (code) await Promise.race([code, new Promise((resolve) => setTimeout(resolve, longestWait))]);
    runInAction(() => {
      if (entry.phase === 'loading') entry.phase = entry === this.bottom ? 'shown' : 'entering';
    });
  }
}
