import { compareStructural, computed, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Access } from '../api/access';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { readJsonPath } from '../json/read';
import { logLine } from '../log/logLine';
import { peoplePaths, statusCodes } from '../model/peoplePaths';
import { Turns } from '../turns';
import type { IdList } from './documents';
import type { Streams } from './eventStream';
import type { LiveSessions, LiveSession } from './liveSession';

const accessCountPause = 300_000;
/** How long the count of attention waits for the list of hidden objects, which don't count. */
const hiddenListLimit = 3_000;
const accessKinds = ['friends', 'technicians'] as const;

export interface AccountFeedServices {
  access: Access;
  newCabinet: Pick<NewCabinetClient, 'version' | 'v3Call'>;
  streams: Streams;
  live: LiveSessions;
  /** Objects that the user keeps out of the attention list. Observable. */
  hiddenObjects(): readonly number[];
  /** The count of attention that the last run ended with. */
  lastAttention?(): number;
  /** Guests get no requests for access. */
  isGuest?(): boolean;
  /** Signs the user out, since the cloud has ended the session. */
  sessionEnded(): void;
}

/** How many people have asked for access, by role. */
export interface AccessCounts {
  friends?: number;
  technicians?: number;
}

/** Follows the account itself: attention, requests for access, and the end of the session. */
export class AccountFeed {
  access: AccessCounts = {};
  /** Undefined until the cloud has sent it. */
  private totalAttention: number | undefined = undefined;
  /** The hidden objects that need attention. While they are unknown, the count would be too high. */
  private hiddenAttention: ReadonlySet<number> | undefined = undefined;
  private session: LiveSession | undefined = undefined;
  private accessCountedAt = -Infinity;
  private readonly turns: Turns;
  private unsubscribers: (() => void)[] = [];
  private readonly stopWatching: () => void;

  constructor(private readonly services: AccountFeedServices) {
    const { access } = services;
    this.turns = new Turns(() => access.epoch);
    makeObservable<AccountFeed, 'totalAttention' | 'hiddenAttention' | 'session'>(this, {
      access: observableRef,
      totalAttention: observableRef,
      hiddenAttention: observableRef,
      session: observableRef,
      attention: computed,
    });
    this.stopWatching = reaction(
      () => access.epoch,
      () => this.restart(),
      { fireImmediately: true },
    );
  }

  /**
   * How many objects need attention, without those that the user has hidden. Until that is known, the count of the last
   * run, so that the tab bar doesn't change under the user's finger.
   */
  get attention(): number {
    const { hiddenAttention, session, totalAttention } = this;
    const ids = this.services.hiddenObjects();
    if (totalAttention === undefined || (!hiddenAttention && ids.length)) return this.services.lastAttention?.() ?? 0;
    if (!hiddenAttention) return totalAttention;
    const hiddenCount = ids.filter((id) => hiddenAttention.has(id) || session?.listedAttention.has(id)).length;
    return Math.max(0, totalAttention - hiddenCount);
  }

  /** Counts the requests for access. A v4 server pushes them. */
  async refreshAccess(): Promise<void> {
    if (this.services.isGuest?.()) return;
    const turn = this.turns.next();
    this.accessCountedAt = Date.now();
    await Promise.all(
      accessKinds.map(async (kind) => {
        const path = peoplePaths[kind];
        try {
          const answer = await this.services.newCabinet.v3Call(path, 'GET', {
            statuses: statusCodes.incoming,
            page: 1,
            per_page: 1,
          });
          if (!turn.isOver) this.addAccessCounts({ [kind]: countOf(answer, kind) });
        } catch (failure) {
          // Counts again as soon as the stream has reconnected.
          this.accessCountedAt = -Infinity;
          logLine(`--sse-- ${path} was not counted: ${failure}`);
        }
      }),
    );
  }

  /** Called when the user has answered a request. `before` are the counts at that time; newer ones aren't changed. */
  async countAnswer(kind: keyof AccessCounts, before: AccessCounts): Promise<void> {
    const count = this.access[kind];
    if (this.access === before && count) runInAction(() => (this.access = { ...before, [kind]: count - 1 }));
    await this.refreshAccess();
  }

