import { runInAction } from 'mobx';
import { failureDetails, failureName } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { readJsonPath } from '../json/read';
import { BackgroundFailure } from '../loading';
import { logLine } from '../log/logLine';
import { StaleAnswer } from '../turns';
import { IdList, type ListRequest, ObjectDocumentCache } from './documents';
import type { StreamEvent } from './eventParser';
import { type EventStream, isSubscriptionForgotten, type Streams } from './eventStream';
import { Signal } from './signal';

const batchSize = 1000;
const retryPause = 3_000;

export interface ChannelServices {
  streams: Streams;
  newCabinet: Pick<NewCabinetClient, 'accountRequest'>;
}

export interface ChannelEvent extends StreamEvent {
  /** The decoded data; empty when that is no JSON object. */
  body: JsonMap;
}

export interface WatchResult {
  /** Objects without access. */
  missing: number[];
}

/** An object that the channel subscribes to. */
interface Subscription {
  readonly wantedFields: Set<string>;
  /** The fields that the cloud has agreed to send; undefined while it doesn't know the object. */
  agreedFields: Set<string> | undefined;
  /** Identifies the request in flight. */
  request: object | undefined;
}

/** A list that the cloud keeps current, or a snapshot with a path of its own. */
interface Topic {
  readonly path: string;
  readonly params: JsonMap;
  readonly list?: IdList;
  isDue: boolean;
  isRefused?: boolean;
  request: object | undefined;
}

interface PendingWatch {
  ids: readonly number[];
  fields: readonly string[];
  resolve(result: WatchResult): void;
  reject(failure: unknown): void;
}

/** A final failure is a refusal. */
type Outcome = { answer: JsonMap } | { failure: unknown; isFinal: boolean };

/**
 * An event stream for the objects and lists that the app subscribes to. They are named in separate requests, which
 * belong to the stream's subscription: once the cloud has forgotten that, they are all sent again.
 */
export class Channel {
  readonly documents: ObjectDocumentCache;
  isClosed = false;
  private readonly stream: EventStream;
  private hash: string | undefined;
  private readonly subscriptions = new Map<number, Subscription>();
  /** The objects with fields that still have to be requested. */
  private readonly dueIds = new Set<number>();
  /** The objects being unsubscribed. They aren't requested again before the cloud has answered: the two could race. */
  private readonly leavingIds = new Set<number>();
  private readonly topics = new Map<string, Topic>();
  private pendingWatches: PendingWatch[] = [];
  private isScheduled = false;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly events = new Signal<ChannelEvent>();
  private readonly failures = new Signal<unknown>();

  constructor(
    private readonly services: ChannelServices,
    private readonly kind: 'session' | 'page',
    knownObjects?: ReadonlySet<ObjectDocumentCache>,
  ) {
    this.documents = new ObjectDocumentCache(knownObjects);
    this.stream = services.streams.open(`sse/${kind}`, { resume: true });
    this.stream.follow({
      event: (event) => runInAction(() => this.handleEvent(event)),
      // A forgotten subscription is renewed silently.
      failure: (failure) => isSubscriptionForgotten(failure) || this.failures.emit(failure),
      end: () => this.end(),
    });
  }

  get isLost(): boolean {
    return this.stream.isLost;
  }

  /** Called after an event has changed the objects and lists. */
  onEvent(listener: (event: ChannelEvent) => void): () => void {
    return this.events.listen(listener);
  }

  /** Called with failures of the stream and of its requests, even retried ones, and with a `StaleAnswer` at the end. */
  onFailure(listener: (failure: unknown) => void): () => void {
    return this.failures.listen(listener);
  }

