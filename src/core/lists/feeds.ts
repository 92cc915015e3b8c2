import type { NewCabinetClient } from '../api/newCabinet';
import type { JsonMap } from '../json/json';
import type { TypeRules } from '../objects/storedObject';
import type { ListRequest } from '../realtime/documents';
import type { Streams } from '../realtime/eventStream';
import { cardFields, type LiveSessions } from '../realtime/liveSession';
import { AnswerFeed } from './answerFeed';
import { AttentionFeed } from './attentionFeed';
import { HealthFeed } from './healthFeed';
import { isWanted, toListRequest } from './listRequest';
import { RecordFeed } from './recordFeed';
import { RowFeed } from './rowFeed';
import { StreamFeed } from './streamFeed';
import { TreeFeed } from './treeFeed';

/**
 * The contents of a feed: the objects of one kind, as a list or a tree, or a snapshot with a path of its own, such as
 * "widgets". With `once`, the objects are only up to date when they are loaded.
 */
export type FeedSource =
  | { domain: 'devices' | 'programs'; query?: JsonMap; tree?: boolean; once?: boolean }
  | { path: string; query?: JsonMap };

/**
 * Applies an event: "create" has the whole snapshot, "running" all running commands, the others have changes. Each
 * event is one MobX action.
 */
export type ApplyEvent = (type: string, body: JsonMap) => void;

/** A snapshot of the cloud's data, kept current. */
export interface Feed {
  /** Whether the data may be old: no connection for a minute or, without a stream, a failed last request. */
  readonly isLost: boolean;
  /** The id of the subscription, for the few requests that extend a v3 stream. */
  readonly hash: string | undefined;
  /**
   * Requests the snapshot, or `limit` rows of it. Resolves once it has arrived, and rejects if it doesn't; the feed
   * then keeps trying by itself.
   */
  load(limit?: number): Promise<void>;
  /** For a tree: loads the objects directly below another one, as an "add" or as entries of an "update". */
  open(id: number): Promise<void>;
  close(): void;
}

/** The services of feeds, besides the streams. */
export interface FeedServices {
  live: LiveSessions;
  newCabinet: NewCabinetClient;
  rules: Pick<TypeRules, 'measuredObjects'>;
}

/** Lists that have a path of their own only on v3 servers; on v4 they are ordinary lists of objects. */
const objectLists: Record<string, { domain: string; query?: JsonMap; ListFeed: typeof RowFeed }> = {
  'objects/list/light': { domain: 'all', ListFeed: RowFeed },
  'objects/search': { domain: 'all', ListFeed: RowFeed },
  'objects/attention': { domain: 'all', query: { attention: true }, ListFeed: AttentionFeed },
  'devices/power-network': { domain: 'devices', ListFeed: HealthFeed },
};

export class Feeds {
  constructor(
    private readonly streams: Streams,
    private readonly services: FeedServices,
  ) {}

  open(source: FeedSource, apply: ApplyEvent): Feed {
    return this.services.newCabinet.version === 'v3' ? this.openV3(source, apply) : this.openV4(source, apply);
  }

  private openV3(source: FeedSource, apply: ApplyEvent): Feed {
    const { newCabinet } = this.services;
    // The only list without a stream.
    if ('path' in source && source.path === 'objects/attention')
      return new AnswerFeed(() => newCabinet.v3Call(source.path, 'GET', source.query), apply);
    return new StreamFeed(this.streams, newCabinet, source, apply);
  }

  private openV4(source: FeedSource, apply: ApplyEvent): Feed {
    const { live, rules } = this.services;
    if ('domain' in source) {
      const request = toListRequest(source.domain, source.query ?? {});
      if (source.once) return this.openAnswer(request, apply);
      return source.tree ? new TreeFeed(live.session(), request, apply) : new RowFeed(live.session(), request, apply);
    }
    const path = source.path.replace(/\/$/, '');
    const objectList = objectLists[path];
    if (!objectList) return new RecordFeed(live.session(), path, source.query ?? {}, rules, apply);
    const { domain, query, ListFeed } = objectList;
    const request = toListRequest(domain, { ...query, ...source.query });
    return new ListFeed(live.session(), request, apply);
  }

  private openAnswer({ domain, filter }: ListRequest, apply: ApplyEvent): Feed {
    const params = { filter: { domain, ...filter }, fields: [...cardFields] };
    const fetchObjects = () => this.services.newCabinet.accountRequest('objects/query', { params, quiet: true });
    return new AnswerFeed(fetchObjects, apply, (object) => isWanted(object, filter));
  }
}
