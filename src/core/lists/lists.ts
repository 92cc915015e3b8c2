import type { Foreground } from '../api/foreground';
import type { JsonMap } from '../json/json';
import type { Streams } from '../realtime/eventStream';
import { DashboardBoard } from './dashboardBoard';
import { Feeds, type FeedServices } from './feeds';
import type { AccountSystems, FilterSource } from './filters';
import type { ObjectOpener } from './objectBoard';
import {
  AttentionObjects,
  CandidateList,
  type LightChoice,
  LightObjects,
  type ListKind,
  ObjectList,
} from './objectLists';
import type { ObjectTree } from './objectTree';
import { SystemStates } from './systemStates';

/**
 * Makes the live lists of one sign-in. Whoever asks for a list closes it. A list that only some pages show isn't made
 * here: its code comes with them, and they make it over these feeds.
 */
export class Lists {
  readonly feeds: Feeds;
  /** How the user has left the home's lists, as the queries of their addresses. */
  readonly left = new Map<ListKind, Readonly<Record<string, string>>>();
  /** What `listFilters` and `accountSystems` have made. */
  readonly filters = new Map<ListKind, FilterSource>();
  systems: AccountSystems | undefined = undefined;
  private readonly states = new Map<ListKind, SystemStates>();
  private readonly opened = new Set<ObjectList | ObjectTree>();

  constructor(
    readonly streams: Streams,
    readonly services: FeedServices & { foreground?: Foreground },
  ) {
    this.feeds = new Feeds(streams, services);
  }

  /** What the user has laid out; the store opens the objects on it. */
  board(store: ObjectOpener): DashboardBoard {
    return new DashboardBoard(this.feeds, store);
  }

  objects(kind: ListKind, filters?: JsonMap): ObjectList {
    return this.remember(new ObjectList(this.feeds, kind, filters));
  }

  candidates(kind: ListKind, filters: JsonMap): CandidateList {
    return new CandidateList(this.feeds, kind, filters);
  }

  attention(): AttentionObjects {
    return new AttentionObjects(this.feeds);
  }

  light(choice: LightChoice): LightObjects {
    return new LightObjects(this.feeds, choice);
  }

  /** One for all lists of a kind; it lives until the sign-out. */
  systemStates(kind: ListKind): SystemStates {
    const states = this.states.get(kind) ?? new SystemStates(this.feeds, kind);
    this.states.set(kind, states);
    return states;
  }

  /** Reloads all devices and programmes that pages show; gives the first failure. */
  async reloadOpened(): Promise<unknown> {
    const lists = [...this.opened].filter((list) => !list.isClosed);
    await Promise.all(lists.map((list) => list.reload()));
    return lists.find((list) => list.failure)?.failure;
  }

  /** For `reloadOpened`. */
  remember<T extends ObjectList | ObjectTree>(list: T): T {
    for (const other of this.opened) if (other.isClosed) this.opened.delete(other);
    this.opened.add(list);
    return list;
  }
}
