import { makeObservable, observableRef, runInAction, when } from 'mobx';
import { FormatFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import type { EventStream, Streams } from '../realtime/eventStream';
import type { ApplyEvent, Feed, FeedSource } from './feeds';

/** A feed from a v3 server. Each load opens a stream of its own, which begins with a "create". */
export class StreamFeed implements Feed {
  private stream: EventStream | undefined;

  constructor(
    private readonly streams: Streams,
    private readonly newCabinet: Pick<NewCabinetClient, 'accountRequest'>,
    private readonly source: FeedSource,
    private readonly apply: ApplyEvent,
  ) {
    makeObservable<StreamFeed, 'stream'>(this, { stream: observableRef });
  }

  get isLost(): boolean {
    return this.stream?.isLost ?? false;
  }

  get hash(): string | undefined {
    return this.stream?.hash;
  }

  load(limit?: number): Promise<void> {
    this.close();
    const stream = this.streams.open(`sse/${pathOf(this.source)}`, { query: this.queryFor(limit) });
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

  /** The answer is empty: the children arrive on the stream. */
  async open(id: number): Promise<void> {
    const { stream, source } = this;
    if (!stream || !('domain' in source)) return;
    await when(() => stream.hash !== undefined || stream !== this.stream);
    if (stream !== this.stream) return;
    await this.newCabinet.accountRequest(`${source.domain}/hierarchy/add`, {
      method: 'PUT',
      params: { parent_id: String(id) },
      headers: { 'Subscription-Hash': stream.hash! },
      quiet: true,
    });
  }

  close(): void {
    this.stream?.stop();
    runInAction(() => (this.stream = undefined));
  }

  private queryFor(limit: number | undefined): JsonMap {
    const { query = {} } = this.source;
    if (limit === undefined) return query;
    return 'path' in this.source && this.source.path === 'objects/search'
      ? { ...query, size: limit }
      : { ...query, page: 1, per_page: limit };
  }
}

function pathOf(source: FeedSource): string {
  return 'path' in source ? source.path : `${source.domain}/${source.tree ? 'hierarchy' : 'list'}`;
}
