import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Http } from '../../platform/http';
import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type Json } from '../json/json';
import { logLine } from '../log/logLine';
import { Turns } from '../turns';
import { type Catalog, currentCatalog, runCatalog } from './catalog';
import { type CatalogStore, hashOf } from './catalogStore';
import { checkCatalog, readCatalog } from './parseCatalog';
import {
  type CatalogBuild,
  type Channel,
  channelOf,
  channels,
  pointerOf,
  type PublishedBuild,
  revisionLabel,
  suitsApp,
} from './pointer';

export interface CatalogServices {
  http: Http;
  preferences: Preferences;
  store: CatalogStore;
  readBuiltIn(): Promise<string>;
  /** Undefined if the version is unknown. */
  readAppVersion(): Promise<string | undefined>;
}

/** A catalog and the pointer from which it was downloaded. The built-in one has no pointer. */
export interface CatalogVersion {
  catalog: Catalog;
  pointer?: string;
}

/** The result of a check for a newer build, which takes effect at the next start. */
export interface CatalogCheck {
  status: 'staged' | 'upToDate' | 'downloaded' | 'failed' | 'appUpdateRequired';
  error?: unknown;
  /** The app version that the newest build needs, if this app is too old for it. */
  requiredVersion?: string;
}

/** Lazy-loaded, since the first page doesn't need it. */
const downloads = () => import('./download');

const choiceKey = 'schema.selection.front1';
const checkedKey = 'schema.checked';

const log = (message: string) => logLine(`[schema] ${message}`);
const kindOf = (error: unknown) => (error instanceof Error ? error.name : typeof error);

export function catalogLabel({ revision }: Catalog): string {
  return revisionLabel(revision.channel, revision.ref, revision.commit);
}

/** Manages the built-in, stored and downloaded catalogs: which one runs now, and which one after a restart. */
export class CatalogVersions {
  /**
   * "auto" follows the channel, "bundled" keeps the built-in catalog. Other values are content hashes of stored
   * catalogs.
   */
  selection = 'auto';
  /** The pointer of the followed channel. */
  pointerAddress?: string;
  /** The channel that the user has chosen. */
  chosenChannel?: Channel;
  builtIn?: Catalog;
  active?: CatalogVersion;
  pending?: CatalogVersion;
  /** The stored catalogs that this app supports, by content hash. Filled by `loadLibrary`. */
  library: ReadonlyMap<string, Catalog> = new Map();
  /** The builds that the channel has published. Filled by `loadHistory`. */
  history: readonly PublishedBuild[] = [];
  private readonly parsed = new Map<string, Catalog>();
  private starting?: Promise<void>;
  private checking?: Promise<CatalogCheck>;
  private versionRead?: Promise<string | undefined>;
  private readonly choices = new Turns();

  constructor(private readonly services: CatalogServices) {
    makeAutoObservable<this, 'services' | 'parsed' | 'starting' | 'checking' | 'versionRead' | 'choices'>(this, {
      builtIn: observableRef,
      active: observableRef,
      pending: observableRef,
      library: observableRef,
      history: observableRef,
      current: false,
      services: false,
      parsed: false,
      starting: false,
      checking: false,
      versionRead: false,
      choices: false,
    });
  }

  get current(): Catalog {
    return currentCatalog();
  }

  /** Whether another catalog will run after a restart. */
  get hasPendingChange(): boolean {
    const { active, pending } = this;
    if (!active || !pending || pending === active) return false;
    const hash = pending.catalog.revision.contentHash;
    const isSame = hash ? hash === active.catalog.revision.contentHash : pending.catalog === active.catalog;
    return !isSame || pending.pointer !== active.pointer;
  }

  /** Chooses the running catalog, once. The pointer is the default of the account's server. */
  start(pointer: string): Promise<void> {
    return (this.starting ??= this.chooseCatalog(pointer));
  }

