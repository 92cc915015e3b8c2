import type { Account, Session } from './accounts';
import { toJsonText } from './answers';
import type { AnswerMap } from './answers';
import type { Exchange } from './cloud';

/** Runs when a stream opens; what it returns runs when the connection has gone. */
export type StreamHandler = (stream: Stream) => (() => void) | void;

const keepAlive = 15_000;

/** One connection of an event stream. */
export class Stream {
  readonly hash = Math.random().toString(36).slice(2, 14);
  readonly response: Response;
  isOpen = true;
  cleanUp?: () => void;

  private out!: ReadableStreamDefaultController<Uint8Array>;
  private readonly timer: ReturnType<typeof setInterval>;

  constructor(
    readonly exchange: Exchange,
    private readonly closed: () => void,
  ) {
    const body = new ReadableStream<Uint8Array>({
      start: (controller) => {
        this.out = controller;
      },
      cancel: () => this.close(),
    });
    this.response = new Response(body, {
      headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-store' },
    });
    this.timer = setInterval(() => this.write(': keep-alive\n\n'), keepAlive);
    exchange.request.signal.addEventListener('abort', () => this.close());
  }

  get user(): Account {
    return this.exchange.user;
  }
  get session(): Session {
    return this.exchange.session;
  }

  send(type: string, body: AnswerMap | string) {
    this.write(`event: ${type}\ndata: ${typeof body === 'string' ? body : toJsonText(body)}\n\n`);
  }

  write(text: string) {
    if (this.isOpen) this.out.enqueue(new TextEncoder().encode(text));
  }

  close() {
    if (!this.isOpen) return;
    this.isOpen = false;
    clearInterval(this.timer);
    this.cleanUp?.();
    this.closed();
    try {
      this.out.close();
    } catch {
      // the reader has gone first
    }
  }
}

/** All event streams that are open now. */
export class Streams {
  readonly open = new Set<Stream>();

  /** Starts a subscription: its hash, then what the handler sends. */
  start(exchange: Exchange, handler: StreamHandler): Response {
    const stream = new Stream(exchange, () => this.open.delete(stream));
    this.open.add(stream);
    stream.send('subscription-hash', stream.hash);
    stream.cleanUp = handler(stream) ?? undefined;
    return stream.response;
  }

  /** The stream that a request names by its hash. */
  byHash(hash: unknown): Stream | undefined {
    return [...this.open].find((stream) => stream.hash === hash);
  }

  /** Tells the streams of a session that it has ended. */
  endSession(token: string) {
    for (const stream of this.open)
      if (stream.session.token === token) {
        if (/sse\/(users\/sessions|session)$/.test(stream.exchange.request.url)) stream.send('kill', {});
        stream.close();
      }
  }

  closeAll() {
    for (const stream of this.open) stream.close();
  }
}
