import { makeObservable, observableRef, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { PagedList } from './pagedList';

export type PageRequest = (params: JsonMap) => Promise<JsonMap>;

/** A paged list whose question can change. */
export abstract class QueriedList<Query extends object, T> extends PagedList<T> {
  constructor(
    public query: Query,
    foreground?: Foreground,
  ) {
    super(foreground);
    makeObservable(this, { query: observableRef });
  }

  /** Changes the parts that are given, and asks anew. What answered the question before goes at once. */
  setQuery(changes: Partial<Query>): Promise<void> {
    runInAction(() => {
      this.query = { ...this.query, ...changes };
      this.items = [];
      this.isLoaded = this.hasMore = false;
    });
    return this.refresh();
  }

  /** With changes for what time has changed, such as a period that ends now. */
  override renew(changes: Partial<Query> = {}): void {
    if (this.isAtRest) runInAction(() => (this.query = { ...this.query, ...changes }));
    super.renew();
  }
}

/** Some answers hold everything in one member. */
export const contentOf = (answer: JsonMap): JsonMap => readJsonPath(['content'], answer, 'map') ?? answer;

/** An empty page ends a list; where the cloud doesn't count the pages, one that isn't full does. */
export function hasNextPage(answer: JsonMap, page: number, count: number, fullCount: number): boolean {
  const pages = readJsonPath(['pagination', 'pages'], answer, 'map');
  const total = readJsonPath(['quantity'], pages, 'integer') ?? readJsonPath(['count'], pages, 'integer');
  if (!count || total === undefined) return count >= fullCount;
  return (readJsonPath(['current'], pages, 'integer') ?? page) < total;
}
