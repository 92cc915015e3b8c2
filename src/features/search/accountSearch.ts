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

/** What searches share that open each other. */
export interface SearchSources {
  objects: SearchSource;
  recent: RecentSearches;
}

const pause = 200;

/** An object never turns from a device into a programme. */
const isDevice = (object: CloudObject) => untracked(() => typeCode(object.type).kind !== 2);

/** One search over the account: what is typed, and the objects that fit. */
export class AccountSearch {
  readonly sources: SearchSources;
  /** What stands in the field. */
  text: string;
  /** What is searched for: nothing from a key until a moment after it. */
  query: AccountQuery;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;
  private stopKeeping = () => {};
  private readonly searched = new WeakMap<CloudObject, SearchedObject>();
  private readonly prepared = new Map<string, SearchableText>();
  // Most events change nothing here, and then nothing is drawn anew.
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
    /** Only objects of this type, or of the family that it names. */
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
    // Else all texts would have to be prepared again at each word.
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

  /** Searches once the user pauses; an empty text shows at once that nothing is searched for. */
  change(text: string): void {
    clearTimeout(this.timer);
    this.text = text;
    this.query = parseAccountQuery('');
    if (text.trim()) this.timer = setTimeout(() => runInAction(() => (this.query = parseAccountQuery(text))), pause);
  }

  /** The text has changed, and hasn't been searched for yet. */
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

  /** What the user opened last, as long as nothing is searched for. */
  get recent(): CloudObject[] {
    if (this.type !== undefined || this.text.trim()) return [];
    return this.sources.recent.ids.flatMap((id) => this.byId.get(id) ?? []);
  }

  /** The types of all objects that there are. */
  get types(): readonly number[] {
    return this.foundTypes.get();
  }

  /** Where an object belongs, and what it is if that doesn't say enough. */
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
