import { compareStructural, computed, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Access } from '../api/access';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { readJsonPath } from '../json/read';
import { logLine } from '../log/logLine';
import { peoplePaths } from '../model/peoplePaths';
import { Turns } from '../turns';
import type { IdList } from './documents';
import type { Streams } from './eventStream';
import type { Live, LiveSession } from './liveSession';

const accessPause = 300_000;
const hiddenPatience = 3_000;

export interface AccountFeedServices {
  access: Access;
  newCabinet: Pick<NewCabinetClient, 'version' | 'v3Call'>;
  streams: Streams;
  live: Live;
  /** Objects that the user keeps out of the attention list. Observable. */
  hiddenObjects(): readonly number[];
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
  private total = 0;
  /** The hidden objects that need attention. While they are unknown, the count would be too high. */
  private hidden: ReadonlySet<number> | undefined = undefined;
  private session: LiveSession | undefined = undefined;
  private accessAskedAt = -Infinity;
  private readonly turns: Turns;
  private endings: (() => void)[] = [];
  private readonly unwatch: () => void;

  constructor(private readonly services: AccountFeedServices) {
    const { access } = services;
    this.turns = new Turns(() => access.epoch);
    makeObservable<AccountFeed, 'total' | 'hidden' | 'session'>(this, {
      access: observableRef,
      total: observableRef,
      hidden: observableRef,
      session: observableRef,
      attention: computed,
    });
    this.unwatch = reaction(
      () => access.epoch,
      () => this.restart(),
      { fireImmediately: true },
    );
  }

  /** How many objects need attention, without those that the user has hidden. */
  get attention(): number {
    const { hidden, session, total } = this;
    const ids = this.services.hiddenObjects();
    if (!hidden) return ids.length ? 0 : total;
    return Math.max(0, total - ids.filter((id) => hidden.has(id) || session?.listedAttention.has(id)).length);
  }

  /** Counts the requests for access. A v4 server pushes them. */
  async refreshAccess(): Promise<void> {
    if (this.services.isGuest?.()) return;
    const turn = this.turns.next();
    this.accessAskedAt = Date.now();
    await Promise.all(
      (['friends', 'technicians'] as const).map(async (kind) => {
        const path = peoplePaths[kind];
        try {
          const answer = await this.services.newCabinet.v3Call(path, 'GET', { statuses: 0, page: 1, per_page: 1 });
          if (!turn.isOver) this.takeAccess({ [kind]: countOf(answer, kind) });
        } catch (failure) {
          logLine(`--sse-- ${path} was not counted: ${failure}`);
        }
      }),
    );
  }

  /** Called when the user has answered a request. `before` are the counts at that time; newer ones aren't changed. */
  async noteAnswer(kind: keyof AccessCounts, before: AccessCounts): Promise<void> {
    const count = this.access[kind];
    if (this.access === before && count) runInAction(() => (this.access = { ...before, [kind]: count - 1 }));
    await this.refreshAccess();
  }

  close(): void {
    this.unwatch();
    this.stop();
  }

  private stop() {
    for (const end of this.endings) end();
    this.endings = [];
  }

  private restart() {
    const { access, newCabinet } = this.services;
    this.stop();
    runInAction(() => {
      this.access = {};
      this.total = 0;
      this.hidden = newCabinet.version === 'v4' ? undefined : new Set();
      this.session = undefined;
    });
    this.accessAskedAt = -Infinity;
    if (access.cabinet !== 'new' || !access.token) return;
    if (newCabinet.version === 'v4') this.followSession();
    else this.followStream();
  }

  private followStream() {
    const stream = this.services.streams.open('sse/users/sessions');
    this.endings.push(() => stream.stop());
    stream.follow({
      event: ({ type, data }) => {
        if (type === 'kill') return this.services.sessionEnded();
        if (type !== 'create' && type !== 'update') return;
        this.takeTotal(readJsonPath(['attention'], parseCloudJson(data), 'number'));
        if (type === 'create' && Date.now() - this.accessAskedAt >= accessPause) void this.refreshAccess();
      },
    });
  }

  private followSession() {
    const session = this.services.live.session();
    runInAction(() => (this.session = session));
    this.endings.push(session.onEvent(({ type }) => type === 'kill' && this.services.sessionEnded()));
    this.followAttention(session);
    this.followAccess(session);
  }

  private followAttention(session: LiveSession) {
    const { account } = session;
    let list: IdList | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const know = (ids: readonly number[]) => runInAction(() => (this.hidden = new Set(ids)));
    const read = () => {
      this.takeTotal(account.attention);
      if (list?.isLoaded) know(list.ids);
      else if (account.attention !== undefined) timer ??= setTimeout(() => this.hidden ?? know([]), hiddenPatience);
    };
    this.endings.push(
      session.onEvent(read),
      reaction(
        () => this.services.hiddenObjects(),
        (ids) => (list = session.listAttention(ids)),
        { fireImmediately: true, equals: compareStructural },
      ),
      () => clearTimeout(timer),
    );
    read();
  }

  private followAccess(session: LiveSession) {
    const { account } = session;
    let told: JsonMap | undefined;
    const read = () => {
      // Most events don't concern access, and the current counts may be newer.
      if (account.access === told) return;
      told = account.access;
      if (!Object.keys(told).length) runInAction(() => (this.access = {}));
      else if (!this.services.isGuest?.()) this.takeAccess(told);
    };
    this.endings.push(session.onEvent(read));
    read();
  }

  private takeTotal(value: Json | undefined) {
    if (isCount(value)) runInAction(() => (this.total = value));
  }

  private takeAccess(counts: Json | undefined) {
    const known = (['friends', 'technicians'] as const).filter((kind) =>
      isCount(readJsonPath([kind], counts, 'number')),
    );
    const news = Object.fromEntries(known.map((kind) => [kind, (counts as JsonMap)[kind]]));
    if (known.length) runInAction(() => (this.access = { ...this.access, ...news }));
  }
}

const isCount = (value: Json | undefined): value is number => Number.isInteger(value) && Number(value) >= 0;

/** The number of pages is the number of people, since each page has one. */
function countOf(answer: JsonMap, kind: string): number {
  const people = answer[kind];
  const { length } = isJsonMap(people) ? Object.keys(people) : Array.isArray(people) ? people : [];
  return length && Math.max(length, readJsonPath(['pagination', 'pages', 'quantity'], answer, 'integer') ?? 0);
}
