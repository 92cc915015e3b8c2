import type { Account, Session } from './accounts';
import { type AnswerMap, refuse, toJsonText } from './answers';
import type { Exchange } from './cloud';
import { Subscription } from './subscriptions';

/** Called when a stream opens; the returned function, when it closes. */
export type StreamHandler = (stream: Stream) => (() => void) | void;

/** Where a connection breaks: within the next event, within a character of it, or between CR and LF. */
export type Cut = 'event' | 'character' | 'line';

const keepAlive = 15_000;
const newHash = () => Math.random().toString(36).slice(2, 14);

/** One connection of an event stream. */
export class Stream {
  readonly hash = newHash();
  readonly response: Response;
  /** The objects that the client has received on this connection. */
  readonly sentIds = new Set<number>();
  /** The objects of a tree that the user has unfolded. */
  readonly unfoldedIds = new Set<number>();
  cutAt?: Cut;

  private output!: ReadableStreamDefaultController<Uint8Array>;
  private isOpen = true;
  private lastEvent = '';
  private readonly closeListeners: (() => void)[] = [];

  constructor(readonly exchange: Exchange) {
    const body = new ReadableStream<Uint8Array>({
      start: (controller) => {
        this.output = controller;
      },
      cancel: () => this.close(),
    });
    this.response = new Response(body, {
      headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-store' },
    });
    const timer = setInterval(() => this.write(': keep-alive\n\n'), keepAlive);
    this.whenClosed(() => clearInterval(timer));
    const { signal } = exchange.request;
    if (signal.aborted) this.close();
    else signal.addEventListener('abort', () => this.close());
  }

  get user(): Account {
    return this.exchange.user;
  }
  get session(): Session | undefined {
    return this.exchange.session;
  }

  whenClosed(listener: () => void) {
    if (this.isOpen) this.closeListeners.push(listener);
    else listener();
  }

  send(type: string, body: AnswerMap | string, id?: number) {
    const data = typeof body === 'string' ? body : toJsonText(body);
    this.lastEvent = `${id === undefined ? '' : `id: ${id}\n`}event: ${type}\ndata: ${data}\n\n`;
    if (!this.cutAt) return this.write(this.lastEvent);
    this.write(truncatedEvent(this.lastEvent, this.cutAt));
    this.close();
  }

  repeat() {
    this.write(this.lastEvent);
  }

  private write(bytes: string | Uint8Array) {
    if (this.isOpen) this.output.enqueue(typeof bytes === 'string' ? new TextEncoder().encode(bytes) : bytes);
  }

  close() {
    if (!this.isOpen) return;
    this.isOpen = false;
    for (const listener of this.closeListeners) listener();
    try {
      this.output.close();
    } catch {
      // The client has closed the stream first
    }
  }
}

function truncatedEvent(event: string, cut: Cut): Uint8Array {
  if (cut === 'line') {
    const text = event.replaceAll('\n', '\r\n');
    return new TextEncoder().encode(text.slice(0, text.indexOf('\r\n\r\n') + 1));
  }
  const bytes = new TextEncoder().encode(event);
  const multibyteIndex = bytes.findIndex((byte) => byte > 0x7f);
  return bytes.slice(0, cut === 'character' && multibyteIndex >= 0 ? multibyteIndex + 1 : bytes.length / 2);
}

/** Open event streams, the subscriptions of v4 clients, and faults that tests order. */
export class Streams {
  readonly open = new Set<Stream>();
  /** While this is set, every stream is refused; requests still work. */
  isStopped = false;
  /** Whether the next subscription gets its hash only after the first event. */
  sendsHashLast = false;
  private readonly subscriptions = new Map<string, Subscription>();

  /** Opens a stream whose subscription ends with the connection. */
  start(exchange: Exchange, handler: StreamHandler): Response {
    const stream = this.connect(exchange);
    try {
      this.sendWithHash(stream, stream.hash, () => {
        const onClose = handler(stream);
        if (onClose) stream.whenClosed(onClose);
      });
    } catch (refusal) {
      stream.close();
      throw refusal;
    }
    return stream.response;
  }

  /**
   * Opens a stream whose subscription outlives the connection: a request with its hash resumes it.
   * @param begin sends the first events of a new subscription
   */
  startOrResume(exchange: Exchange, begin: (subscription: Subscription) => void): Response {
    if (exchange.request.headers.get('subscription-hash')) return this.resume(exchange);
    const stream = this.connect(exchange);
    const subscription = new Subscription(newHash(), exchange, () => this.subscriptions.delete(subscription.hash));
    this.subscriptions.set(subscription.hash, subscription);
    subscription.attach(stream, 0);
    this.sendWithHash(stream, subscription.hash, () => begin(subscription));
    return stream.response;
  }

  private resume(exchange: Exchange): Response {
    const subscription = this.subscriptionOf(exchange);
    const stream = this.connect(exchange);
    stream.send('subscription-hash', subscription.hash);
    subscription.attach(stream, Number(exchange.request.headers.get('last-event-id') ?? 0));
    return stream.response;
  }

  private connect(exchange: Exchange): Stream {
    if (this.isStopped) throw refuse('streamsUnavailable', 503);
    const stream = new Stream(exchange);
    this.open.add(stream);
    stream.whenClosed(() => this.open.delete(stream));
    return stream;
  }

  /** Sends the hash of a stream and its first events, in the order that `sendsHashLast` asks for. */
  private sendWithHash(stream: Stream, hash: string, sendFirstEvents: () => void) {
    const isHashLast = this.sendsHashLast;
    this.sendsHashLast = false;
    if (!isHashLast) stream.send('subscription-hash', hash);
    sendFirstEvents();
    if (isHashLast) stream.send('subscription-hash', hash);
  }

  /** The subscription that a request names by its hash; refuses with 410 if there is none. */
  subscriptionOf({ request, session }: Exchange): Subscription {
    const subscription = this.subscriptions.get(request.headers.get('subscription-hash') ?? '');
    if (subscription?.session !== session) throw refuse('unknownStream', 410);
    return subscription!;
  }

  /** The stream that a v3 request names by its hash. */
  byHash(hash: unknown): Stream | undefined {
    return [...this.open].find((stream) => stream.hash === hash);
  }

  /** Sends an update of the account to all its v4 clients. */
  notifyAccount(user: Account, changes: AnswerMap) {
    for (const subscription of this.subscriptions.values())
      if (subscription.user === user && subscription.isForAccount) subscription.send('update', changes);
  }

  /** Tells a session's streams that it has ended, and closes them. */
  endSession(session: Session) {
    for (const stream of this.open) {
      if (stream.session !== session) continue;
      if (/sse\/(users\/sessions|session)$/.test(new URL(stream.exchange.request.url).pathname))
        stream.send('kill', '');
      stream.close();
    }
    for (const subscription of this.subscriptions.values()) if (subscription.session === session) subscription.close();
  }

  closeAll() {
    for (const stream of this.open) stream.close();
  }

  /** Breaks the connections of these streams within their next event. */
  cut(path: string, at: Cut = 'event') {
    for (const stream of this.streamsOf(path)) stream.cutAt = at;
  }

  /** Sends the last event again. */
  repeat(path: string) {
    for (const stream of this.streamsOf(path)) stream.repeat();
  }

  /** Forgets all subscriptions, as a restart of the cloud does. */
  forget() {
    for (const subscription of this.subscriptions.values()) subscription.close();
  }

  private streamsOf(path: string) {
    return [...this.open].filter((stream) => stream.exchange.request.url.includes(path));
  }
}
