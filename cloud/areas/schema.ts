import { createHash } from 'node:crypto';
import text from '../../assets/schema/catalog.json?raw';
import type { JsonMap } from '../../src/core/json/json';
import type { Cloud } from '../cloud';
import { getOrCreate } from '../getOrCreate';

type Channel = 'stable' | 'dev';

/** The published catalogs of each channel, newest first. The first one published is the built-in catalog. */
class SchemaStore {
  private readonly documents = new Map<string, string>();
  private readonly builds: Record<Channel, JsonMap[]> = { stable: [], dev: [] };

  constructor() {
    for (const channel of ['stable', 'dev'] as const) this.publish(channel);
  }

  /**
   * Publishes a changed copy of the built-in catalog.
   * @param overrides other data than the catalog's own in "latest.json", such as its "size", "sha256" or "minAppVersion"
   */
  publish(channel: Channel, change: (document: JsonMap) => void = () => {}, overrides: JsonMap = {}) {
    const document = JSON.parse(text) as JsonMap;
    const revision = document.revision as JsonMap;
    const { length } = this.builds[channel];
    if (length) {
      const builtAt = new Date(Date.parse(String(revision.builtAt)) + length * 60_000).toISOString();
      document.revision = { ...revision, contentHash: `${revision.contentHash}-${length}`, builtAt };
    }
    change(document);
    const content = JSON.stringify(document);
    const { contentHash } = document.revision as JsonMap;
    const name = `${contentHash}.json`;
    this.documents.set(`${channel}/${name}`, content);

    this.builds[channel].unshift({
      contentHash: contentHash!,
      catalog: name,
      sha256: createHash('sha256').update(content).digest('hex'),
      size: Buffer.byteLength(content),
      revision: document.revision!,
      ...overrides,
    });
  }

  read(channel: string, name: string): string | undefined {
    const builds = this.builds[channel as Channel] ?? [];
    if (name === 'latest.json') return JSON.stringify({ format: 1, ...builds[0], fallbacks: builds.slice(1) });
    if (name === 'history.json') return JSON.stringify({ format: 1, builds });
    return this.documents.get(`${channel}/${name}`);
  }
}

const stores = new WeakMap<Cloud, SchemaStore>();

/** The store in which tests publish catalogs. */
export const schemasOf = (cloud: Cloud) => getOrCreate(stores, cloud, () => new SchemaStore());

/** Serves the published catalogs to the app. */
export function schema(cloud: Cloud) {
  cloud.file('mobile-schema/:channel/v1/:name', ({ names: { channel = '', name = '' } }) => {
    const content = schemasOf(cloud).read(channel, name);
    return new Response(content ?? 'Not found', {
      status: content === undefined ? 404 : 200,
      headers: { 'content-type': 'application/json' },
    });
  });
}
