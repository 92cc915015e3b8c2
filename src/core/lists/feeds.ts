import type { NewCabinetClient } from '../api/newCabinet';
import type { JsonMap } from '../json/json';
import type { TypeRules } from '../objects/storedObject';
import type { Streams } from '../realtime/eventStream';
import type { Live } from '../realtime/liveSession';
import { toListRequest } from './listRequest';
import { PictureFeed } from './pictureFeed';
import { RowFeed } from './rowFeed';
import { StreamFeed } from './streamFeed';

/** The objects of one kind, in a row or as a tree, or a picture that has a path of its own, such as "widgets". */
export type FeedSource =
  | { domain: 'devices' | 'programs'; query?: JsonMap; tree?: boolean }
  | { path: string; query?: JsonMap };

/** Takes an event: "create" brings the whole picture, the others change it. One event is one MobX action. */
export type ApplyEvent = (type: string, body: JsonMap) => void;

/** One picture of the cloud, kept current whatever the server speaks. */
export interface Feed {
  /** Whether there has been no connection for a minute. */
  readonly isLost: boolean;
  /** Names the subscription in the few requests that add to a v3 stream. */
  readonly hash: string | undefined;
  /**
   * Asks for the picture, or for so many rows of it. Ends once it is there, and fails with what came in its place;
   * the feed then goes on trying by itself.
   */
  load(limit?: number): Promise<void>;
  /** Of a tree: brings what lies directly below an object, as an "add" or as entries of an "update". */
  open(id: number): Promise<void>;
  close(): void;
}

/** What feeds need beside the streams. */
export interface FeedServices {
  live: Live;
  newCabinet: NewCabinetClient;
  rules: Pick<TypeRules, 'measuredObjects'>;
}

/** Lists of objects that have a stream of their own on v3 servers only. */
const plainLists: Record<string, string> = {
  'objects/list/light': 'all',
  'objects/search': 'all',
  'devices/power-network': 'devices',
};

export class Feeds {
  constructor(
    private readonly streams: Streams,
    private readonly services?: FeedServices,
  ) {}

  open(source: FeedSource, apply: ApplyEvent): Feed {
    const { streams, services } = this;
    if (services?.newCabinet.version !== 'v4') return new StreamFeed(streams, source, apply, services?.newCabinet);
    const { query = {} } = source;
    const session = services.live.session();
    if ('domain' in source) return new RowFeed(session, toListRequest(source.domain, query), apply, source.tree);
    const domain = plainLists[source.path];
    return domain
      ? new RowFeed(session, toListRequest(domain, query), apply)
      : new PictureFeed(session, source.path.replace(/\/$/, ''), query, services.rules, apply);
  }
}
