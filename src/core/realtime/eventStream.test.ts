import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { HttpRequest } from '../../platform/http';
import { Access } from '../api/access';
import { OperationLog } from '../log/operationLog';
import { EventParser, type StreamEvent } from './eventParser';
import { type StreamOptions, Streams } from './eventStream';
import { startStreams } from './testStreams';

const encode = (text: string) => new TextEncoder().encode(text);

/** A connection to a server, written to by the test. */
class Connection {
  readonly headers: Record<string, string>;
  private out!: ReadableStreamDefaultController<Uint8Array>;
  private readonly body = new ReadableStream<Uint8Array>({ start: (out) => void (this.out = out) });

  constructor(readonly request: HttpRequest) {
    this.headers = request.headers!;
    request.signal!.addEventListener('abort', () => this.out.error(new Error('aborted')));
  }

  async send(data: string | Uint8Array) {
    this.out.enqueue(typeof data === 'string' ? encode(data) : data);
    await settle();
  }
  async cut() {
    this.out.close();
    await settle();
  }
  response(status: number, type: string) {
    return { status, headers: new Headers({ 'content-type': type }), body: this.body };
  }
}

const settle = () => vi.advanceTimersByTimeAsync(0);

interface Answer {
  status?: number;
  type?: string;
  body?: string;
  /** The delay of the answer in milliseconds. */
  late?: number;
}

function start(options: StreamOptions = {}, answers: (() => Answer)[] = []) {
  const connections: Connection[] = [];
  const access = new Access();
  access.switchTo({ cabinet: 'new', address: 'http://box.home', token: 'secret-token' });
  const lifecycle = observable({ isActive: true });
  const suspectLoss = vi.fn();
  const recordArrival = vi.fn();
  const connection = observable({ isLost: false, recordArrival, suspectLoss });
  const streams = new Streams({
    access,
    lifecycle,
    connection,
    operations: new OperationLog(),
    newCabinet: {
      streamRequest: (path, query, { headers } = {}) => ({
        url: `http://box.home/${path}?${new URLSearchParams(query as Record<string, string>)}`,
        headers: { ...headers },
      }),
      streamRefused() {},
    },
    http: async (request) => {
      const connection = new Connection(request);
      connections.push(connection);
      const { status = 200, type = 'Text/Event-Stream; charset=utf-8', body, late } = answers.shift()?.() ?? {};
      if (late) await new Promise((resolve) => setTimeout(resolve, late));
      const response = connection.response(status, type);
      if (body !== undefined) void connection.send(body).then(() => connection.cut());
      return response;
    },
  });
  const events: string[] = [];
  const failures: unknown[] = [];
  const stream = streams.open('sse/devices/list', options);
  const show = ({ type, data }: StreamEvent) => `${type}|${data}`;
  const end = vi.fn();
  const follow = () =>
    stream.follow({ event: (event) => events.push(show(event)), failure: (f) => failures.push(f), end });
  const setActive = (isActive: boolean) => runInAction(() => (lifecycle.isActive = isActive));
  const setLost = (isLost: boolean) => runInAction(() => (connection.isLost = isLost));
  return {
    stream,
    streams,
    access,
    recordArrival,
    suspectLoss,
    connections,
    events,
    failures,
    end,
    follow,
    setActive,
    setLost,
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['data: a\ndata: b\n\n', ['|a\nb\n']],
  ['event:update\r\ndata:  x\r\n\r\n', ['update| x\n']],
  [': keep-alive\n\nretry: 5\ndata\n\n', ['|', '|\n']],
  ['data: a\u2028b\n\ndata: lost', ['|a\u2028b\n']],
])('%j is cut into events, whole or character by character', (text, expected) => {
  for (const pieces of [[text], [...text]]) {
    const events: string[] = [];
    const parser = new EventParser(({ type, data }) => events.push(`${type}|${data}`), expect.unreachable);
    for (const piece of pieces) parser.feed(piece);
    expect(events).toEqual(expected);
  }
});

