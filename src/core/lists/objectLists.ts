import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds, FeedSource } from './feeds';
import { ListedObjects } from './listedObjects';
import { LiveList } from './liveList';

export type ListKind = 'devices' | 'programs';

/** The account's devices or programmes, page by page. */
export class ObjectList extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();

  constructor(
    feeds: Feeds,
    readonly kind: ListKind,
    filters?: JsonMap,
  ) {
    super(feeds, { filters });
  }

  /** Deleted objects go at once, with all below them. */
  drop(ids: readonly number[]): void {
    this.objects.drop(ids);
    this.publish(this.objects.all);
  }

  protected source(query: JsonMap): FeedSource {
    return { domain: this.kind, query };
  }

  protected apply(type: string, body: JsonMap): void {
    if (!this.objects.apply(type, body)) return;
    const items = this.objects.all;
    const isLonger = type === 'create' ? items.length >= this.limit : this.hasMore;
    this.publish(items, hasMorePages(body) ?? isLonger);
  }
}

function hasMorePages(body: JsonMap): boolean | undefined {
  const pages = readJsonPath(['pagination', 'pages'], body, 'map');
  const current = readJsonPath(['current'], pages, 'integer');
  const count = readJsonPath(['quantity'], pages, 'integer') ?? readJsonPath(['count'], pages, 'integer');
  return current === undefined || count === undefined ? undefined : current < count;
}
