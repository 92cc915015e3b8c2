import type { Json, JsonMap } from '../src/core/json/json';
import type { Account, Session } from './accounts';
import { type AnswerMap, toJsonText } from './answers';
import type { Exchange } from './cloud';
import { canChangeLists, updateEntries, type HomeEvent, memberOf } from './home';
import { type Domain, membersRead, select, treeOf } from './selection';
import type { Stream } from './streams';

const lifeWithoutConnection = 60_000;

/** What a client follows on a v4 stream. Events are numbered, so that none is lost with a connection. */
export class Subscription {
  readonly user: Account;
  readonly session: Session;
  /** Whether it has the state of the account, not that of a page. */
  readonly isForAccount: boolean;

  private readonly log: { type: string; data: string }[] = [];
  private stream?: Stream;
  private expiry?: ReturnType<typeof setTimeout>;
  private readonly fieldsById = new Map<number, Set<string>>();
  private readonly lists = new Map<string, IdList>();
  private readonly cleanups = new Map<string, () => void>();

  constructor(
    readonly hash: string,
    { user, session, request }: Exchange,
    private readonly onClosed: () => void,
  ) {
    this.user = user;
    this.session = session;
    this.isForAccount = new URL(request.url).pathname.endsWith('/session');
    this.setCleanup(
      'objects',
      user.home.watch((event) => this.handleEvent(event)),
    );
  }

  attach(stream: Stream, lastId: number) {
    clearTimeout(this.expiry);
    const previousStream = this.stream;
    this.stream = stream;
    previousStream?.close();
    this.log.slice(lastId).forEach(({ type, data }, index) => stream.send(type, data, lastId + index + 1));
    stream.whenClosed(() => {
      if (this.stream !== stream) return;
      this.stream = undefined;
      this.expiry = setTimeout(() => this.close(), lifeWithoutConnection);
    });
  }

  send(type: string, body: AnswerMap) {
    const data = toJsonText(body);
    this.log.push({ type, data });
    this.stream?.send(type, data, this.log.length);
  }

  close() {
    clearTimeout(this.expiry);
    for (const cleanup of this.cleanups.values()) cleanup();
    this.cleanups.clear();
    this.stream?.close();
    this.onClosed();
  }

  /** Calls `cleanup` when the subscription ends, or when the name gets another one. */
  setCleanup(name: string, cleanup: () => void) {
    this.cleanups.get(name)?.();
    this.cleanups.set(name, cleanup);
  }

  /** Sends and follows fields of objects. Returns the ids that the user doesn't have. */
  addObjects(ids: number[], fields: string[]): number[] {
    const ownIds = ids.filter((id) => this.user.home.objects.has(id));
    for (const id of ownIds) this.fieldsById.set(id, new Set([...(this.fieldsById.get(id) ?? []), ...fields]));
    if (ownIds.length)
      this.send('add', {
        objects: new Map(ownIds.map((id) => [id, pick(this.user.home.objects.get(id)!, fields)])),
      });
    return ids.filter((id) => !this.user.home.objects.has(id));
  }

  removeObjects(ids: number[]) {
    for (const id of ids) this.fieldsById.delete(id);
  }

  openList(name: string, request: ListRequest) {
    const list = new IdList(name, request, this.user);
    this.lists.set(name, list);
    this.send(...list.snapshot());
  }

  closeList(name: string) {
    this.lists.delete(name);
  }

  private handleEvent(event: HomeEvent) {
    if (event.type === 'update') {
      const updates = event.updates.filter((update) => this.fieldsById.get(event.id)?.has(memberOf(update)));
      if (updates.length) this.send('update', { updates: updateEntries(event.id, updates) });
    }
    if (event.type === 'remove' && this.fieldsById.delete(event.id)) this.send('remove', { objects: [event.id] });
    for (const list of this.lists.values()) {
      const change = canChangeLists(event, list.members) && list.nextChange();
      if (change) this.send(...change);
    }
  }
}

const pick = (object: JsonMap, fields: string[]): JsonMap => ({
  id: object.id!,
  ...Object.fromEntries(fields.filter((field) => object[field] !== undefined).map((field) => [field, object[field]!])),
});

export interface ListRequest {
  domain: Domain;
  filter?: JsonMap;
  sorting?: JsonMap;
  isTree: boolean;
}

/** The ids of a named list, or of a tree of systems, as last sent to the client. */
class IdList {
  readonly members: ReadonlySet<string>;
  private version = 1;
  private ids: number[];
  private systems: Map<number, string>;

  constructor(
    private readonly name: string,
    private readonly request: ListRequest,
    private readonly user: Account,
  ) {
    this.members = membersRead(request.filter ?? {}, request.sorting);
    this.ids = this.selectObjects().map((object) => Number(object.id));
    this.systems = this.tree();
  }

  private selectObjects() {
    const { domain, filter = {}, sorting } = this.request;
    return select(this.user.home, domain, filter, sorting);
  }

  snapshot(): [string, AnswerMap] {
    const { name, version } = this;
    if (!this.request.isTree) return ['list', { name, version, ids: this.ids }];
    return ['tree', { name, version, systems: new Map([...this.systems].map(([id, text]) => [id, JSON.parse(text)])) }];
  }

  nextChange(): [string, AnswerMap] | undefined {
    const changes = this.request.isTree ? this.treeChange() : this.listChange();
    if (!changes) return undefined;
    const base = this.version++;
    return [
      this.request.isTree ? 'tree_diff' : 'list_diff',
      { name: this.name, version: this.version, base, ...changes },
    ];
  }

  /** The difference from the last list. Ids whose order changes are removed and inserted again. */
  private listChange(): AnswerMap | undefined {
    const previousPlaces = new Map(this.ids.map((id, index) => [id, index]));
    const ids = this.selectObjects().map((object) => Number(object.id));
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
    return remove.length || insert.length ? { remove, insert } : undefined;
  }

  private treeChange(): AnswerMap | undefined {
    const previousSystems = this.systems;
    this.systems = this.tree();
    const changed = new Map<number, Json>();
    for (const [id, text] of this.systems) if (previousSystems.get(id) !== text) changed.set(id, JSON.parse(text));
    for (const id of previousSystems.keys()) if (!this.systems.has(id)) changed.set(id, null);
    return changed.size ? { systems: changed } : undefined;
  }

  /** Each system's tree as text, for comparisons. */
  private tree(): Map<number, string> {
    if (!this.request.isTree) return new Map();
    const { systems, childrenOf } = treeOf(this.user.home, this.request.domain, this.request.filter ?? {});
    const node = ({ id }: JsonMap): AnswerMap => ({ id, children: (childrenOf.get(id!) ?? []).map(node) });
    return new Map(systems.map((system) => [Number(system.id), toJsonText(node(system))]));
  }
}