test('after a loss it resumes after the last event, or starts anew if the cloud has forgotten it', async () => {
  const { connections, events, failures, follow } = start({ resume: true }, [
    () => ({ status: 200 }),
    () => ({ status: 200 }),
    () => ({ status: 410, type: 'application/json', body: '{"error":3002}' }),
  ]);
  follow();
  await settle();
  await connections[0]!.send('event: subscription-hash\ndata: abc \n\nid: дом-41\ndata: 1\n\nid: 42\ndata: "');
  await connections[0]!.send(encode('ж').slice(0, 1));
  await connections[0]!.cut();
  await vi.advanceTimersByTimeAsync(4_999);
  expect(connections).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  // A header can't hold Cyrillic letters, but their bytes.
  const lastEventId = Buffer.from('дом-41').toString('latin1');
  expect(connections[1]!.headers).toEqual({ 'Subscription-Hash': 'abc', 'Last-Event-Id': lastEventId });
  await connections[1]!.send('event: subscription-hash\ndata: abc\n\nid: 42\ndata: 2\n\n');
  expect(events).toEqual(['subscription-hash|abc \n', '|1\n', 'subscription-hash|abc\n', '|2\n']);

  await connections[1]!.cut();
  await vi.advanceTimersByTimeAsync(5_000);
  await settle();
  expect(connections[3]!.headers).toEqual({});
  expect(failures).toEqual([]);
});

test('an unknown line causes a new connection, and the old one is ignored from then on', async () => {
  const { connections, events, follow } = start();
  follow();
  await settle();
  await connections[0]!.send('foo: bar\ndata: still here\n\n');
  await vi.advanceTimersByTimeAsync(5_000);
  expect(connections).toHaveLength(2);
  expect(connections[0]!.request.signal!.aborted).toBe(true);
  expect(events).toEqual(['|still here\n']);
});

test.each([
  [
    { status: 401, type: 'text/html', body: '<h1>' },
    { name: 'SessionFailure', details: { message: 'HTTP 401' } },
  ],
  [
    { status: 200, type: 'text/html' },
    { name: 'FormatFailure', message: 'Expected text/event-stream' },
  ],
])('an answer that is no stream, %j, is a failure and tried again', async (answer, failure) => {
  const { connections, failures, follow } = start({}, [() => answer]);
  follow();
  await settle();
  expect(failures).toMatchObject([failure]);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(connections).toHaveLength(2);
});

test('a minute without connection marks it as lost, until it is back', async () => {
  let isDown = true;
  const { stream, follow, setActive } = start(
    {},
    Array.from({ length: 40 }, () => () => ({ status: isDown ? 502 : 200, ...(isDown && { body: '' }) })),
  );
  follow();
  await vi.advanceTimersByTimeAsync(59_000);
  expect(stream.isLost).toBe(false);
  await vi.advanceTimersByTimeAsync(1_500);
  expect(stream.isLost).toBe(true);
  setActive(false);
  expect(stream.isLost).toBe(false);
  setActive(true);
  await vi.advanceTimersByTimeAsync(61_000);
  expect(stream.isLost).toBe(true);
  isDown = false;
  await vi.advanceTimersByTimeAsync(5_000);
  expect(stream.isLost).toBe(false);
});

test('the connection to a silent server fails after 30 s', async () => {
  const { failures, follow, connections } = start({}, [() => ({ status: 500 })]);
  follow();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(failures).toMatchObject([{ name: 'TimeoutFailure' }]);
  expect(connections[0]!.request.signal!.aborted).toBe(true);
});

test.each([
  [': keep-alive\n\n', 2],
  ['data: a\n\n', 1],
])('a minute of silence after %j makes %i connections', async (text, count) => {
  const { connections, follow } = start();
  follow();
  await settle();
  await connections[0]!.send(text);
  await vi.advanceTimersByTimeAsync(50_000);
  await connections[0]!.send('data: b\n\n');
  await vi.advanceTimersByTimeAsync(59_000);
  expect(connections).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(11_000);
  expect(connections).toHaveLength(count);
});

