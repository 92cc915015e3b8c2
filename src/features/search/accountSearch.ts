import {
  action,
  autorun,
  compareShallow,
  computed,
  makeObservable,
  observable,
  observableRef,
  runInAction,
  untracked,
} from 'mobx';
import type { App } from '../../core/app';
import { detailBesideName } from '../../core/catalog/binding/deviceNames';
import { controllerNames, serialNumber } from '../../core/catalog/binding/facts';
import type { Hub } from '../../core/hub';
import { type AccountQuery, parseAccountQuery } from '../../core/lists/accountQuery';
import { isOfTypes } from '../../core/lists/listRequest';
import { SearchSource } from '../../core/lists/search';
import { SearchedObject } from '../../core/lists/searchedObject';
import { programmeKind, typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { RecentSearches } from '../../core/settings/recentSearches';
import { type SearchableText, searchable } from '../../core/texts/searchText';

/** Shared with the searches that are opened from this one. */
export interface SearchSources {
  objects: SearchSource;
  recent: RecentSearches;
}

const typingPause = 200;

/** For a user's account that an administrator has opened: it leaves nothing on the phone. */
const noPreferences = { readTexts: async () => undefined, write: async () => {}, remove: async () => {} };

/** Untracked, since a device never becomes a programme. */
const isDevice = (object: CloudObject) => untracked(() => typeCode(object.type).kind !== programmeKind);

/** A search over the account: the typed text, and the objects that match it. */
export class AccountSearch {
  readonly sources: SearchSources;
  /** The text in the search field. */
  text: string;
  /** The debounced query, which is empty while the user types. */
  query: AccountQuery;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;
  private stopKeeping = () => {};
  private readonly searchedObjects = new WeakMap<CloudObject, SearchedObject>();
  private readonly preparedTexts = new Map<string, SearchableText>();
  // Compared by content, since most updates don't change the results.
  private readonly foundObjects = computed(() => this.findObjects(), { equals: compareShallow });
  private readonly foundDevices = computed(() => this.foundObjects.get().filter(isDevice), { equals: compareShallow });
  private readonly foundTypes = computed(
    () => [...new Set(this.sources.objects.items.map((object) => this.searchedOf(object).type))],
    { equals: compareShallow },
  );

  constructor(
    { access, admin, newCabinet, platform, session }: App,
    { lists, objects }: Hub,
    text: string,
    /** Limits the search to a type, or to a family of types. */
    readonly type?: number,
    private readonly sharedSources?: SearchSources,
  ) {
    this.sources = sharedSources ?? {
      objects: new SearchSource(lists.feeds, newCabinet, objects),
      recent: new RecentSearches(
        admin.isSignedIn ? noPreferences : platform.preferences,
        access.address,
        session.account?.email ?? '',
      ),
    };
    this.text = text;
    this.query = parseAccountQuery(text);
    makeObservable<AccountSearch, 'objectsById' | 'systemNames'>(this, {
      text: observable,
      query: observableRef,
      change: action,
      objectsById: computed,
      systemNames: computed,
    });
  }

  open(): void {
    // Keeps the prepared texts, which would otherwise be computed for each query.
    this.stopKeeping = autorun(() => this.sources.objects.items.forEach((object) => this.searchedOf(object).keep()));
    if (this.sharedSources) return;
    void this.sources.objects.refresh();
    void this.sources.recent.load();
  }

  close(): void {
    clearTimeout(this.timer);
    this.stopKeeping();
    if (!this.sharedSources) this.sources.objects.close();
  }

  /** Sets the text, and searches for it once the user pauses. An empty text ends the search at once. */
  change(text: string): void {
    clearTimeout(this.timer);
    this.text = text;
    this.query = parseAccountQuery('');
    if (text.trim())
      this.timer = setTimeout(() => runInAction(() => (this.query = parseAccountQuery(text))), typingPause);
  }

  /** Whether the text has changed and hasn't been searched for yet. */
  get isWaiting(): boolean {
    return !this.query.text && this.text.trim() !== '';
  }

  /** In the cloud's order. */
  get devices(): readonly CloudObject[] {
    return this.foundDevices.get();
  }

  get programmes(): readonly CloudObject[] {
    const found = this.foundObjects.get();
    return found.length === this.devices.length ? [] : found.filter((object) => !isDevice(object));
  }

  /** The objects that the user opened last, while the field is empty. */
  get recent(): CloudObject[] {
    if (this.type !== undefined || this.text.trim()) return [];
    return this.sources.recent.ids.flatMap((id) => this.objectsById.get(id) ?? []);
  }

  /** The types that the account has objects of. */
  get types(): readonly number[] {
    return this.foundTypes.get();
  }

  /** An object's controller and parent; with fewer than two, also its type or connection. */
  locationText(object: CloudObject): string {
    const parents = new Set([this.systemOf(object), this.objectsById.get(object.parentId ?? -1)]);
    parents.delete(object);
    const names = [...parents].flatMap((other) => (other && (this.systemNames.get(other.id) ?? other.name)) ?? []);
    return [...names, names.length < 2 && this.detailOf(object)].filter(Boolean).join(' · ');
  }

  /** A controller that shares its name with another one has its serial number. */
  private detailOf(object: CloudObject): string | undefined {
    const systemName = this.systemNames.get(object.id) ?? object.name;
    return systemName === object.name ? detailBesideName(object) : serialNumber(object);
  }

  private get objectsById(): ReadonlyMap<number, CloudObject> {
    return new Map(this.sources.objects.items.map((object) => [object.id, object]));
  }

  private get systemNames(): ReadonlyMap<number, string> {
    return controllerNames(this.sources.objects.items.filter(({ isSystem }) => isSystem));
  }

  private systemOf(object: CloudObject): CloudObject | undefined {
    return this.objectsById.get(object.systemId ?? -1);
  }

  private findObjects(): CloudObject[] {
    const { type, query } = this;
    const searchedObjects = this.sources.objects.items.map((object) => this.searchedOf(object));
    const ofType = type === undefined ? searchedObjects : searchedObjects.filter((one) => isOfTypes(one.type, [type]));
    const isWholeType = type !== undefined && !this.text.trim();
    return ofType.filter((one) => isWholeType || one.fits(query)).map(({ object }) => object);
  }

  private searchedOf(object: CloudObject): SearchedObject {
    let searched = this.searchedObjects.get(object);
    if (!searched) {
      searched = new SearchedObject(
        object,
        (other) => this.systemOf(other),
        (text) => this.preparedText(text),
      );
      this.searchedObjects.set(object, searched);
    }
    return searched;
  }

  private preparedText(text: string): SearchableText {
    const prepared = this.preparedTexts.get(text) ?? searchable(text);
    this.preparedTexts.set(text, prepared);
    return prepared;
  }
}
