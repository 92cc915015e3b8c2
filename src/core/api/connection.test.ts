import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { HttpRequest, HttpResponse } from '../../platform/http';
import { Loading } from '../loading';
import { OperationLog } from '../log/operationLog';
import { Access } from './access';
import { CloudConnection } from './connection';
import { Transport } from './transport';

const home = 'http://box.home';

/** A connection to a server that answers requests after `answersIn` ms, and checks if `isThere`. */
function start({ answersIn = Infinity, isThere = true, breaks = false } = {}) {
  const server = { isThere, asked: 0 };
  const answer: HttpResponse = { status: 502, headers: new Headers(), body: new Blob().stream() };
  const http = async (_request: HttpRequest) => {
    if (breaks) throw new TypeError('Failed to fetch');
    await new Promise((resolve) => Number.isFinite(answersIn) && setTimeout(resolve, answersIn));
    return answer;
  };
  const network = observable({
    isOn: true,
    ping: (_origin: string, signal: AbortSignal) => {
      server.asked++;
      return server.isThere
        ? Promise.resolve()
        : new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
    },
  });
  const lifecycle = observable({ isActive: true });
  const connection = new CloudConnection({ http, network, lifecycle }, { address: `${home}/` });
  const call = (url = `${home}/api/lamp`) => void connection.http({ url, method: 'POST' }).catch(() => {});
  const set = (state: { isOn?: boolean; isActive?: boolean }) =>
    runInAction(() => {
      network.isOn = state.isOn ?? network.isOn;
      lifecycle.isActive = state.isActive ?? lifecycle.isActive;
    });
  return { connection, server, call, set };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['no answer comes at all', { isThere: false }, true],
  ['requests break, and nothing else comes', { breaks: true, isThere: false }, true],
  ['each answer takes 9 s', { answersIn: 9_000 }, false],
  ['a gateway breaks the request', { breaks: true }, false],
])('when %s, the loss shows within 7 s or never', async (_, behaviour, isLost) => {
  const { connection, call } = start(behaviour);
  call();
  await vi.advanceTimersByTimeAsync(7_000);
  expect(connection.isLost).toBe(isLost);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(connection.isLost).toBe(isLost);
});

test('a request lost with the connection fails soon after its return, but an upload continues', async () => {
  const { connection, server } = start({ isThere: false, answersIn: 50_000 });
  const ended: string[] = [];
  const send = (name: string, body?: Blob) =>
    void connection.http({ url: `${home}/api/${name}`, method: 'POST', body }).then(
      () => ended.push(`${name} sent`),
      () => ended.push(`${name} failed`),
    );
  send('lamp');
  send('photo', new Blob(['photo']));
  await vi.advanceTimersByTimeAsync(30_000);
  expect([connection.isLost, ended]).toEqual([true, []]);
  server.isThere = true;
  await vi.advanceTimersByTimeAsync(5_000);
  expect([connection.isLost, ended]).toEqual([false, []]);
  connection.recordArrival(performance.now());
  await vi.advanceTimersByTimeAsync(5_000);
  expect(ended).toEqual(['lamp failed']);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ended).toEqual(['lamp failed', 'photo sent']);
});

test('a page repeats a request that was lost with the connection', async () => {
  const { connection, server } = start({ isThere: false });
  const transport = new Transport(connection.http, new Access(), new OperationLog());
  const call = { url: `${home}/api/lamps`, method: 'GET', path: 'lamps', isOfAccount: false };
  const ask = vi.fn(() => transport.exchange(call, () => ({})));
  const page = new Loading(ask);
  void page.load();
  await vi.advanceTimersByTimeAsync(15_000);
  server.isThere = true;
  await vi.advanceTimersByTimeAsync(10_000);
  expect([page.state, ask.mock.calls.length]).toEqual(['loading', 2]);
});

test('a slow answer survives a short loss of the connection', async () => {
  const { connection, server } = start({ answersIn: 25_000 });
  const answer = connection.http({ url: `${home}/api/lamp`, method: 'POST' });
  await vi.advanceTimersByTimeAsync(5_000);
  server.isThere = false;
  connection.suspectLoss();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(connection.isLost).toBe(true);
  server.isThere = true;
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await answer).toMatchObject({ status: 502 });
});

test('a lost server is found again by itself', async () => {
  const { connection, server, call } = start({ isThere: false });
  call();
  await vi.advanceTimersByTimeAsync(30_000);
  server.isThere = true;
  await vi.advanceTimersByTimeAsync(5_000);
  expect(connection.isLost).toBe(false);
});

test('a slow request triggers no check if it goes to another server, or if data arrives meanwhile', async () => {
  const { connection, server, call } = start({ isThere: false });
  call('http://elsewhere.home/news');
  call();
  await vi.advanceTimersByTimeAsync(2_000);
  connection.recordArrival(performance.now());
  await vi.advanceTimersByTimeAsync(60_000);
  expect([connection.isLost, server.asked]).toEqual([false, 0]);
});

test('without a network the connection is lost at once, until new data arrives', async () => {
  const { connection, server, set } = start({ isThere: false });
  const openedAt = performance.now();
  await vi.advanceTimersByTimeAsync(60_000);
  set({ isOn: false });
  expect(connection.isLost).toBe(true);
  connection.recordArrival(openedAt);
  expect(connection.isLost).toBe(true);
  server.isThere = true;
  // The network corrects a clock that was fast.
  vi.setSystemTime(Date.now() - 600_000);
  set({ isOn: true });
  await vi.advanceTimersByTimeAsync(0);
  expect(connection.isLost).toBe(false);
});

test('nothing is checked while the app is in the background', async () => {
  const { connection, server, call, set } = start({ isThere: false });
  call();
  await vi.advanceTimersByTimeAsync(3_000);
  set({ isActive: false });
  set({ isOn: false });
  await vi.advanceTimersByTimeAsync(60_000);
  set({ isOn: true });
  set({ isActive: true });
  await vi.advanceTimersByTimeAsync(60_000);
  expect([connection.isLost, server.asked]).toEqual([false, 1]);
});