test.each([
  ['two keep-alives in 15 s', [15_000], 30_000],
  ['two that come together after those', [15_000, 0], 30_000],
  ['two that come together', [0], 60_000],
  ['two in 50 s', [50_000], 60_000],
])('after %s, silence triggers a check of the connection', async (_, pauses, limit) => {
  const { suspectLoss, connections, follow } = start();
  follow();
  await settle();
  await connections[0]!.send(': keep-alive\n\n');
  for (const pause of pauses) {
    await vi.advanceTimersByTimeAsync(pause);
    await connections[0]!.send(': keep-alive\n\n');
  }
  await vi.advanceTimersByTimeAsync(limit - 100);
  expect(suspectLoss).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  expect(suspectLoss).toHaveBeenCalledOnce();
});

test('a late answer counts for the time of its request, since the network may have gone down later', async () => {
  const { recordArrival, connections, follow } = start({}, [() => ({ late: 1_000 })]);
  const askedAt = performance.now();
  follow();
  await vi.advanceTimersByTimeAsync(1_000);
  await connections[0]!.send('data: a\n\n');
  expect(recordArrival.mock.calls).toEqual([[askedAt]]);
});

test('once the server is back it reconnects at once, unless data has just arrived', async () => {
  const { connections, follow, setLost } = start();
  follow();
  await settle();
  await vi.advanceTimersByTimeAsync(10_000);
  setLost(true);
  await connections[0]!.send('data: a\n\n');
  setLost(false);
  await settle();
  expect(connections).toHaveLength(1);
  await connections[0]!.cut();
  setLost(true);
  await vi.advanceTimersByTimeAsync(1_000);
  setLost(false);
  await settle();
  expect(connections).toHaveLength(2);
  for (const corrected of [0, 600_000]) {
    setLost(true);
    await vi.advanceTimersByTimeAsync(10_000);
    vi.setSystemTime(Date.now() - corrected);
    setLost(false);
    await settle();
  }
  expect(connections).toHaveLength(4);
});

test('the events before a broken character count, and a new connection follows', async () => {
  const { connections, events, follow } = start();
  follow();
  await settle();
  await connections[0]!.send(new Uint8Array([...encode('data: sound\n\ndata: '), 0xff, ...encode('\n\n')]));
  expect(events).toEqual(['|sound\n']);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(connections).toHaveLength(2);
});

test('a refused token is reported once for all streams', async () => {
  const { cloud, streams, told } = startStreams('v3');
  cloud.fail('sse/devices/list', { status: 401 });
  cloud.fail('sse/programs/list', { status: 401 });
  for (const path of ['sse/devices/list', 'sse/programs/list']) streams.open(path).follow({ event() {} });
  await vi.advanceTimersByTimeAsync(10);
  expect(told.refusedTokens).toBe(1);
});

test('it pauses in the background, returns at once, and ends with the account', async () => {
  const { access, connections, end, follow, setActive } = start();
  follow();
  await settle();
  setActive(false);
  expect(connections[0]!.request.signal!.aborted).toBe(true);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(connections).toHaveLength(1);
  setActive(true);
  await settle();
  expect(connections).toHaveLength(2);
  access.switchTo({ token: 'of-another' });
  expect(end).toHaveBeenCalledOnce();
  expect(connections[1]!.request.signal!.aborted).toBe(true);
  setActive(false);
  setActive(true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(connections).toHaveLength(2);
});

test('without a token nothing is sent until there is one', async () => {
  const { access, connections, streams } = start();
  access.switchTo({ token: '' });
  streams.open('sse/devices/list').follow({ event() {} });
  streams.open('auth/qr', { auth: false }).follow({ event() {} });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(connections.map(({ request }) => new URL(request.url).pathname)).toEqual(['/auth/qr']);
});

test('a listener that throws loses only its event; no log holds a secret value', async () => {
  const log = vi.spyOn(console, 'debug').mockReturnValue();
  const { connections, streams } = start();
  const seen: string[] = [];
  streams.open('sse/qr', { query: { code: 'one-time' }, secret: ['code'] }).follow({
    event: ({ data }) => {
      if (data === 'bad\n') throw new Error('unreadable');
      seen.push(data);
    },
  });
  await settle();
  await connections[0]!.send('data: bad\n\ndata: good\n\n');
  expect(seen).toEqual(['good\n']);
  expect(connections[0]!.request.url).toContain('one-time');
  expect(log.mock.calls.join()).toContain('sse/qr');
  expect(log.mock.calls.join()).not.toContain('one-time');
  log.mockRestore();
});
