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
import { connectionLabel, controllerNames, typeTitle } from '../../core/catalog/binding/facts';
import type { Hub } from '../../core/hub';
import { type AccountQuery, parseAccountQuery, SearchedObject } from '../../core/lists/accountQuery';
import { isOfTypes } from '../../core/lists/listRequest';
import { SearchSource } from '../../core/lists/search';
import { typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { RecentSearches } from '../../core/settings/recentSearches';
import { type SearchableText, searchable } from '../../core/texts/searchText';

/** Shared with the searches that are opened from this one. */
export interface SearchSources {
  objects: SearchSource;
  recent: RecentSearches;
}

const pause = 200;

/** Untracked, since a device never becomes a programme. */
const isDevice = (object: CloudObject) => untracked(() => typeCode(object.type).kind !== 2);

/** A search over the account: the typed text, and the objects that match it. */
export class AccountSearch {
  readonly sources: SearchSources;
  /** The text in the search field. */
  text: string;
  /** The debounced query, which is empty while the user types. */
  query: AccountQuery;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;
  private stopKeeping = () => {};
  private readonly searched = new WeakMap<CloudObject, SearchedObject>();
  private readonly prepared = new Map<string, SearchableText>();
  // Compared by content, since most updates don't change the results.
  private readonly found = computed(() => this.find(), { equals: compareShallow });
  private readonly foundDevices = computed(() => this.found.get().filter(isDevice), { equals: compareShallow });
  private readonly foundTypes = computed(
    () => [...new Set(this.sources.objects.items.map((object) => this.searchedOf(object).type))],
    { equals: compareShallow },
  );

  constructor(
    { access, newCabinet, platform, session }: App,
    { lists, objects }: Hub,
    text: string,
    /** Limits the search to a type, or to a family of types. */
    readonly type?: number,
    private readonly shared?: SearchSources,
  ) {
    this.sources = shared ?? {
      objects: new SearchSource(lists.feeds, newCabinet, objects),
      recent: new RecentSearches(platform.preferences, access.address, session.account?.email ?? ''),
    };
    this.text = text;
    this.query = parseAccountQuery(text);
    makeObservable<AccountSearch, 'byId' | 'controllers'>(this, {
      text: observable,
      query: observableRef,
      change: action,
      byId: computed,
      controllers: computed,
    });
  }

  open(): void {
    // Keeps the prepared texts, which would otherwise be computed for each query.
    this.stopKeeping = autorun(() => this.sources.objects.items.forEach((object) => this.searchedOf(object).keep()));
    if (this.shared) return;
    void this.sources.objects.refresh();
    void this.sources.recent.load();
  }

  close(): void {
    clearTimeout(this.timer);
    this.stopKeeping();
    if (!this.shared) this.sources.objects.close();
  }

  /** Sets the text, and searches for it once the user pauses. An empty text ends the search at once. */
  change(text: string): void {
    clearTimeout(this.timer);
    this.text = text;
    this.query = parseAccountQuery('');
    if (text.trim()) this.timer = setTimeout(() => runInAction(() => (this.query = parseAccountQuery(text))), pause);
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
    const found = this.found.get();
    return found.length === this.devices.length ? [] : found.filter((object) => !isDevice(object));
  }

  /** The objects that the user opened last, while the field is empty. */
  get recent(): CloudObject[] {
    if (this.type !== undefined || this.text.trim()) return [];
    return this.sources.recent.ids.flatMap((id) => this.byId.get(id) ?? []);
  }

  /** The types that the account has objects of. */
  get types(): readonly number[] {
    return this.foundTypes.get();
  }

  /** An object's controller and parent; with fewer than two, also its type or connection. */
  placeOf(object: CloudObject): string {
    const above = new Set([this.systemOf(object), this.byId.get(object.parentId ?? -1)]);
    above.delete(object);
    const names = [...above].flatMap((other) => (other && (this.controllers.get(other.id) ?? other.name)) ?? []);
    return [...names, names.length < 2 && (typeTitle(object) ?? connectionLabel(object))].filter(Boolean).join(' · ');
  }

  private get byId(): ReadonlyMap<number, CloudObject> {
    return new Map(this.sources.objects.items.map((object) => [object.id, object]));
  }

  private get controllers(): ReadonlyMap<number, string> {
    return controllerNames(this.sources.objects.items.filter(({ isSystem }) => isSystem));
  }

  private systemOf(object: CloudObject): CloudObject | undefined {
    return this.byId.get(object.systemId ?? -1);
  }

  private find(): CloudObject[] {
    const { type, query } = this;
    const all = this.sources.objects.items.map((object) => this.searchedOf(object));
    const ofType = type === undefined ? all : all.filter((one) => isOfTypes(one.type, [type]));
    const isWhole = type !== undefined && !this.text.trim();
    return ofType.filter((one) => isWhole || one.fits(query)).map(({ object }) => object);
  }

  private searchedOf(object: CloudObject): SearchedObject {
    let searched = this.searched.get(object);
    if (!searched) {
      searched = new SearchedObject(
        object,
        (other) => this.systemOf(other),
        (text) => this.prepare(text),
      );
      this.searched.set(object, searched);
    }
    return searched;
  }

  private prepare(text: string): SearchableText {
    const known = this.prepared.get(text) ?? searchable(text);
    this.prepared.set(text, known);
    return known;
  }
}
