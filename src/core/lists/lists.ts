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
 * Creates the live lists of one sign-in; callers close them. Lists of only some pages are created there, from these
 * feeds, so that their code loads with them.
 */
export class Lists {
  readonly feeds: Feeds;
  /** How the user left the home's lists, as the queries of their addresses. */
  readonly lastQueries = new Map<ListKind, Readonly<Record<string, string>>>();
  /** Created by `listFilters` and `accountSystems`. */
  readonly filters = new Map<ListKind, FilterSource>();
  systems: AccountSystems | undefined = undefined;
  private readonly states = new Map<ListKind, SystemStates>();
  private readonly openLists = new Set<ObjectList | ObjectTree>();

  constructor(
    readonly streams: Streams,
    readonly services: FeedServices & { foreground?: Foreground },
  ) {
    this.feeds = new Feeds(streams, services);
  }

  /** The user's dashboard; the store opens its objects. */
  board(store: ObjectOpener): DashboardBoard {
    return new DashboardBoard(this.feeds, store);
  }

  objects(kind: ListKind, filters?: JsonMap): ObjectList {
    return this.register(new ObjectList(this.feeds, kind, filters));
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

  /** Shared by all lists of a kind until the sign-out. */
  systemStates(kind: ListKind): SystemStates {
    const states = this.states.get(kind) ?? new SystemStates(this.feeds, kind);
    this.states.set(kind, states);
    return states;
  }

  /** Reloads all devices and programmes on open pages. Resolves to the first failure. */
  async reloadOpened(): Promise<unknown> {
    const lists = [...this.openLists].filter((list) => !list.isClosed);
    await Promise.all(lists.map((list) => list.reload()));
    return lists.find((list) => list.failure)?.failure;
  }

  /** For `reloadOpened`. */
  register<T extends ObjectList | ObjectTree>(list: T): T {
    for (const other of this.openLists) if (other.isClosed) this.openLists.delete(other);
    this.openLists.add(list);
    return list;
  }
}
