import { makeAutoObservable } from 'mobx';
import { catalogLabel, type CatalogVersions } from '../../core/catalog/catalogVersions';
import { channelOf, type PublishedBuild } from '../../core/catalog/pointer';
import { Loading } from '../../core/loading';
import { logLine } from '../../core/log/logLine';

/** A schema to choose from: stored on the device, published by the channel, or both. */
export interface SchemaEntry {
  hash: string;
  label: string;
  builtAt?: Date;
  isStored: boolean;
  /** The channel's entry for the schema. */
  published?: PublishedBuild;
  /** Whether this app is new enough for it. */
  isUsable: boolean;
}

/** The schemas of the followed channel, as `SchemaChoicePage` lists them. */
export class SchemaList {
  /** The channel's builds, and whether this app can use them. */
  readonly history = new Loading(async () => {
    await this.catalogs.loadHistory();
    return Promise.all(
      this.catalogs.history.map(async (build) => ({ build, isUsable: await this.catalogs.suits(build) })),
    );
  });

  constructor(private readonly catalogs: CatalogVersions) {
    makeAutoObservable(this, { history: false });
  }

  open(): void {
    this.catalogs.loadLibrary().catch(logLine);
    void this.history.load();
  }

  /** The newest first; a build without a date counts as new. */
  get entries(): SchemaEntry[] {
    const { library, pointerAddress } = this.catalogs;
    const entries = new Map<string, SchemaEntry>();
    for (const [hash, catalog] of library) {
      const label = `${channelOf(pointerAddress)} · ${catalogLabel(catalog)}`;
      entries.set(hash, { hash, label, builtAt: catalog.revision.builtAt, isStored: true, isUsable: true });
    }
    for (const { build, isUsable } of this.history.value ?? []) {
      const { contentHash: hash, label, builtAt } = build;
      entries.set(hash, { hash, label, builtAt, isStored: library.has(hash), published: build, isUsable });
    }
    const time = ({ builtAt }: SchemaEntry) => builtAt?.getTime() ?? Date.now();
    return [...entries.values()].sort((one, other) => time(other) - time(one));
  }
}