  private async chooseCatalog(defaultPointer: string): Promise<void> {
    const { channel, selection } = await this.readChoice();
    const pointer = channel ? pointerOf(channel) : defaultPointer;
    const builtIn = readCatalog(await this.services.readBuiltIn());
    runInAction(() => Object.assign(this, { builtIn, pointerAddress: pointer, selection, chosenChannel: channel }));
    const storedVersion = await this.storedChoice();
    const active = storedVersion ?? { catalog: builtIn };
    runCatalog(active.catalog, builtIn);
    runInAction(() => {
      this.active = this.pending = active;
      if (!storedVersion && selection !== 'auto') this.selection = 'bundled';
    });
    if (this.selection !== selection) await this.writeChoice('bundled').catch(logLine);
    log(`Active ${catalogLabel(active.catalog)} (${pointer})`);
  }

  /** Looks for a newer build, unless the user has pinned one. */
  async checkForUpdate(): Promise<void> {
    if (this.selection === 'auto' && this.pointerAddress) await this.check(this.pointerAddress);
  }

  /** Asks the channel for its current build and stores a newer one for the next start. Never rejects. */
  check(pointer: string): Promise<CatalogCheck> {
    this.checking ??= this.checkChannel(pointer).finally(() => {
      this.checking = undefined;
    });
    return this.checking;
  }

  private async checkChannel(pointer: string): Promise<CatalogCheck> {
    try {
      const { readPointer } = await downloads();
      const builds = await readPointer(this.services.http, pointer);
      const newest = builds[0]!;
      const appVersion = await this.appVersion();
      const build = builds.find(({ minAppVersion }) => suitsApp(minAppVersion, appVersion));
      if (!build) {
        log(`${newest.contentHash} needs app ${newest.minAppVersion}; active catalog retained`);
        return { status: 'appUpdateRequired', requiredVersion: newest.minAppVersion };
      }
      const status = await this.storeBuild(pointer, build);
      return { status, requiredVersion: build === newest ? undefined : newest.minAppVersion };
    } catch (error) {
      log(`Update unavailable; active catalog retained (${kindOf(error)})`);
      return { status: 'failed', error };
    }
  }

  /** Stores a build and makes it the next start's catalog, unless the user has pinned another one. */
  private async storeBuild(pointer: string, build: CatalogBuild): Promise<CatalogCheck['status']> {
    const isPinned = this.selection !== 'auto';
    let storedText: string | undefined;
    // The user may have switched to another channel since the check began.
    if (pointer === this.pointerAddress) {
      storedText = (await this.findStored(pointer, build.contentHash))?.text;
      if (storedText && isPinned) return 'downloaded';
      if (this.hasPendingChange && this.pending?.catalog.revision.contentHash === build.contentHash) return 'staged';
      // If the channel has gone back to the running build, that one replaces the pending one.
      if (this.isRunning(pointer, build) && (isPinned || !this.hasPendingChange)) {
        log(`Up to date ${catalogLabel(this.current)}`);
        return 'upToDate';
      }
    }
    await this.makeCurrent(pointer, storedText ?? (await this.download(pointer, build)));
    if (this.selection !== 'auto') return 'downloaded';
    return pointer !== this.pointerAddress || this.hasPendingChange ? 'staged' : 'upToDate';
  }

  /** Whether the running catalog is a channel's build. The built-in one counts too, unless another one is pending. */
  private isRunning(pointer: string, { contentHash }: CatalogBuild): boolean {
    const { active } = this;
    if (active?.catalog.revision.contentHash !== contentHash) return false;
    return active.pointer ? active.pointer === pointer && !this.isRetired(active) : !this.hasPendingChange;
  }

  private async download(pointer: string, build: CatalogBuild): Promise<string> {
    const { downloadBuild } = await downloads();
    const { text, catalog } = await downloadBuild(this.services.http, pointer, build, await this.appVersion());
    this.parsed.set(build.contentHash, catalog);
    log(`Downloaded ${catalogLabel(catalog)}`);
    return text;
  }

