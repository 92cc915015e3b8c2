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
import type { EventStream, Streams } from './eventStream';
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

export interface Watched {
  /** Objects without access. */
  missing: number[];
}

/** An object that the channel subscribes to. */
interface Entry {
  readonly wanted: Set<string>;
  /** The fields that the cloud has agreed to send; undefined while it doesn't know the object. */
  agreed: Set<string> | undefined;
  /** Identifies the request in flight. */
  request: object | undefined;
}

/** A list that the cloud keeps current, or a snapshot with a path of its own. */
interface Topic {
  readonly path: string;
  readonly params: JsonMap;
  readonly list?: IdList;
  isDue: boolean;
  request: object | undefined;
}

interface Waiting {
  ids: readonly number[];
  fields: readonly string[];
  resolve(watched: Watched): void;
  reject(failure: unknown): void;
}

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
  private readonly entries = new Map<number, Entry>();
  /** The objects with fields that still have to be requested. */
  private readonly due = new Set<number>();
  /** The objects being unsubscribed. They aren't requested again before the cloud has answered: the two could race. */
  private readonly leaving = new Set<number>();
  private readonly topics = new Map<string, Topic>();
  private waiting: Waiting[] = [];
  private isScheduled = false;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly events = new Signal<ChannelEvent>();
  private readonly failures = new Signal<unknown>();

  constructor(
    private readonly services: ChannelServices,
    private readonly kind: 'session' | 'page',
    systems?: ObjectDocumentCache,
  ) {
    this.documents = new ObjectDocumentCache(systems);
    this.stream = services.streams.open(`sse/${kind}`, { resume: true });
    this.stream.follow({
      event: (event) => runInAction(() => this.take(event)),
      failure: (failure) => isForgotten(failure) || this.failures.emit(failure),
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

  /** Called with every failure, even a retried one, and with a `StaleAnswer` at the end. */
  onFailure(listener: (failure: unknown) => void): () => void {
    return this.failures.listen(listener);
  }

  /**
   * Subscribes to these fields of these objects. Resolves once the cloud has agreed; the objects themselves arrive in
   * `documents`.
   */
  watch(ids: readonly number[], fields: readonly string[]): Promise<Watched> {
    if (this.isClosed) return Promise.reject(new StaleAnswer());
    for (const id of ids) {
      const entry = this.entries.get(id) ?? { wanted: new Set(), agreed: undefined, request: undefined };
      this.entries.set(id, entry);
      for (const field of fields) entry.wanted.add(field);
      if (!isServed(entry, entry.wanted)) this.due.add(id);
    }
    this.schedule();
    return new Promise((resolve, reject) => {
      this.waiting.push({ ids: [...new Set(ids)], fields, resolve, reject });
      this.settle();
    });
  }

  unwatch(ids: readonly number[]): void {
    const known = ids.filter((id) => this.entries.get(id)?.agreed ?? this.entries.get(id)?.request);
    this.loseEntries(ids);
    this.documents.drop(ids);
    for (const batch of batchesOf(known)) void this.giveBack(batch);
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
  askAgain(name: string): void {
    const topic = this.topics.get(name);
    if (topic) topic.isDue = true;
    this.schedule();
  }

  close(): void {
    if (this.isClosed) return;
    for (const [name, { list }] of this.topics) if (list) this.closeList(name);
    this.stream.stop();
  }

  private end() {
    this.isClosed = true;
    clearTimeout(this.retryTimer);
    for (const { reject } of this.waiting) reject(new StaleAnswer());
    this.failures.emit(new StaleAnswer());
  }

  private take(event: StreamEvent) {
    if (event.type === 'subscription-hash') return this.noteHash();
    if (event.type === 'kill') return this.events.emit({ ...event, body: {} });
    if (!event.data.trim()) return;
    const content = parseCloudJson(event.data);
    const body = isJsonMap(content) ? content : {};
    if (this.apply(event.type, body)) this.events.emit({ ...event, body });
  }

  /** Called when the stream has connected. With a new hash, the cloud knows none of the earlier requests. */
  private noteHash() {
    clearTimeout(this.retryTimer);
    this.retryTimer = undefined;
    if (this.hash !== this.stream.hash) {
      this.hash = this.stream.hash;
      this.leaving.clear();
      for (const topic of this.topics.values()) {
        topic.list?.loseBase();
        topic.isDue = true;
        topic.request = undefined;
      }
      this.renew([...this.entries.keys()]);
    }
    this.schedule();
  }

  /** Returns false for a list that isn't open or doesn't fit. */
  private apply(type: string, body: JsonMap): boolean {
    const ids = readJsonPath(['objects'], body, 'integers') ?? [];
    if (type === 'add') this.documents.take(body.objects);
    else if (type === 'update') this.documents.patch(body.updates);
    else if (type === 'remove') {
      this.loseEntries(ids);
      this.documents.miss(ids);
    } else if (type === 'migration') {
      this.documents.drop(ids);
      this.renew(ids);
    } else if (/^(list|tree)(_diff)?$/.test(type)) {
      const name = String(body.name);
      const topic = this.topics.get(name);
      if (!topic?.list) return false;
      if (topic.list.apply(type, body)) return true;
      topic.list.loseBase();
      // An unreadable list would come back unchanged, again and again.
      if (!type.endsWith('_diff')) this.postpone(topic);
      this.askAgain(name);
      return false;
    }
    return true;
  }

  /** Requests these objects in full once more. */
  private renew(ids: readonly number[]) {
    for (const id of ids) {
      const entry = this.entries.get(id);
      if (!entry) continue;
      entry.agreed = entry.request = undefined;
      this.due.add(id);
    }
    this.schedule();
  }

  private loseEntries(ids: readonly number[]) {
    for (const id of ids) {
      this.entries.delete(id);
      this.due.delete(id);
    }
    this.settle();
  }

  private subscribe(name: string, topic: Pick<Topic, 'path' | 'params' | 'list'>) {
    this.topics.set(name, { ...topic, isDue: true, request: undefined });
    this.schedule();
  }

  /** Sends all requests of the same tick together; after a failure they wait. */
  private schedule() {
    if (this.isScheduled || this.retryTimer) return;
    this.isScheduled = true;
    queueMicrotask(() => {
      this.isScheduled = false;
      if (!this.isClosed && this.stream.hash) this.flush();
    });
  }

  private flush() {
    const groups = new Map<string, number[]>();
    for (const id of this.due) {
      const { wanted, agreed, request } = this.entries.get(id)!;
      if (request || this.leaving.has(id)) continue;
      this.due.delete(id);
      const fields = [...wanted].filter((field) => !agreed?.has(field)).toSorted();
      if (agreed && !fields.length) continue;
      if (!groups.get(fields.join())?.push(id)) groups.set(fields.join(), [id]);
    }
    for (const [fields, ids] of groups)
      for (const batch of batchesOf(ids)) void this.add(batch, fields ? fields.split(',') : []);
    for (const topic of this.topics.values()) if (topic.isDue && !topic.request) void this.requestTopic(topic);
  }

  private async add(ids: number[], fields: string[]) {
    const request = {};
    for (const id of ids) this.entries.get(id)!.request = request;
    const outcome = await this.send('POST', 'objects/sse/add', { filter: { ids }, fields });
    if (!outcome) return;
    const own = ids.filter((id) => this.entries.get(id)?.request === request);
    for (const id of own) {
      const entry = this.entries.get(id)!;
      entry.request = undefined;
      if ('answer' in outcome) entry.agreed = new Set([...(entry.agreed ?? []), ...fields]);
      else if (!outcome.isFinal) this.due.add(id);
    }
    if ('answer' in outcome) {
      const missing = new Set(readJsonPath(['missing'], outcome.answer, 'integers'));
      runInAction(() => this.documents.miss(own.filter((id) => missing.has(id))));
    } else if (outcome.isFinal) this.refuse(new Set(own.filter((id) => !this.due.has(id))), outcome.failure);
    this.settle();
    this.schedule();
  }

  private async requestTopic(topic: Topic) {
    const request = {};
    topic.request = request;
    topic.isDue = false;
    const outcome = await this.send(topic.list ? 'POST' : 'GET', topic.path, topic.params);
    if (!outcome || topic.request !== request) return;
    topic.request = undefined;
    if ('failure' in outcome && !outcome.isFinal) topic.isDue = true;
    this.schedule();
  }

  /** Delays no other request. */
  private postpone(topic: Topic) {
    const pause = {};
    topic.request = pause;
    setTimeout(() => {
      if (topic.request !== pause) return;
      topic.request = undefined;
      this.schedule();
    }, retryPause);
  }

  private async giveBack(ids: number[]) {
    for (const id of ids) this.leaving.add(id);
    if (!(await this.send('POST', 'objects/sse/remove', { ids }))) return;
    for (const id of ids) this.leaving.delete(id);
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
      return isLate() ? undefined : this.judge(failure);
    }
  }

  /** Refused requests aren't repeated; all others are, after three seconds. */
  private judge(failure: unknown): Outcome | undefined {
    const status = Number(failureDetails(failure)?.http_status);
    if (isForgotten(failure)) {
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

  private refuse(ids: ReadonlySet<number>, failure: unknown) {
    const isRefused = (waiting: Waiting) => waiting.ids.some((id) => ids.has(id));
    const refused = this.waiting.filter(isRefused);
    this.waiting = this.waiting.filter((waiting) => !isRefused(waiting));
    for (const { reject } of refused) reject(failure);
  }

  /** Resolves the calls of `watch` that are complete. */
  private settle() {
    const { entries, documents } = this;
    this.waiting = this.waiting.filter(({ ids, fields, resolve }) => {
      if (ids.some((id) => entries.has(id) && !isServed(entries.get(id)!, fields))) return true;
      resolve({ missing: ids.filter((id) => !entries.has(id) || documents.isMissing(id)) });
      return false;
    });
  }
}

/** Whether the cloud has forgotten the subscription. It is renewed silently. */
const isForgotten = (failure: unknown) => failureDetails(failure)?.http_status === 410;

function isServed({ agreed }: Entry, fields: Iterable<string>): boolean {
  if (!agreed) return false;
  for (const field of fields) if (!agreed.has(field)) return false;
  return true;
}

function batchesOf(ids: readonly number[]): number[][] {
  const count = Math.ceil(ids.length / batchSize);
  return Array.from({ length: count }, (_, i) => ids.slice(i * batchSize, (i + 1) * batchSize));
}
