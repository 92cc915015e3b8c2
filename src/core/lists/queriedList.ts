import { computed, type IObservableValue, makeObservable, observable, runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { type Page, PagedList, type PageStart } from './pagedList';

export type PageRequest = (params: JsonMap) => Promise<JsonMap>;

/** A paged list whose question can change. */
export class QueriedList<Query extends object, T> extends PagedList<T> {
  private readonly question: IObservableValue<Query>;

  constructor(load: (query: Query, from: PageStart) => Promise<Page<T>>, query: Query, foreground?: Foreground) {
    const question = observable.box(query, { deep: false });
    super((from) => load(question.get(), from), foreground);
    this.question = question;
    makeObservable(this, { query: computed });
  }

  get query(): Query {
    return this.question.get();
  }

  /** Changes the parts that are given, and asks anew. What answered the question before goes at once. */
  setQuery(changes: Partial<Query>): Promise<void> {
    runInAction(() => {
      this.question.set({ ...this.query, ...changes });
      this.items = [];
      this.isLoaded = this.hasMore = false;
    });
    return this.refresh();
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