  private async makeCurrent(pointer: string, text: string): Promise<void> {
    await this.services.store.keepCurrent(pointer, text, this.builtIn!.revision.contentHash ?? '');
    if (pointer === this.pointerAddress) await this.choosePending();
  }

  /** Pins a catalog, or follows the channel again. Takes effect at the next start. */
  async select(selection: string): Promise<void> {
    this.choices.stop();
    await this.checking;
    const isKnown = ['auto', 'bundled'].includes(selection) || (await this.findStored(this.pointerAddress, selection));
    if (!isKnown) throw new RangeError(`Unknown schema: ${selection}`);
    await this.writeChoice(selection);
    runInAction(() => {
      this.selection = selection;
    });
    await this.choosePending();
  }

  /** Downloads an earlier build and pins it, unless the user makes another choice meanwhile. */
  async install(build: PublishedBuild): Promise<void> {
    const turn = this.choices.next();
    await this.checking;
    if (build.pointer !== this.pointerAddress) throw new Error('Schema channel changed');
    if (!(await this.suits(build))) throw new Error(`Schema needs app ${build.minAppVersion}`);
    const text = await this.download(build.pointer, build);
    await this.services.store.keepVersion(build.pointer, build.contentHash, text);
    if (!turn.isOver) await this.select(build.contentHash);
    await this.loadLibrary();
  }

  async remove(hash: string): Promise<void> {
    await this.checking;
    const { pointerAddress, selection, services } = this;
    if (!pointerAddress || !(await services.store.version(pointerAddress, hash))) return;
    const current = await services.store.currentDocument(pointerAddress);
    const isInUse = selection === hash || (selection === 'auto' && current !== undefined && hashOf(current) === hash);
    if (isInUse) await this.select('bundled');
    await services.store.remove(pointerAddress, hash);
    await this.choosePending();
    await this.loadLibrary();
  }

  /** Follows another channel from the next start on. */
  async switchChannel(channel: Channel): Promise<void> {
    this.choices.stop();
    await this.checking;
    if (!this.pointerAddress) throw new Error('Schema repository not initialized');
    const pointer = pointerOf(channel);
    await this.writeChoice('auto', pointer);
    runInAction(() => Object.assign(this, { pointerAddress: pointer, selection: 'auto', history: [] }));
    await this.choosePending();
    await this.loadLibrary();
  }

  async loadLibrary(): Promise<void> {
    const { pointerAddress } = this;
    if (!pointerAddress) return;
    const library = new Map<string, Catalog>();
    for (const hash of await this.services.store.versions(pointerAddress)) {
      const storedBuild = await this.findStored(pointerAddress, hash);
      if (storedBuild) library.set(hash, storedBuild.catalog);
    }
    runInAction(() => {
      if (pointerAddress === this.pointerAddress) this.library = library;
    });
  }

  async loadHistory(): Promise<void> {
    const { pointerAddress } = this;
    if (!pointerAddress) return;
    const { readHistory } = await downloads();
    const history = await readHistory(this.services.http, pointerAddress);
    runInAction(() => {
      if (pointerAddress === this.pointerAddress) this.history = history;
    });
  }

  /** Whether this app is new enough for a published build. */
  async suits(build: CatalogBuild): Promise<boolean> {
    return suitsApp(build.minAppVersion, await this.appVersion());
  }

  private async readChoice(): Promise<{ channel?: Channel; selection: string }> {
    try {
      const text = await this.services.preferences.readText(choiceKey);
      const choice = text === undefined ? {} : (JSON.parse(text) as Json);
      if (!isJsonMap(choice)) throw new TypeError('Not a map');
      const channel = channels.find((name) => name === choice.channel);
      return { channel, selection: typeof choice.selection === 'string' ? choice.selection : 'auto' };
    } catch (error) {
      log(`Schema selection unavailable (${kindOf(error)})`);
      return { selection: 'auto' };
    }
  }

