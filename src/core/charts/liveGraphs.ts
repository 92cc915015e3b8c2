import { observable, reaction, runInAction } from 'mobx';
import { isJsonMap, type Json } from '../json/json';
import { parseCloudJson } from '../json/order';
import { readJsonPath } from '../json/read';
import { logLine } from '../log/logLine';
import type { StreamEvent } from '../realtime/eventParser';
import type { EventStream, Streams } from '../realtime/eventStream';
import { displayOffset } from '../texts/displayTime';
import { LiveLine } from './liveLine';

const minute = 60_000;
/** How much more of the past is requested than drawn. */
export const spareTime = 30 * minute;
/** Debounces requests, since views mount and unmount in bursts. */
const debounceTime = 300;

/** The live lines that a chart needs of one object. */
export interface LiveRequest {
  objectId: number;
  lines: ReadonlyMap<number, 'line' | 'band'>;
  /** In milliseconds. */
  window: number;
}

/** The lines of one object, in the form of the stream's query. */
interface RequestedGraph {
  object_id: number;
  index: string[];
}

/** All live lines share one stream, since browsers allow few connections. */
export class LiveGraphs {
  private readonly requests = new Set<LiveRequest>();
  private readonly lines = new Map<string, LiveLine>();
  private readonly stream = observable.box<EventStream | undefined>(undefined, { deep: false });
  /** The cloud's clock minus `performance.now()`, by the latest time that it has sent. */
  private readonly cloudClock = observable.box(-Infinity);
  private requestKey: string | undefined = undefined;
  /** How much of the past is kept: the most ever requested, so that a tile has its day when its board comes back. */
  private keptTime = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private stopWatching: (() => void) | undefined;
  private isOver = false;

  constructor(private readonly streams: Pick<Streams, 'open'>) {}

  /** Subscribes to lines until the returned function is called. */
  show(request: LiveRequest): () => void {
    for (const [line, kind] of request.lines) this.lineOf(request.objectId, line, kind);
    this.requests.add(request);
    this.connectSoon();
    return () => {
      this.requests.delete(request);
      this.connectSoon();
    };
  }

  lineOf(object: number, line: number, kind: 'line' | 'band'): LiveLine {
    const key = `${object} ${line}`;
    let found = this.lines.get(key);
    if (!found) this.lines.set(key, (found = new LiveLine(kind === 'band')));
    return found;
  }

  /** Whether there has been no connection for a minute. */
  get isLost(): boolean {
    return this.stream.get()?.isLost ?? true;
  }

  /** How far the phone's clock is behind the cloud's. Readings can't tell: a controller's own clock may be wrong. */
  get delay(): number {
    return Math.max(0, performance.now() + this.cloudClock.get() - Date.now());
  }

  /** Opens a new connection. */
  restart(): void {
    this.stop();
    this.connectSoon();
  }

  private connectSoon() {
    clearTimeout(this.timer);
    if (!this.isOver) this.timer = setTimeout(() => this.connect(), debounceTime);
  }

  private connect() {
    const { lookback } = this;
    const graphs = this.requestedGraphs();
    const timezone = String(-displayOffset() / minute);
    const requestKey = JSON.stringify([graphs, timezone, lookback]);
    if (requestKey === this.requestKey) return;
    this.stop();
    if (!graphs.length) return;
    this.requestKey = requestKey;
    this.keptTime = Math.max(this.keptTime, lookback);
    const query = {
      // Computed at each connection, so that a reconnection requests no more of the past than the charts need.
      get raraz() {
        return String(Math.trunc((Date.now() - lookback) / 1000));
      },
      timezone,
      graphs: JSON.stringify(graphs),
    };
    const stream = this.streams.open('sse/graphs/real_time', { query });
    runInAction(() => this.stream.set(stream));
    this.stopWatching = reaction(displayOffset, () => this.connectSoon());
    stream.follow({
      event: (event) => this.stream.get() === stream && this.applyEvent(event, graphs),
      // The user has signed out.
      end: () => (this.isOver = this.stream.get() === stream),
    });
  }

  private stop() {
    this.stopWatching?.();
    this.requestKey = undefined;
    const stream = this.stream.get();
    runInAction(() => {
      this.stream.set(undefined);
      for (const line of this.lines.values()) line.prepareReconnect();
    });
    stream?.stop();
  }

  /** How much of the past to request: the time of the longest chart, and some to spare. */
  private get lookback(): number {
    return Math.max(40 * minute, spareTime + Math.max(0, ...Array.from(this.requests, ({ window }) => window)));
  }

  private requestedGraphs(): RequestedGraph[] {
    const objects = new Map<number, Set<number>>();
    for (const { objectId, lines } of this.requests) {
      const lineNumbers = objects.get(objectId) ?? new Set();
      for (const line of lines.keys()) objects.set(objectId, lineNumbers.add(line));
    }
    return Array.from(objects, ([id, lines]) => ({
      object_id: id,
      index: [...lines].sort((a, b) => a - b).map(String),
    }));
  }

  private applyEvent({ type, data }: StreamEvent, graphs: readonly RequestedGraph[]) {
    if (!data || type === 'subscription-hash') return;
    try {
      const message = parseCloudJson(data);
      runInAction(() => this.applyGraphs(message));
      if (type === 'create' && readJsonPath(['graphs'], message, 'map')) this.markReady(graphs);
    } catch (error) {
      logLine(`--sse-- real_time: не разобрал событие ${type}: ${error}`);
    }
  }

  private applyGraphs(message: Json) {
    const time = {
      begin: readJsonPath(['time', 'begin'], message, 'integer'),
      end: readJsonPath(['time', 'end'], message, 'integer'),
    };
    if (time.end) this.cloudClock.set(Math.max(this.cloudClock.get(), 1000 * time.end - performance.now()));
    for (const [object, lines] of Object.entries(readJsonPath(['graphs'], message, 'map') ?? {}))
      for (const [line, payload] of isJsonMap(lines) ? Object.entries(lines) : [])
        if (isJsonMap(payload)) this.lines.get(`${object} ${line}`)?.applyPayload(payload, time, this.keptTime);
  }

  private markReady(graphs: readonly RequestedGraph[]) {
    runInAction(() => {
      for (const { object_id: object, index } of graphs)
        for (const line of index) this.lines.get(`${object} ${line}`)!.isReady = true;
    });
  }
}
