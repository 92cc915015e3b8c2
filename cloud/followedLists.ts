import type { Json, JsonMap } from '../src/core/json/json';
import { type AnswerMap, toJsonText } from './answers';
import type { Home } from './home';
import { type Domain, membersRead, select, treeOf } from './selection';

type ListEvent = [type: string, body: AnswerMap];

/** A named list or tree of objects, as last sent to a v4 client. */
export interface FollowedList {
  readonly name: string;
  /** The members of objects that decide what the list contains. */
  readonly members: ReadonlySet<string>;
  snapshot(): ListEvent;
  /** The difference from what the client has, if there is any. */
  nextChange(): ListEvent | undefined;
}

/** A list of ids. */
export class IdList implements FollowedList {
  readonly members: ReadonlySet<string>;
  private version = 1;
  private ids: number[];

  constructor(
    private readonly home: Home,
    readonly name: string,
    private readonly domain: Domain,
    private readonly filter: JsonMap,
    private readonly sorting: JsonMap,
  ) {
    this.members = membersRead(filter, sorting);
    this.ids = this.selectIds();
  }

  private selectIds(): number[] {
    return select(this.home, this.domain, this.filter, this.sorting).map((object) => Number(object.id));
  }

  snapshot(): ListEvent {
    return ['list', { name: this.name, version: this.version, ids: this.ids }];
  }

  /** Ids whose order changes are removed and inserted again. */
  nextChange(): ListEvent | undefined {
    const previousPlaces = new Map(this.ids.map((id, index) => [id, index]));
    const ids = this.selectIds();
    const keptIds = new Set<number>();
    let lastPlace = -1;
    for (const id of ids) {
      const place = previousPlaces.get(id) ?? -1;
      if (place <= lastPlace) continue;
      keptIds.add(id);
      lastPlace = place;
    }
    const remove = this.ids.filter((id) => !keptIds.has(id));
    const insert = ids.flatMap((id, index) => (keptIds.has(id) ? [] : [{ id, after: ids[index - 1] ?? null }]));
    this.ids = ids;
    if (!remove.length && !insert.length) return undefined;
    const base = this.version++;
    return ['list_diff', { name: this.name, version: this.version, base, remove, insert }];
  }
}

/** The trees of all systems, each of which changes as a whole. */
export class SystemTrees implements FollowedList {
  readonly members: ReadonlySet<string>;
  private version = 1;
  /** The tree of each system as JSON, for comparisons. */
  private trees: Map<number, string>;

  constructor(
    private readonly home: Home,
    readonly name: string,
    private readonly domain: Domain,
    private readonly filter: JsonMap,
  ) {
    this.members = membersRead(filter);
    this.trees = this.selectTrees();
  }

  private selectTrees(): Map<number, string> {
    const { top, childrenOf } = treeOf(this.home, this.domain, this.filter);
    const node = ({ id }: JsonMap): AnswerMap => ({ id, children: (childrenOf.get(id!) ?? []).map(node) });
    return new Map(top.map((object) => [Number(object.id), toJsonText(node(object))]));
  }

  snapshot(): ListEvent {
    const systems = new Map(Array.from(this.trees, ([id, text]): [number, Json] => [id, JSON.parse(text)]));
    return ['tree', { name: this.name, version: this.version, systems }];
  }

  nextChange(): ListEvent | undefined {
    const previousTrees = this.trees;
    this.trees = this.selectTrees();
    const systems = new Map<number, Json>();
    for (const [id, text] of this.trees) if (previousTrees.get(id) !== text) systems.set(id, JSON.parse(text));
    for (const id of previousTrees.keys()) if (!this.trees.has(id)) systems.set(id, null);
    if (!systems.size) return undefined;
    const base = this.version++;
    return ['tree_diff', { name: this.name, version: this.version, base, systems }];
  }
}