  private async writeChoice(selection: string, pointer = this.pointerAddress): Promise<void> {
    const channel = channelOf(pointer);
    const choice = { channel: channel === 'custom' ? null : channel, selection };
    try {
      await this.services.preferences.write(choiceKey, JSON.stringify(choice));
    } catch (error) {
      throw new Error('Catalog cache write failed', { cause: error });
    }
    runInAction(() => (this.chosenChannel = channel === 'custom' ? undefined : channel));
  }

  private async choosePending(): Promise<void> {
    const pending = (await this.storedChoice()) ?? { catalog: this.builtIn! };
    runInAction(() => {
      this.pending = pending;
    });
  }

  /** The stored catalog that the user's choice refers to, if this app can use it. */
  private async storedChoice(): Promise<CatalogVersion | undefined> {
    const { pointerAddress: pointer, selection } = this;
    if (!pointer || selection === 'bundled') return undefined;
    const catalog =
      selection === 'auto' ? await this.findCurrent(pointer) : (await this.findStored(pointer, selection))?.catalog;
    return catalog && { catalog, pointer };
  }

  /** Finds the catalog that a channel has last brought, unless the built-in one replaces it or it needs a newer app. */
  private async findCurrent(pointer: string): Promise<Catalog | undefined> {
    try {
      const text = await this.services.store.currentDocument(pointer);
      const catalog = text === undefined ? undefined : await this.parse(text);
      if (!catalog || !(await this.isUsable({ catalog, pointer }))) return undefined;
      if (suitsApp(catalog.minAppVersion, await this.appVersion())) return catalog;
      log(`Cached ${catalogLabel(catalog)} needs app ${catalog.minAppVersion}; bundled catalog retained`);
    } catch (error) {
      log(`Cache unavailable or incompatible; bundled catalog retained (${kindOf(error)})`);
    }
    return undefined;
  }

  /** Finds a stored version by content hash, unless it is broken or needs a newer app. */
  private async findStored(
    pointer: string | undefined,
    hash: string,
  ): Promise<{ text: string; catalog: Catalog } | undefined> {
    try {
      const text = pointer && (await this.services.store.version(pointer, hash));
      const catalog = text ? await this.parse(text) : undefined;
      if (text && catalog && suitsApp(catalog.minAppVersion, await this.appVersion())) return { text, catalog };
    } catch (error) {
      log(`Saved schema ${hash} unavailable (${kindOf(error)})`);
    }
    return undefined;
  }

  private async parse(text: string): Promise<Catalog> {
    const parsedBefore = this.parsed.size ? this.parsed.get(hashOf(text) ?? '') : undefined;
    if (parsedBefore) return parsedBefore;
    const catalog = readCatalog(text);
    const { contentHash } = catalog.revision;
    // Validation is slow, so each build of the app does it once per catalog. The URL of this module changes with its
    // code.
    const checkedMark = `${import.meta.url} ${contentHash}`;
    const { preferences } = this.services;
    if ((await preferences.readText(checkedKey).catch(() => undefined)) !== checkedMark) {
      checkCatalog(catalog);
      await preferences.write(checkedKey, checkedMark).catch(logLine);
    }
    if (contentHash) this.parsed.set(contentHash, catalog);
    return catalog;
  }

  /** Once the built-in catalog has changed, it replaces a stored one, unless that is newer. */
  private async isUsable(version: Required<CatalogVersion>): Promise<boolean> {
    if (this.isRetired(version)) return false;
    const { contentHash = '', builtAt } = this.builtIn!.revision;
    const builtInHash = await this.services.store.builtInHashWhenStored(version.pointer);
    return builtInHash === contentHash || version.catalog.revision.builtAt > builtAt;
  }

  /** On the stable channel, a newer built-in catalog always wins. */
  private isRetired({ catalog, pointer }: CatalogVersion): boolean {
    return channelOf(pointer) === 'stable' && this.builtIn!.revision.builtAt > catalog.revision.builtAt;
  }

  private appVersion(): Promise<string | undefined> {
    this.versionRead ??= this.services.readAppVersion().catch(() => undefined);
    return this.versionRead;
  }
}
