import { makeObservable, observableRef, runInAction } from 'mobx';
import { FormatFailure } from '../api/errors';
import { isJsonMap, type JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import type { EventStream, Streams } from '../realtime/eventStream';

/** The objects of one kind, in a row or as a tree, or a picture that has a path of its own, such as "widgets". */
export type FeedSource = { domain: string; query?: JsonMap; tree?: boolean } | { path: string; query?: JsonMap };

/** Takes an event: "create" brings the whole picture, the others change it. One event is one MobX action. */
export type ApplyEvent = (type: string, body: JsonMap) => void;

/** One picture of the cloud, kept current whatever the server speaks. */
export interface Feed {
  /** Whether there has been no connection for a minute. */
  readonly isLost: boolean;
  /**
   * Asks for the picture, or for so many rows of it. Ends once it is there, and fails with what came in its place;
   * the feed then goes on trying by itself.
   */
  load(limit?: number): Promise<void>;
  close(): void;
}

export class Feeds {
  constructor(private readonly streams: Streams) {}

  open(source: FeedSource, apply: ApplyEvent): Feed {
    const path = 'path' in source ? source.path : `${source.domain}/${source.tree ? 'hierarchy' : 'list'}`;
    return new StreamFeed(this.streams, `sse/${path}`, source.query ?? {}, apply);
  }
}

/** Each load is a subscription of its own, which begins with a "create". */
class StreamFeed implements Feed {
  private stream: EventStream | undefined;

  constructor(
    private readonly streams: Streams,
    private readonly path: string,
    private readonly query: JsonMap,
    private readonly apply: ApplyEvent,
  ) {
    makeObservable<StreamFeed, 'stream'>(this, { stream: observableRef });
  }

  get isLost(): boolean {
    return this.stream?.isLost ?? false;
  }

  load(limit?: number): Promise<void> {
    this.close();
    const query = limit === undefined ? this.query : { ...this.query, page: 1, per_page: limit };
    const stream = this.streams.open(this.path, { query });
    runInAction(() => (this.stream = stream));
    return new Promise((resolve, reject) => {
      stream.follow({
        event: ({ type, data }) => {
          if (!data || type === 'subscription-hash') return;
          try {
            const body = parseCloudJson(data);
            if (!isJsonMap(body)) throw new FormatFailure('Expected a JSON object in event');
            runInAction(() => this.apply(type, body));
            resolve();
          } catch (failure) {
            reject(failure);
            throw failure;
          }
        },
        failure: reject,
        end: resolve,
      });
    });
  }

  close(): void {
    this.stream?.stop();
  }
}
