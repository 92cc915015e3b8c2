import type { JsonMap } from '../src/core/json/json';
import type { Account, Session } from './accounts';
import { type AnswerMap, toJsonText } from './answers';
import type { Exchange } from './cloud';
import type { FollowedList } from './followedLists';
import { canChangeLists, updateEntries, type HomeEvent, memberOf } from './home';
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
  private readonly lists = new Map<string, FollowedList>();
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

  openList(list: FollowedList) {
    this.lists.set(list.name, list);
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
