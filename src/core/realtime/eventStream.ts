import { makeObservable, observable, reaction, runInAction } from 'mobx';
import type { Http, HttpResponse } from '../../platform/http';
import type { Lifecycle } from '../../platform/lifecycle';
import type { Access } from '../api/access';
import { isSuccessStatus, readJson } from '../api/answers';
import type { CloudConnection } from '../api/connection';
import { ConnectionFailure, failureDetails, FormatFailure, TimeoutFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { requestIdOf } from '../api/transport';
import type { JsonMap } from '../json/json';
import type { OperationLog } from '../log/operationLog';
import { withTimeout, type Turn, Turns } from '../turns';
import { EventParser, type StreamEvent } from './eventParser';
import { StreamRecord } from './streamRecord';

const answerLimit = 30_000;
const retryPause = 5_000;
const lostAfter = 60_000;
const shortestSilence = 20_000;
const longestSilence = 60_000;
/** Keep-alives this close together count as one. */
const keepAliveBurst = 1_000;

export interface StreamOptions {
  query?: JsonMap;
  /** False for a stream that needs no token. */
  auth?: boolean;
  /** A server other than the current one. */
  server?: string;
  /** Resumes after a loss where it stopped, if the cloud still knows the subscription. */
  resume?: boolean;
  /** The names of query values that must not be logged. */
  secret?: string[];
}

export interface StreamListener {
  event(event: StreamEvent): void;
  /** Called for each failed connection. The stream reconnects by itself. */
  failure?(failure: unknown): void;
  /** Called when the stream has stopped. */
  end?(): void;
}

/** The parts of the app that streams use. */
export interface StreamServices {
  http: Http;
  newCabinet: Pick<NewCabinetClient, 'streamRequest' | 'streamRefused'>;
  access: Access;
  lifecycle: Lifecycle;
  operations: OperationLog;
  /** Missing if the server isn't the account's. */
  connection?: Pick<CloudConnection, 'isLost' | 'recordArrival' | 'suspectLoss'>;
}

/** All event streams of one sign-in. */
export class Streams {
  private readonly openStreams = new Set<EventStream>();

  constructor(private readonly services: StreamServices) {}

  /** Creates a stream for a path such as "sse/devices/list". Nothing is sent before `follow`. */
  open(path: string, options: StreamOptions = {}): EventStream {
    const stream = new EventStream(this.services, path, options, () => this.openStreams.delete(stream));
    this.openStreams.add(stream);
    return stream;
  }

  stopAll(): void {
    for (const stream of this.openStreams) stream.stop();
  }
}

/**
 * One event stream. It reconnects after every loss, pauses while the app is in the background, and ends with the
 * account, token or server that it was opened for.
 */
export class EventStream {
  /** The cloud's id of this subscription, which its requests send along. */
  hash: string | undefined = undefined;
  /** Whether the app has been in the foreground for a minute without a connection. */
  isLost = false;
  private lastEventId: string | undefined;
  private lastDataAt = 0;
  private listener!: StreamListener;
  private record: StreamRecord;
  private connection = new AbortController();
  private readonly turns = new Turns();
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private lostTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly reactions: (() => void)[] = [];

  constructor(
    private readonly services: StreamServices,
    private readonly path: string,
    private readonly options: StreamOptions,
    /** Returns false if the stream has stopped already. */
    private readonly unregister: () => boolean,
  ) {
    this.record = this.newRecord();
    makeObservable(this, { hash: observable, isLost: observable });
  }

  follow(listener: StreamListener): void {
    const { access, lifecycle, connection } = this.services;
    this.listener = listener;
    this.reactions.push(
      reaction(
        () => access.epoch,
        () => this.stop(),
      ),
      reaction(
        () => lifecycle.isActive,
        (isActive) => (isActive ? this.resume() : this.suspend()),
      ),
      reaction(
        () => connection?.isLost,
        (isLost) => isLost || this.reconnect(),
      ),
    );
    this.connect();
  }

  stop(): void {
    if (!this.unregister()) return;
    for (const unwatch of this.reactions) unwatch();
    this.disconnect();
    this.endLoss();
    this.record.add('sseStopped');
    this.listener.end?.();
  }

  /** Starts a new subscription at once, because the cloud has forgotten this one. */
  startAfresh(): void {
    this.setHash(undefined);
    this.connect();
  }

  private suspend() {
    this.disconnect();
    this.endLoss();
    this.record.add('sseSuspended');
  }

  private resume() {
    this.record.add('sseResuming');
    this.connect();
  }

  /** Called when the server can be reached again. The old connection may hang for long. */
  private reconnect() {
    // The clock may have been set back meanwhile.
    if (this.retryTimer || Math.abs(Date.now() - this.lastDataAt) > retryPause) this.connect();
  }

  private disconnect() {
    this.turns.stop();
    clearTimeout(this.retryTimer);
    this.retryTimer = undefined;
    this.connection.abort();
  }

  /** Opens a connection in place of the previous one. */
  private connect() {
    this.disconnect();
    const { access, lifecycle } = this.services;
    if (!lifecycle.isActive) return;
    const turn = this.turns.next();
    this.lastDataAt = Date.now();
    this.record = this.newRecord();
    if (!this.options.resume) this.setHash(undefined);
    if (this.options.auth === false || access.token) void this.openConnection(turn);
    else {
      this.record.log('SKIP: токена ещё нет');
      this.connectLater(turn);
    }
  }

  private connectLater(turn: Turn) {
    if (turn.isOver || this.retryTimer) return;
    this.record.add('sseRetry', 'warning');
    this.record.log(`RECONNECT через ${retryPause / 1000} с`);
    this.retryTimer = setTimeout(() => this.connect(), retryPause);
  }

  private async openConnection(turn: Turn) {
    const { record } = this;
    const requestedAt = performance.now();
    try {
      const response = await this.sendRequest();
      if (turn.isOver) return;
      record.status = response.status;
      record.requestId = requestIdOf(response.headers);
      record.add('sseResponse', response.status < 400 ? 'info' : 'error');
      await checkResponse(response);
      if (turn.isOver) return;
      record.log('CONNECTED');
      record.add('sseConnected');
      this.endLoss();
      await this.read(response.body, turn, requestedAt);
      if (turn.isOver) return;
      record.log('DISCONNECTED');
      record.add('sseDisconnected', 'warning');
      this.beginLoss();
      this.connectLater(turn);
    } catch (failure) {
      if (!turn.isOver) this.handleFailure(failure, turn);
    }
  }

  private sendRequest(): Promise<HttpResponse> {
    const { query, server, auth, resume, secret } = this.options;
    const headers: Record<string, string> = {};
    if (resume && this.hash) headers['Subscription-Hash'] = this.hash;
    if (resume && this.lastEventId) headers['Last-Event-Id'] = headerBytes(this.lastEventId);
    const options = { server, anonymous: auth === false, headers };
    const request = this.services.newCabinet.streamRequest(this.path, query, options);
    this.record.address = request.url;
    this.record.add('sseConnecting');
    this.record.log(`GET ${withoutSecrets(request.url, secret)}`);
    this.connection = new AbortController();
    return withAnswerLimit(
      asConnectionFailure(this.services.http({ ...request, method: 'GET', signal: this.connection.signal })),
    );
  }

  private async read(body: ReadableStream<Uint8Array>, turn: Turn, requestedAt: number) {
    const decoder = new TextDecoder('utf-8', { fatal: true });
    const keepAlives = new KeepAlives();
    const parser = new EventParser(
      (event) => turn.isOver || this.handleEvent(event),
      (line) => {
        this.record.log(`ERROR data: ${line}`);
        this.connectLater(turn);
      },
      () => keepAlives.record(),
    );
    const reader = body.getReader();
    for (;;) {
      const nextChunk = asConnectionFailure(reader.read());
      const { done, value } = await (keepAlives.limit ? withAnswerLimit(nextChunk, keepAlives.limit) : nextChunk);
      if (done || turn.isOver) return;
      this.lastDataAt = Date.now();
      this.services.connection?.recordArrival(requestedAt);
      // Line by line, so that everything before a broken character counts.
      for (const line of linesOf(value)) parser.feed(decoder.decode(line, { stream: true }));
    }
  }

  private handleEvent(event: StreamEvent) {
    const hash = event.type === 'subscription-hash' && event.data.trim();
    if (hash && hash !== this.hash) this.setHash(hash);
    if (event.id !== undefined && !event.id.includes('\0')) this.lastEventId = event.id;
    if (event.data) this.record.countEvent();
    try {
      this.listener.event(event);
    } catch (error) {
      this.record.log(`ERROR invalid event: ${error}`);
    }
  }

  private handleFailure(failure: unknown, turn: Turn) {
    if (this.hash && isSubscriptionForgotten(failure)) return this.startAfresh();
    if (failure instanceof TimeoutFailure) this.services.connection?.suspectLoss();
    this.record.add('sseFailed', 'error', failure);
    this.record.log(`ERROR ${failure}`);
    this.beginLoss();
    this.connection.abort();
    const { server, auth } = this.options;
    this.services.newCabinet.streamRefused(failure, { server, anonymous: auth === false });
    this.listener.failure?.(failure);
    this.connectLater(turn);
  }

  private newRecord(): StreamRecord {
    const { operations } = this.services;
    return new StreamRecord(operations, this.path, operations.newId());
  }

  private setHash(hash: string | undefined) {
    runInAction(() => (this.hash = hash));
    this.lastEventId = undefined;
  }

  private endLoss() {
    clearTimeout(this.lostTimer);
    this.lostTimer = undefined;
    runInAction(() => (this.isLost = false));
  }

  private beginLoss() {
    this.lostTimer ??= setTimeout(() => runInAction(() => (this.isLost = true)), lostAfter);
  }
}

/** Learns from the keep-alives of a server how long it may be silent. Without keep-alives there is no limit. */
class KeepAlives {
  private lastAt: number | undefined;
  private longestPause = 0;

  /** The longest silence allowed; undefined without keep-alives. */
  get limit(): number | undefined {
    if (this.lastAt === undefined) return undefined;
    if (!this.longestPause) return longestSilence;
    return Math.min(Math.max(2 * this.longestPause, shortestSilence), longestSilence);
  }

  record(): void {
    const now = Date.now();
    const pause = now - (this.lastAt ?? now);
    if (pause > keepAliveBurst) this.longestPause = Math.max(this.longestPause, pause);
    this.lastAt = now;
  }
}

const lineFeed = 10;

function* linesOf(bytes: Uint8Array): Generator<Uint8Array> {
  for (let start = 0; start < bytes.length;) {
    const end = bytes.indexOf(lineFeed, start) + 1 || bytes.length;
    yield bytes.subarray(start, end);
    start = end;
  }
}

async function checkResponse({ status, headers, body }: HttpResponse) {
  if (!isSuccessStatus(status)) {
    const bytes = new Uint8Array(await withAnswerLimit(asConnectionFailure(new Response(body).arrayBuffer())));
    readJson({ status, headers, bytes, requestId: requestIdOf(headers) });
  }
  if (!headers.get('content-type')?.toLowerCase().startsWith('text/event-stream'))
    throw new FormatFailure('Expected text/event-stream');
}

/** Whether the cloud has forgotten the subscription. */
export const isSubscriptionForgotten = (failure: unknown) => failureDetails(failure)?.http_status === 410;

/** Rejects after the time limit. */
export function withAnswerLimit<T>(answer: Promise<T>, limitMs = answerLimit): Promise<T> {
  return withTimeout(
    () => answer,
    limitMs,
    () => new TimeoutFailure(limitMs),
  );
}

async function asConnectionFailure<T>(answer: Promise<T>): Promise<T> {
  try {
    return await answer;
  } catch (error) {
    throw new ConnectionFailure(error);
  }
}

/** Headers can hold only Latin letters, but the bytes of any text. */
function headerBytes(text: string): string {
  return String.fromCharCode(...new TextEncoder().encode(text));
}

function withoutSecrets(address: string, names: string[] = []): string {
  const url = new URL(address);
  for (const name of names) if (url.searchParams.has(name)) url.searchParams.set(name, '•••');
  return url.href;
}