  /**
   * Subscribes to these fields of these objects. Resolves once the cloud has agreed; the objects themselves arrive in
   * `documents`.
   */
  watch(ids: readonly number[], fields: readonly string[]): Promise<WatchResult> {
    if (this.isClosed) return Promise.reject(new StaleAnswer());
    for (const id of ids) {
      const subscription = this.subscriptions.get(id) ?? {
        wantedFields: new Set(),
        agreedFields: undefined,
        request: undefined,
      };
      this.subscriptions.set(id, subscription);
      for (const field of fields) subscription.wantedFields.add(field);
      if (!isServed(subscription, subscription.wantedFields)) this.dueIds.add(id);
    }
    this.schedule(true);
    return new Promise((resolve, reject) => {
      this.pendingWatches.push({ ids: [...new Set(ids)], fields, resolve, reject });
      this.resolveWatches();
    });
  }

  unwatch(ids: readonly number[]): void {
    const subscribedIds = ids.filter((id) => {
      const subscription = this.subscriptions.get(id);
      return subscription?.agreedFields ?? subscription?.request;
    });
    this.forgetObjects(ids);
    this.documents.drop(ids);
    for (const batch of batchesOf(subscribedIds)) void this.unsubscribe(batch);
  }

  /** Subscribes to a list. It replaces an earlier one of this name. */
  openList(name: string, request: ListRequest, isTree = false): IdList {
    const list = new IdList(isTree);
    this.subscribe(name, { path: `objects/sse/${isTree ? 'tree' : 'ids'}`, params: { name, ...request }, list });
    return list;
  }

  closeList(name: string): void {
    const topic = this.topics.get(name);
    this.topics.delete(name);
    if (topic && (topic.request || !topic.isDue)) void this.send('POST', 'objects/sse/lists/close', { name });
  }

  /** Subscribes to a snapshot with a path of its own, such as "widgets", and to its changes. */
  openSnapshot(path: string, params: JsonMap): void {
    this.subscribe(path, { path, params });
  }

  /** Requests a list or a snapshot once more; the current one stays until then. */
  requestAgain(name: string): void {
    const topic = this.topics.get(name);
    if (topic) topic.isDue = true;
    this.schedule();
  }

  /** Has the next requests include the refused lists and snapshots. */
  retryRefused(): void {
    for (const topic of this.topics.values()) topic.isDue ||= !!topic.isRefused;
  }

  close(): void {
    if (this.isClosed) return;
    for (const [name, { list }] of this.topics) if (list) this.closeList(name);
    this.stream.stop();
  }

  private end() {
    this.isClosed = true;
    clearTimeout(this.retryTimer);
    for (const { reject } of this.pendingWatches) reject(new StaleAnswer());
    this.failures.emit(new StaleAnswer());
  }

  private handleEvent(event: StreamEvent) {
    if (event.type === 'subscription-hash') return this.handleHash();
    if (event.type === 'kill') return this.events.emit({ ...event, body: {} });
    if (!event.data.trim()) return;
    const content = parseCloudJson(event.data);
    const body = isJsonMap(content) ? content : {};
    if (this.apply(event.type, body)) this.events.emit({ ...event, body });
  }

  /** Called when the stream has connected. With a new hash, the cloud knows none of the earlier requests. */
  private handleHash() {
    clearTimeout(this.retryTimer);
    this.retryTimer = undefined;
    if (this.hash !== this.stream.hash) {
      this.hash = this.stream.hash;
      this.leavingIds.clear();
      for (const topic of this.topics.values()) {
        topic.list?.invalidate();
        topic.isDue = true;
        topic.request = undefined;
      }
      this.requestAnew([...this.subscriptions.keys()]);
    }
    this.schedule();
  }

  /** Returns false for a list that isn't open or doesn't fit. */
  private apply(type: string, body: JsonMap): boolean {
    const ids = readJsonPath(['objects'], body, 'integers') ?? [];
    if (type === 'add') this.documents.addObjects(body.objects, this.leavingIds);
    else if (type === 'update') this.documents.applyUpdates(body.updates);
    else if (type === 'remove') {
      this.forgetObjects(ids);
      this.documents.markMissing(ids);
    } else if (type === 'migration') {
      this.documents.drop(ids);
      this.requestAnew(ids);
    } else if (/^(list|tree)(_diff)?$/.test(type)) return this.applyList(type, body);
    return true;
  }

