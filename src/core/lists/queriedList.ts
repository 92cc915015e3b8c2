import { makeObservable, observableRef, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { PagedList } from './pagedList';

export type PageRequest = (params: JsonMap) => Promise<JsonMap>;

/** A paged list whose query can change. */
export abstract class QueriedList<Query extends object, T> extends PagedList<T> {
  constructor(
    public query: Query,
    foreground?: Foreground,
  ) {
    super(foreground);
    makeObservable(this, { query: observableRef });
  }

  /** Changes the given parts of the query, and loads again. The old items disappear at once. */
  setQuery(changes: Partial<Query>): Promise<void> {
    runInAction(() => {
      this.query = { ...this.query, ...changes };
      this.items = [];
      this.isLoaded = this.hasMore = false;
    });
    return this.refresh();
  }

  /**
   * Loads the first page again; the current items stay until then. `changes` renew parts of the query that depend on the
   * time, such as a period that ends now.
   */
  refreshWith(changes: Partial<Query>): Promise<void> {
    runInAction(() => (this.query = { ...this.query, ...changes }));
    return this.refresh();
  }

  /** Like `refreshWith`, for a list that is visible again. */
  override renew(changes: Partial<Query> = {}): void {
    if (this.isAtRest) void this.refreshWith(changes);
  }
}

/** Some answers have their whole content in one member. */
export const contentOf = (answer: JsonMap): JsonMap => readJsonPath(['content'], answer, 'map') ?? answer;

/** An empty page is the last one. If the cloud doesn't count the pages, so is one that isn't full. */
export function hasNextPage(answer: JsonMap, page: number, count: number, fullCount: number): boolean {
  const pages = readJsonPath(['pagination', 'pages'], answer, 'map');
  const total = readJsonPath(['quantity'], pages, 'integer') ?? readJsonPath(['count'], pages, 'integer');
  if (!count || total === undefined) return count >= fullCount;
  return (readJsonPath(['current'], pages, 'integer') ?? page) < total;
}
