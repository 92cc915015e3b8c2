import { when } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import { FormatFailure } from '../api/errors';
import { makeClients } from '../api/testClients';
import { approveSignIn, QrSignInWait, type TokenStream } from './qrSignIn';

afterEach(() => vi.useRealTimers());

const server = buildSettings.newCabinet.production;
type Listener = Parameters<TokenStream['follow']>[0];

test('a device that shows a code is let in by one that is signed in', async () => {
  const { cloud, start, signIn, platform } = makeDevice();
  const phone = await start();
  await signIn(phone);
  const { newCabinet, openTokenStream } = await makeDevice({ http: platform.http }).start();
  const wait = new QrSignInWait(server, newCabinet, openTokenStream);
  await wait.open();
  await expect.poll(() => cloud.streams.open.size).toBe(1);
  await expect(approveSignIn(phone.newCabinet, 'no such key')).rejects.toThrow('Confirmation key is invalid');
  await approveSignIn(phone.newCabinet, wait.key);
  await when(() => wait.phase === 'received');
  expect(cloud.sessions.get(wait.token)).toMatchObject({ account: { email: 'ann@home.test' }, cabinet: 'new' });
  expect(cloud.streams.open.size).toBe(0);
});

/** A wait with a stream that the test controls. */
async function waitOnStage() {
  const { newCabinet } = makeClients('new');
  const listeners: Listener[] = [];
  const keys: string[] = [];
  const wait = new QrSignInWait(server, newCabinet, async (_, key) => {
    keys.push(key);
    return { follow: (listener) => listeners.push(listener), stop: () => listeners.at(-1)?.end() };
  });
  await wait.open();
  return { wait, listeners, keys };
}

test.each([
  ['create', '{}', 'waiting'],
  ['create', '{"token":""}', 'waiting'],
  ['', '{"token":"t"}', 'waiting'],
  ['create', '[]', 'failed'],
  ['create', '{"token":7}', 'failed'],
  ['create', '{"tok', 'failed'],
  ['create', '{"token":"t"}', 'received'],
])('after the event "%s" with %s, the wait is %s', async (type, data, phase) => {
  const { wait, listeners } = await waitOnStage();
  listeners[0]!.event({ type, data });
  expect(wait.phase).toBe(phase);
});

test('a lost stream is opened again with the same key, a new code ends the old one', async () => {
  vi.useFakeTimers();
  const { wait, listeners, keys } = await waitOnStage();
  listeners[0]!.end();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(keys).toEqual([wait.key, wait.key]);
  await wait.open();
  expect(new Set(keys).size).toBe(2);
  listeners[1]!.event({ type: 'create', data: '{"token":"late"}' });
  listeners[1]!.failure(new FormatFailure('late'));
  expect(wait.phase).toBe('waiting');
  wait.close();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(keys.length).toBe(3);
});