  private applyList(type: string, body: JsonMap): boolean {
    const name = String(body.name);
    const topic = this.topics.get(name);
    if (!topic?.list) return false;
    if (topic.list.apply(type, body)) return true;
    topic.list.invalidate();
    // An unreadable list would come back unchanged, again and again.
    if (!type.endsWith('_diff')) this.delayTopic(topic);
    this.requestAgain(name);
    return false;
  }

  /** Requests these objects in full once more. */
  private requestAnew(ids: readonly number[]) {
    for (const id of ids) {
      const subscription = this.subscriptions.get(id);
      if (!subscription) continue;
      subscription.agreedFields = subscription.request = undefined;
      this.dueIds.add(id);
    }
    this.schedule();
  }

  private forgetObjects(ids: readonly number[]) {
    for (const id of ids) {
      this.subscriptions.delete(id);
      this.dueIds.delete(id);
    }
    this.resolveWatches();
  }

  private subscribe(name: string, topic: Pick<Topic, 'path' | 'params' | 'list'>) {
    this.topics.set(name, { ...topic, isDue: true, request: undefined });
    this.schedule(true);
  }

  /** Sends all requests of the same tick together. After a failure they wait, unless something new is requested. */
  private schedule(isNew = false) {
    if (this.isScheduled || (this.retryTimer && !isNew)) return;
    this.isScheduled = true;
    queueMicrotask(() => {
      this.isScheduled = false;
      if (!this.isClosed && this.stream.hash) this.sendRequests();
    });
  }

  private sendRequests() {
    const groups = new Map<string, { fields: string[]; ids: number[] }>();
    for (const id of this.dueIds) {
      const { wantedFields, agreedFields, request } = this.subscriptions.get(id)!;
      if (request || this.leavingIds.has(id)) continue;
      this.dueIds.delete(id);
      const fields = [...wantedFields].filter((field) => !agreedFields?.has(field)).toSorted();
      if (agreedFields && !fields.length) continue;
      const key = fields.join();
      const group = groups.get(key) ?? { fields, ids: [] };
      group.ids.push(id);
      groups.set(key, group);
    }
    for (const { fields, ids } of groups.values())
      for (const batch of batchesOf(ids)) void this.requestObjects(batch, fields);
    for (const topic of this.topics.values()) if (topic.isDue && !topic.request) void this.requestTopic(topic);
  }

  private async requestObjects(ids: number[], fields: string[]) {
    const request = {};
    for (const id of ids) this.subscriptions.get(id)!.request = request;
    const outcome = await this.send('POST', 'objects/sse/add', { filter: { ids }, fields });
    if (!outcome) return;
    const answeredIds = ids.filter((id) => this.subscriptions.get(id)?.request === request);
    for (const id of answeredIds) this.subscriptions.get(id)!.request = undefined;
    if ('answer' in outcome) this.applyAnswer(answeredIds, fields, outcome.answer);
    else if (outcome.isFinal) this.rejectWatches(answeredIds, outcome.failure);
    else for (const id of answeredIds) this.dueIds.add(id);
    this.resolveWatches();
    this.schedule();
  }

  /** Remembers the fields that the cloud has agreed to send, and the objects without access. */
  private applyAnswer(ids: readonly number[], fields: readonly string[], answer: JsonMap) {
    for (const id of ids) {
      const subscription = this.subscriptions.get(id)!;
      subscription.agreedFields = new Set([...(subscription.agreedFields ?? []), ...fields]);
    }
    const missingIds = new Set(readJsonPath(['missing'], answer, 'integers'));
    runInAction(() => this.documents.markMissing(ids.filter((id) => missingIds.has(id))));
  }

