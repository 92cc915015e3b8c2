import { action, makeObservable, observableRef } from 'mobx';
import type { JsonMap } from '../json/json';
import { deviceKind, programmeKind, typeCode } from '../model/typeCode';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds, FeedSource } from './feeds';
import { ListedObjects } from './listedObjects';
import { familiesIn, hasMorePages, isOfTypes } from './listRequest';
import { LiveList } from './liveList';

export type ListKind = 'devices' | 'programs';

/** The account's devices or programmes, page by page. */
export class ObjectList extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();

  constructor(
    feeds: Feeds,
    readonly kind: ListKind,
    filters?: JsonMap,
  ) {
    super(feeds, { filters });
  }

  /** Removes deleted objects at once, and everything below them. */
  drop(ids: readonly number[]): void {
    this.objects.drop(ids);
    if (this.isLoaded) this.publish(this.requestedObjects);
  }

  protected source(query: JsonMap): FeedSource {
    return { domain: this.kind, query };
  }

  protected apply(type: string, body: JsonMap): void {
    if (!this.objects.apply(type, body)) return;
    const isLonger = type === 'create' ? this.objects.all.length >= this.limit : this.hasMore;
    this.publish(this.requestedObjects, hasMorePages(body) ?? isLonger);
  }

  /** Leaves out additional objects, such as the systems of the requested ones. */
  private get requestedObjects(): CloudObject[] {
    const families = familiesIn(this.filters);
    return this.objects.all.filter(({ type }) => !families.size || families.has(typeCode(type).family));
  }
}

/** The objects that may be chosen for a field of another one. */
export class CandidateList extends ObjectList {
  protected override source(query: JsonMap): FeedSource {
    return { domain: this.kind, query, once: true };
  }
}

/** A list of both kinds of objects. It loads all rows at once, and shows some of them. */
abstract class WholeList extends LiveList<CloudObject> {
  protected readonly objects = new ListedObjects();

  constructor(feeds: Feeds) {
    super(feeds, {}, Infinity);
  }

  /** Publishes the objects to show. */
  protected abstract publishObjects(): void;

  protected apply(type: string, body: JsonMap): void {
    if (this.objects.apply(type, body)) this.publishObjects();
  }
}

/** The objects that need attention. */
export class AttentionObjects extends WholeList {
  protected source(): FeedSource {
    return { path: 'objects/attention' };
  }

  /** Their systems may be included, without a status. */
  protected publishObjects(): void {
    const items = this.objects.all.filter((object) => object.storedValueAt('state.status') != null);
    this.publish(items, false);
  }
}

/** Which objects a picker offers. */
export interface LightChoice {
  kind: ListKind;
  /** All types if empty. A code without a model stands for its whole family. */
  types?: readonly number[];
  systemIds?: readonly number[];
  accepts?(object: CloudObject): boolean;
}

/** All objects of the account, without their settings. They are filtered on the phone. */
export class LightObjects extends WholeList {
  /** Whether the account has a system, even if it isn't offered. */
  hasSystem = true;
  /** The systems to which the offered objects belong, by name. */
  systems: readonly CloudObject[] = [];
  /** Only objects of these systems are shown; all if empty. */
  chosenSystems: ReadonlySet<number> = new Set();

  constructor(
    feeds: Feeds,
    private readonly choice: LightChoice,
  ) {
    super(feeds);
    makeObservable(this, {
      hasSystem: observableRef,
      systems: observableRef,
      chosenSystems: observableRef,
      chooseSystems: action,
    });
  }

  chooseSystems(ids: Iterable<number>): void {
    this.chosenSystems = new Set(ids);
    if (this.isLoaded) this.publishObjects();
  }

  protected source(): FeedSource {
    return { path: 'objects/list/light' };
  }

  protected publishObjects(): void {
    const { kind, types = [], systemIds = [], accepts = () => true } = this.choice;
    const { all } = this.objects;
    const offered = all.filter(
      (object) =>
        typeCode(object.type).kind === (kind === 'programs' ? programmeKind : deviceKind) &&
        (!types.length || isOfTypes(object.type, types)) &&
        (!systemIds.length || systemIds.includes(systemOf(object))) &&
        accepts(object),
    );
    this.hasSystem = all.some((object) => object.isSystem);
    const usedSystemIds = new Set(offered.map(systemOf));
    this.systems = all
      .filter((object) => object.isSystem && object.parentId === undefined && usedSystemIds.has(object.id))
      .toSorted((one, other) => (one.name < other.name ? -1 : 1));
    const { chosenSystems } = this;
    this.publish(chosenSystems.size ? offered.filter((object) => chosenSystems.has(systemOf(object))) : offered, false);
  }
}

const systemOf = (object: CloudObject) => (object.isSystem ? object.id : (object.systemId ?? -1));
