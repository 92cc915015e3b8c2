import { makeObservable, observableRef, runInAction, when } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { AnswerFeed } from '../lists/answerFeed';
import { type ApplyEvent, type Feed, Feeds, type FeedServices, type FeedSource } from '../lists/feeds';
import { type ListKind, ObjectList } from '../lists/objectLists';
import type { Streams } from '../realtime/eventStream';
import { StaleAnswer, Turns } from '../turns';

const batchSize = 1000;

export interface SharingRequest {
  kind: ListKind;
  friendId: number;
  /** 'given': shared with the friend; 'received': shared by the friend; 'own': the user's objects, to choose from. */
  mode: 'given' | 'received' | 'own';
}

/** Objects of one kind that the user and a friend share, or that the user can share. */
export class SharingList extends ObjectList {
  /** The friend's access level by object id; only for objects that the user has shared. */
  permissions: ReadonlyMap<number, number> = new Map();
  private readonly sharingFeeds: SharingFeeds;
  private readonly permissionTurns = new Turns();

  constructor(
    streams: Streams,
    private readonly services: FeedServices,
    private readonly request: SharingRequest,
  ) {
    const { mode, friendId } = request;
    const feeds = new SharingFeeds(streams, services, request);
    const filters = { given: { friend_id: friendId }, received: { owner_id: friendId }, own: { is_owner: true } };
    super(feeds, request.kind, filters[mode] as JsonMap);
    this.sharingFeeds = feeds;
    makeObservable(this, { permissions: observableRef });
  }

  override drop(ids: readonly number[]): void {
    this.sharingFeeds.forget();
    super.drop(ids);
  }

  protected override apply(type: string, body: JsonMap): void {
    if (type === 'sharing') return this.applySharing(body);
    super.apply(type, body);
    if (type !== 'create') return;
    this.permissions = new Map();
    if (this.request.mode === 'given' && this.services.newCabinet.version === 'v3') void this.requestPermissions();
  }

  /** Adds the friend's access levels from an event, which can also bring their objects. */
  private applySharing(body: JsonMap): void {
    if (body.objects) super.apply('add', body);
    const permissions = new Map(this.permissions);
    for (const [id, entries] of Object.entries(readJsonPath(['sharing'], body, 'map') ?? {})) {
      const permission = permissionIn(entries, this.request.friendId);
      if (permission !== undefined) permissions.set(Number(id), permission);
    }
    this.permissions = permissions;
  }

  /** The permissions arrive by the list's stream. */
  private async requestPermissions(): Promise<void> {
    const turn = this.permissionTurns.next();
    const { kind, friendId: friend_id } = this.request;
    const ids = this.items.map(({ id }) => id);
    await when(() => this.feed?.hash !== undefined);
    if (turn.isOver || !ids.length) return;
    try {
      const params = { ids, friend_id, subscription_hash: this.feed!.hash! };
      await this.services.newCabinet.v3Call(`${kind}/list/sharing`, 'POST', params);
    } catch (failure) {
      if (!turn.isOver && !(failure instanceof StaleAnswer)) runInAction(() => (this.failure = failure));
    }
  }
}

/** The friend's last entry counts. */
function permissionIn(entries: Json, friendId: number): number | undefined {
  const friendEntry = (Array.isArray(entries) ? entries : []).findLast(
    (entry) => readJsonPath(['user_id'], entry, 'integer') === friendId,
  );
  return friendEntry === undefined ? undefined : (readJsonPath(['permission'], friendEntry, 'integer') ?? 0);
}

/** Feeds for v4, whose lists can't be filtered by sharing: plain requests load the shared objects once. */
class SharingFeeds extends Feeds {
  private answer: JsonMap | undefined;
  private feed: AnswerFeed | undefined;

  constructor(
    streams: Streams,
    private readonly cabinet: FeedServices,
    private readonly request: SharingRequest,
  ) {
    super(streams, cabinet);
  }

  override open(source: FeedSource, apply: ApplyEvent): Feed {
    if (this.cabinet.newCabinet.version === 'v3') return super.open(source, apply);
    // Another search text filters the same response; only a refresh sends a new request.
    let knownAnswer = this.answer;
    const request = async () => {
      this.answer = knownAnswer ?? (await this.fetch());
      knownAnswer = undefined;
      return this.answer;
    };
    const applyBoth: ApplyEvent = (type, body) => {
      apply(type, body);
      apply('sharing', { sharing: this.answer?.sharing ?? {} });
    };
    const text = String(source.query?.text ?? '')
      .trim()
      .toLowerCase();
    const isWanted = (object: Json) => (readJsonPath(['name'], object, 'text') ?? '').toLowerCase().includes(text);
    this.feed = new AnswerFeed(request, applyBoth, isWanted);
    return this.feed;
  }

  /** Called when the shared objects have changed. */
  forget(): void {
    this.answer = undefined;
    this.feed?.forget();
  }

  private async fetch(): Promise<JsonMap> {
    const { kind, mode } = this.request;
    const fields = ['name', 'type', 'connection', 'access', 'system_id', 'serial_number'];
    const answer = await this.call('objects/query', { filter: { domain: kind, own: mode !== 'received' }, fields });
    // The copy drops the cloud's order, so that all modes are sorted by id.
    const allObjects = { ...readJsonPath(['objects'], answer, 'map') };
    if (mode === 'own') return { objects: allObjects };
    const ids = Object.keys(allObjects).map(Number);
    const sharing: JsonMap = {};
    for (let start = 0; start < ids.length; start += batchSize)
      Object.assign(sharing, await this.fetchSharing(ids.slice(start, start + batchSize)));
    const objects = Object.fromEntries(Object.keys(sharing).map((id) => [id, allObjects[id]!]));
    return { objects, sharing };
  }

  /** Loads the sharing entries of those objects that the user and the friend share. */
  private async fetchSharing(ids: number[]): Promise<JsonMap> {
    const { kind, friendId, mode } = this.request;
    const answer =
      mode === 'given'
        ? await this.call(`${kind}/list/sharing`, { ids, friend_id: friendId })
        : await this.call('objects/owner', { ids });
    const sharing: JsonMap = {};
    for (const id of ids) {
      const entries = readJsonPath(['sharing', String(id)], answer, 'list') ?? [];
      const isOwner = readJsonPath(['owners', String(id), 'id'], answer, 'integer') === friendId;
      if (permissionIn(entries, friendId) || isOwner) sharing[id] = entries;
    }
    return sharing;
  }

  private call(path: string, params: JsonMap): Promise<JsonMap> {
    return this.cabinet.newCabinet.accountRequest(`api/v4/${path}`, { params, quiet: true });
  }
}