  private async requestTopic(topic: Topic) {
    const request = {};
    topic.request = request;
    topic.isDue = topic.isRefused = false;
    const outcome = await this.send(topic.list ? 'POST' : 'GET', topic.path, topic.params);
    if (!outcome || topic.request !== request) return;
    topic.request = undefined;
    if ('failure' in outcome) topic[outcome.isFinal ? 'isRefused' : 'isDue'] = true;
    this.schedule();
  }

  /** Requests a list only after a pause, which counts as its request in flight. Delays no other request. */
  private delayTopic(topic: Topic) {
    const pause = {};
    topic.request = pause;
    setTimeout(() => {
      if (topic.request !== pause) return;
      topic.request = undefined;
      this.schedule();
    }, retryPause);
  }

  private async unsubscribe(ids: number[]) {
    for (const id of ids) this.leavingIds.add(id);
    if (!(await this.send('POST', 'objects/sse/remove', { ids }))) return;
    for (const id of ids) this.leavingIds.delete(id);
    this.schedule();
  }

  /** Undefined if the answer is stale. */
  private async send(method: string, path: string, params: JsonMap): Promise<Outcome | undefined> {
    const { hash } = this.stream;
    const isLate = () => this.isClosed || this.stream.hash !== hash;
    if (!hash) return undefined;
    try {
      const options = { method, params, quiet: true, headers: { 'Subscription-Hash': hash } };
      const answer = await this.services.newCabinet.accountRequest(path, options);
      return isLate() ? undefined : { answer };
    } catch (failure) {
      return isLate() ? undefined : this.handleFailure(failure);
    }
  }

  /** Unless the cloud has refused, objects, lists and snapshots are requested again after a pause. */
  private handleFailure(failure: unknown): Outcome | undefined {
    const status = Number(failureDetails(failure)?.http_status);
    if (isSubscriptionForgotten(failure)) {
      this.stream.startAfresh();
      return undefined;
    }
    if (!(failure instanceof BackgroundFailure)) {
      logLine(`--sse-- v4 ${this.kind}: ${failureName(failure)}`);
      this.failures.emit(failure);
    }
    const isFinal = status >= 400 && status < 500;
    if (!isFinal)
      this.retryTimer ??= setTimeout(() => {
        this.retryTimer = undefined;
        this.schedule();
      }, retryPause);
    return { failure, isFinal };
  }

  /** Rejects the calls of `watch` for objects that the cloud has refused, unless these are requested again. */
  private rejectWatches(ids: readonly number[], failure: unknown) {
    const refusedIds = new Set(ids.filter((id) => !this.dueIds.has(id)));
    const isRefused = (watch: PendingWatch) => watch.ids.some((id) => refusedIds.has(id));
    const refusedWatches = this.pendingWatches.filter(isRefused);
    this.pendingWatches = this.pendingWatches.filter((watch) => !isRefused(watch));
    for (const { reject } of refusedWatches) reject(failure);
  }

  /** Resolves the calls of `watch` that are complete. */
  private resolveWatches() {
    const { subscriptions, documents } = this;
    this.pendingWatches = this.pendingWatches.filter(({ ids, fields, resolve }) => {
      if (ids.some((id) => subscriptions.has(id) && !isServed(subscriptions.get(id)!, fields))) return true;
      resolve({ missing: ids.filter((id) => !subscriptions.has(id) || documents.isMissing(id)) });
      return false;
    });
  }
}

function isServed({ agreedFields }: Subscription, fields: Iterable<string>): boolean {
  if (!agreedFields) return false;
  for (const field of fields) if (!agreedFields.has(field)) return false;
  return true;
}

function batchesOf(ids: readonly number[]): number[][] {
  const count = Math.ceil(ids.length / batchSize);
  return Array.from({ length: count }, (_, i) => ids.slice(i * batchSize, (i + 1) * batchSize));
}
