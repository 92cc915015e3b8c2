import type { JsonMap } from '../src/core/json/json';
import { parseCloudJson } from '../src/core/json/order';
import { createCloud } from './createCloud';

/** A cloud for tests, with a client that is signed in to one of its servers. */
export function makeClient(server: 'my' | 'box', fixtures: readonly string[] = []) {
  const cloud = createCloud(fixtures);
  const token = cloud.signIn('ann@home.test', 'new');
  const version = server === 'box' ? 'v3' : 'v4';
  const request = (method: string, path: string, body?: JsonMap, headers: Record<string, string> = {}) =>
    cloud.fetch(
      new Request(`http://${server}.home.test/api/${version}/${path}`, {
        method,
        headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json', ...headers },
        body: body && JSON.stringify(body),
      }),
    );
  const follow = async (path: string, headers?: Record<string, string>) =>
    new EventReader(await request('GET', path, undefined, headers));
  return { cloud, home: cloud.accounts[0]!.home, token, request, follow };
}

export interface ReadEvent {
  id?: string;
  type: string;
  body: JsonMap;
}

/** Reads a stream event by event. */
export class EventReader {
  private readonly reader: ReadableStreamDefaultReader<string>;
  text = '';

  constructor(readonly response: Response) {
    this.reader = response.body!.pipeThrough(new TextDecoderStream()).getReader();
  }

  /** Returns undefined at the end of the stream. */
  async next(): Promise<ReadEvent | undefined> {
    for (;;) {
      const match = /^(?:id: (.*)\n)?event: (.*)\ndata: (.*)\n\n/.exec(this.text);
      if (match) {
        this.text = this.text.slice(match[0].length);
        const [, id, type = '', data = ''] = match;
        return {
          id,
          type,
          body: (type === 'subscription-hash' ? { hash: data } : parseCloudJson(data || '{}')) as JsonMap,
        };
      }
      const { done, value } = await this.reader.read();
      if (done) return undefined;
      this.text += value;
    }
  }

  close(): Promise<void> {
    return this.reader.cancel();
  }
}