  close(): void {
    this.stopWatching();
    this.stop();
  }

  private stop() {
    for (const unsubscribe of this.unsubscribers) unsubscribe();
    this.unsubscribers = [];
  }

  private restart() {
    const { access, newCabinet } = this.services;
    this.stop();
    runInAction(() => {
      this.access = {};
      this.totalAttention = undefined;
      this.hiddenAttention = newCabinet.version === 'v4' ? undefined : new Set();
      this.session = undefined;
    });
    this.accessCountedAt = -Infinity;
    if (access.cabinet !== 'new' || !access.token) return;
    if (newCabinet.version === 'v4') this.followSession();
    else this.followStream();
  }

  private followStream() {
    const stream = this.services.streams.open('sse/users/sessions');
    this.unsubscribers.push(() => stream.stop());
    stream.follow({
      event: ({ type, data }) => {
        if (type === 'kill') return this.services.sessionEnded();
        if (type !== 'create' && type !== 'update') return;
        this.setTotal(readJsonPath(['attention'], parseCloudJson(data), 'number'));
        if (type === 'create' && Date.now() - this.accessCountedAt >= accessCountPause) void this.refreshAccess();
      },
    });
  }

  private followSession() {
    const session = this.services.live.session();
    runInAction(() => (this.session = session));
    this.unsubscribers.push(session.onEvent(({ type }) => type === 'kill' && this.services.sessionEnded()));
    this.followAttention(session);
    this.followAccess(session);
  }

  private followAttention(session: LiveSession) {
    const { account } = session;
    let hiddenList: IdList | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const setHidden = (ids: readonly number[]) => runInAction(() => (this.hiddenAttention = new Set(ids)));
    const readAttention = () => {
      this.setTotal(account.attention);
      if (hiddenList?.isLoaded) setHidden(hiddenList.ids);
      else timer ??= setTimeout(() => this.hiddenAttention ?? setHidden([]), hiddenListLimit);
    };
    this.unsubscribers.push(
      session.onEvent(readAttention),
      reaction(
        () => this.services.hiddenObjects(),
        (ids) => (hiddenList = session.listAttention(ids)),
        { fireImmediately: true, equals: compareStructural },
      ),
      () => clearTimeout(timer),
    );
    if (account.attention !== undefined) readAttention();
  }

  private followAccess(session: LiveSession) {
    const { account } = session;
    let lastCounts: JsonMap | undefined;
    const readAccess = () => {
      // Most events don't concern access, and the current counts may be newer.
      if (account.access === lastCounts) return;
      lastCounts = account.access;
      if (!Object.keys(lastCounts).length) runInAction(() => (this.access = {}));
      else if (!this.services.isGuest?.()) this.addAccessCounts(lastCounts);
    };
    this.unsubscribers.push(session.onEvent(readAccess));
    readAccess();
  }

  /** Keeps the last count if an event has none. The first event may leave out a count of zero. */
  private setTotal(value: Json = this.totalAttention ?? 0) {
    if (isCount(value)) runInAction(() => (this.totalAttention = value));
  }

  private addAccessCounts(counts: JsonMap) {
    const newCounts: AccessCounts = {};
    for (const kind of accessKinds) {
      const count = counts[kind];
      if (isCount(count)) newCounts[kind] = count;
    }
    if (Object.keys(newCounts).length) runInAction(() => (this.access = { ...this.access, ...newCounts }));
  }
}

const isCount = (value: Json | undefined): value is number => Number.isInteger(value) && Number(value) >= 0;

/** The number of pages is the number of people, since each page has one. */
function countOf(answer: JsonMap, kind: string): number {
  const people = answer[kind];
  const { length } = isJsonMap(people) ? Object.keys(people) : Array.isArray(people) ? people : [];
  return length && Math.max(length, readJsonPath(['pagination', 'pages', 'quantity'], answer, 'integer') ?? 0);
}
