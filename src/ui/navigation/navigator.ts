import { compareStructural, makeAutoObservable, observableShallow, reaction, runInAction } from 'mobx';
import type { ComponentType } from 'react';
import type { Address } from '../../platform/address';
import type { BackControl } from '../../platform/back';
import { endTyping } from '../fields/isTyping';
import { Entry, type EntryOptions } from './entry';
import { preload } from './lazy';

/** The page that an address opens. */
export interface Route {
  /** An address with the current page's key only gives that page new props. */
  key: string;
  View: ComponentType<Record<string, unknown>>;
  props: object;
  /** The address that "Back" leads to; without one, "Back" leaves the app unless the page has a rule of its own. */
  parent?: string;
}

export function route<P extends object>(
  key: string,
  View: ComponentType<P>,
  props: NoInfer<P>,
  more: { parent?: string } = {},
): Route {
  return { key, View: View as Route['View'], props, ...more };
}

/** The parts of the app that the navigator depends on. MobX observes `redirect` and `session`. */
export interface NavigatorHost {
  routes(address: string): Route | undefined;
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

const homeAddress = '/main';
const maxCodeWait = 200;

/** The stack of open entries: the page of the address at the bottom, and above it all that code has opened. */
export class AppNavigator {
  address: string | undefined = undefined;
  /** Counts the changes of content within pages; see `useDoubleTapGuard`. */
  contentChanges = 0;
  /** The last tap, by which `DoubleTapShield` recognises the second tap of a double tap. */
  lastTap: { x: number; y: number; at: CSSNumberish | null } | undefined = undefined;
  private bottomEntry: Entry | undefined = undefined;
  private bottomKey = '';
  private upperEntries: Entry[] = [];
  private session = 0;
  private lastEntryId = 0;
  private host: NavigatorHost | undefined = undefined;

  constructor() {
    makeAutoObservable<AppNavigator, 'upperEntries' | 'bottomKey' | 'lastEntryId' | 'host'>(this, {
      lastTap: false,
      upperEntries: observableShallow,
      bottomKey: false,
      lastEntryId: false,
      host: false,
    });
  }

  /** Starts to open pages by address and to follow the session's redirects. Returns a function that stops it. */
  connect(host: NavigatorHost): () => void {
    this.host = host;
    const stopListening = host.back.listen(() => this.back());
    const stopShowing = reaction(
      () => this.shownAddress,
      (address) => address && host.address.show(address),
    );
    const stopFollowing = reaction(
      () => ({ session: host.session(), to: this.address && host.redirect(this.address) }),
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
    const { host } = this;
    if (!host) throw new Error(`Nothing leads to ${address} yet`);
    const target = host.redirect(address);
    const place = host.routes(target);
    if (!place) {
      if (address !== homeAddress) this.go(homeAddress);
      return;
    }
    this.session = host.session();
    this.address = target;
    const key = `${this.session} ${place.key}`;
    if (this.bottomEntry && this.bottomKey === key) {
      this.bottomEntry.props = place.props;
      this.bottomEntry.options = place;
    } else {
      this.bottomKey = key;
      this.bottomEntry = new Entry(++this.lastEntryId, 'page', place.View, place.props, place);
      void this.reveal(this.bottomEntry);
    }
    // Closed from the bottom up: covered entries go at once, and only visible ones are animated.
    for (const entry of this.upperEntries) {
      if (entry.options.stays || entry.phase === 'leaving') continue;
      entry.isReplaced = true;
      this.close(entry);
    }
  }

  /** Opens an address like `go`, unless the user stays because of unsaved changes on a page that this would close. */
  async leaveFor(address: string): Promise<void> {
    // The page of the same address stays open, with its changes.
    const closingEntries = this.entries.slice(address === this.address ? 1 : 0);
    // The user sees the top page, so the first question is about that one.
    for (const { confirmLeaving } of closingEntries.toReversed())
      if (confirmLeaving && !(await confirmLeaving())) return;
    this.go(address);
  }

  /** Stores the current page's state, such as its filters, in its address. The page gets no new props. */
  saveQuery(path: string, query: Readonly<Record<string, string>>): void {
    if (this.address?.split('?', 1)[0] !== path) return;
    const queryText = String(new URLSearchParams(query));
    this.address = queryText ? `${path}?${queryText}` : path;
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
    else this.host?.exit();
  }

  /** From the bottom up, including entries that are sliding out. */
  get entries(): Entry[] {
    return this.bottomEntry ? [this.bottomEntry, ...this.upperEntries] : this.upperEntries;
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
    return entry !== this.bottomEntry || entry.options.parent !== undefined;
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

  /** Closes an entry with its result. The page of an address gives place to its parent. */
  close(entry: Entry, result?: unknown): void {
    if (entry.phase === 'leaving') return;
    if (entry === this.bottomEntry) return this.goUp(entry);
    const isSeen = entry.phase !== 'loading' && !this.isCovered(entry);
    entry.phase = 'leaving';
    if (!isSeen) this.settle(entry);
    entry.resolveResult(result);
  }

  countContentChange(): void {
    this.contentChanges++;
  }

  /** Called when the entry's transition has ended. */
  settle(entry: Entry): void {
    if (entry.phase === 'leaving') this.upperEntries = this.upperEntries.filter((other) => other !== entry);
    else entry.phase = 'shown';
  }

  /** Slides the page out over its parent, as if that had been open all the time. */
  private goUp(page: Entry): void {
    if (page.options.parent === undefined) return;
    this.go(page.options.parent);
    if (this.bottomEntry === page) return;
    page.phase = 'leaving';
    this.upperEntries = [page, ...this.upperEntries];
  }

  private open<P extends object>(
    kind: Entry['kind'],
    View: ComponentType<P>,
    props: object,
    options: EntryOptions,
  ): Promise<ResultOf<P> | undefined> {
    return new Promise((resolve) => {
      const resolveResult = resolve as (result: unknown) => void;
      const entry = new Entry(++this.lastEntryId, kind, View as Entry['View'], props, options, resolveResult);
      runInAction(() => this.upperEntries.push(entry));
      void this.reveal(entry);
    });
  }

  /** Waits briefly for the code, so that the page seldom slides in empty. */
  private async reveal(entry: Entry): Promise<void> {
    const code = preload(entry.View);
    if (code) await Promise.race([code, new Promise((resolve) => setTimeout(resolve, maxCodeWait))]);
    runInAction(() => {
      if (entry.phase === 'loading') entry.phase = entry === this.bottomEntry ? 'shown' : 'entering';
    });
  }
}
