import type { Foreground } from '../api/foreground';
import type { Streams } from '../realtime/eventStream';
import { Feeds, type FeedServices } from './feeds';
import type { AccountSystems, FilterSource } from './filters';
import type { ListKind, ObjectList } from './objectLists';
import type { ObjectTree } from './objectTree';
import { SystemStates } from './systemStates';

/** A page with devices or programmes. Its list is replaced when the user switches between list and tree. */
interface ListPage {
  readonly source: ObjectList | ObjectTree;
}

/** The state that the live lists of one sign-in share. Pages create their lists from `feeds`, and close them. */
export class Lists {
  readonly feeds: Feeds;
  /** How the user left the home's lists, as the queries of their addresses. */
  readonly lastQueries = new Map<ListKind, Readonly<Record<string, string>>>();
  /** Created by `listFilters`, whose code is lazy-loaded. */
  readonly filters = new Map<ListKind, FilterSource>();
  /** Created by `accountSystems`, like the filters. */
  systems: AccountSystems | undefined = undefined;
  private readonly systemStatesByKind = new Map<ListKind, SystemStates>();
  private readonly openPages = new Set<ListPage>();

  constructor(
    readonly streams: Streams,
    readonly services: FeedServices & { foreground?: Foreground },
  ) {
    this.feeds = new Feeds(streams, services);
  }

  /** Shared by all lists of a kind until the sign-out. */
  systemStates(kind: ListKind): SystemStates {
    const states = this.systemStatesByKind.get(kind) ?? new SystemStates(this.feeds, kind);
    this.systemStatesByKind.set(kind, states);
    return states;
  }

  /** Has `reloadOpened` reload the list of a page, until the returned function is called. */
  addOpenPage(page: ListPage): () => void {
    this.openPages.add(page);
    return () => this.openPages.delete(page);
  }

  /** Reloads all devices and programmes on open pages. Resolves to the first failure. */
  async reloadOpened(): Promise<unknown> {
    const lists = Array.from(this.openPages, (page) => page.source);
    await Promise.all(lists.map((list) => list.reload()));
    return lists.find((list) => list.failure)?.failure;
  }
}
