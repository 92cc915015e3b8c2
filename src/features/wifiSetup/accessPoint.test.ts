/*
 * Tests the talk with a controller's access point, from the bytes of a frame up to the run that a
 * page shows. A cloud served in this process plays the controller, and `wifi` reaches it over a
 * TCP socket through `postRaw`. The tests of `AccessPointRun` use stub phones and fake timers
 * instead. The cloud and its faults are shared, so a test has to switch off each fault it sets.
 */
import { connect } from 'node:net';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { createCloud } from '../../../cloud/createCloud';
import { serve } from '../../../cloud/serve';
import { joinedNetwork } from '../../platform/joinedNetwork';
import { postRaw } from '../../platform/rawHttp';
import type { PhoneWifi } from '../../platform/wifi';
import { sendNetwork } from './accessPoint';
import { AccessPointRun } from './old/accessPointRun';
import { checksumOf, readFrame, registerIds, buildFrame } from './registers';

const cloud = createCloud([]);
let server: Awaited<ReturnType<typeof serve>>;
beforeAll(async () => {
  // Port 0 lets the system choose a free port, which `wifi.post` reads back from
  // `server.address()`.
  server = await serve({ cloud, folder: 'none', port: 0 });
  await post('/phone', { ssid: 'qelvoControl_v4.0_AB' });
});
afterAll(() => {
  // `close` alone stops new connections but waits for the open ones to end.
  server.closeAllConnections();
  server.close();
});
const post = (path: string, body: unknown) =>
  cloud.fetch(new Request(`http://ap.home.localhost${path}`, { method: 'POST', body: JSON.stringify(body) }));

const host = 'ap.home.localhost';
/**
 * Records every switch to Wi-Fi only and back, in order, for the socket test to compare.
 */
const binding: boolean[] = [];

/** A phone that sends its requests over a raw socket, as a real one does. */
const wifi = {
  // `push` returns the new length, so this always resolves to true and `sendNetwork` later
  // releases the binding.
  useWifiOnly: async (isOn: boolean) => binding.push(isOn) > 0,
  async post(path: string, body: Uint8Array) {
    const socket = connect((server.address() as AddressInfo).port, 'localhost');
    const chunks = socket[Symbol.asyncIterator]();
    try {
      const send = async (bytes: Uint8Array) => void socket.write(bytes);
      // Once the socket has ended, `value` is undefined and the empty array tells `postRaw` that
      // nothing more comes.
      const read = async () => new Uint8Array(((await chunks.next()).value as Buffer | undefined) ?? []);
      return await postRaw({ send, read }, host, path, body);
    } finally {
      socket.destroy();
    }
  },
} as unknown as PhoneWifi;

const home = { ssid: 'Home', password: 'warm-house' };

test('a frame has the format of the controllers, and anything else gives no registers', () => {
  expect(checksumOf(new TextEncoder().encode('123456789'))).toBe(0x4b37);
  const register = (id: number, text: string) => ({ id, data: new TextEncoder().encode(text) });
  const { marker, ssid, password } = registerIds;
  const frame = buildFrame([register(marker, '\x01'), register(ssid, 'Home'), register(password, '')]);
  expect([frame.length, ...frame.slice(-2)]).toEqual([45, 0x7b, 0x40]);
  expect(readFrame(frame)).toHaveLength(3);

  // Each of these spoils one thing in a good frame: the order of the two checksum bytes, a byte
  // set to 200 in a frame of only 45, or the first byte. The loop adds a frame cut to 30 bytes and
  // an empty one.
  const swapped = Uint8Array.from([...frame.slice(0, -2), 0x40, 0x7b]);
  const tooLong = frame.with(25, 200);
  const otherMagic = frame.with(0, 0);
  for (const wrong of [swapped, tooLong, otherMagic, frame.slice(0, 30), new Uint8Array()])
    expect(readFrame(wrong)).toBeUndefined();
});

test('over a real socket a controller accepts the network, or is found to have kept another', async () => {
  // The spaces are sent too, but the name comes back trimmed. `sendNetwork` trims its own copy
  // before comparing, so this counts as applied.
  expect(await sendNetwork(wifi, { ...home, ssid: ' Home ' })).toEqual({ serial: 'AB1234567QC4', ...home });
  const { faults } = cloud.accessPoint;
  faults.keeps = 'Old network';
  await expect(sendNetwork(wifi, home)).rejects.toMatchObject({ kind: 'notApplied' });
  faults.keeps = undefined;
  // A frame with a wrong checksum reads as undefined. That is ignored after `/set`, but after
  // `/get` it becomes `noAnswer`.
  faults.breaksChecksum = true;
  await expect(sendNetwork(wifi, home)).rejects.toMatchObject({ kind: 'noAnswer' });
  faults.breaksChecksum = false;
  // Three attempts, each with a true and a false: the binding is released after the two failures
  // as well.
  expect(binding).toEqual([true, false, true, false, true, false]);
  // The credentials are checked before the phone is bound to Wi-Fi, so this attempt fails with a
  // plain `RangeError`.
  await expect(sendNetwork(wifi, { ssid: 'Home', password: 'short' })).rejects.toThrow(RangeError);
});

test('another try counts as running from its first moment', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const silent = { useWifiOnly: async () => true, post: () => Promise.reject(new Error('No connection')) };
  const run = new AccessPointRun(silent as unknown as PhoneWifi, { isActive: true }, home);
  run.start();
  await vi.advanceTimersByTimeAsync(600);
  expect(run.state).toBe('failed');
  run.start();
  // No time passes between `start` and this check, so the old failure must be replaced
  // synchronously.
  expect(run.state).toBe('running');
  run.cancel();
  expect(run.state).toBe('failed');
});

test('a controller that answers after "Cancel" has been set up', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // An empty frame reports no SSID, and `sendNetwork` only objects to an SSID that differs, so
  // this answer counts as success.
  const post = () => new Promise((resolve) => setTimeout(() => resolve(buildFrame([])), 1000));
  const slow = { useWifiOnly: async () => true, post };
  const run = new AccessPointRun(slow as unknown as PhoneWifi, { isActive: true }, home);
  run.start();
  await vi.advanceTimersByTimeAsync(1000);
  run.cancel();
  expect(run.state).toBe('failed');
  // Cancelling shows a failure at once, but the answer still under way may turn it into success.
  await vi.advanceTimersByTimeAsync(2000);
  expect(run.state).toBe('done');
});

// The first answer shows that the status is ignored, the header's case doesn't matter and the body
// is cut to its 4 bytes. The others have no length, a huge one, or 9 where only 4 bytes follow,
// and give undefined.
test.each([
  ['HTTP/1.1 500 No\r\ncontent-LENGTH: 4\r\n\r\nbodyrest', 'body'],
  ['HTTP/1.1 200 OK\r\n\r\nbody', undefined],
  ['HTTP/1.1 200 OK\r\nContent-Length: 99999999\r\n\r\nbody', undefined],
  ['HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nbody', undefined],
])('an answer in pieces: %j', async (answer, expected) => {
  // Pieces of up to seven characters split header lines and body between reads; `[^]` matches line
  // breaks too.
  const pieces = answer.match(/[^]{1,7}/g)!;
  const read = async () => new TextEncoder().encode(pieces.shift() ?? '');
  const body = await postRaw({ send: async () => {}, read }, host, '/get', Uint8Array.of(1, 2));
  expect(body && new TextDecoder().decode(body)).toBe(expected);
});

test('a phone’s placeholders are no network', () => {
  // The name is trimmed, and the address is put in lower case with each part padded to two digits,
  // so `b` becomes `0b`.
  expect(joinedNetwork(' Home ', 'aa:b:CC:d:e:ff', 2437)).toEqual({
    ssid: 'Home',
    bssid: 'aa:0b:cc:0d:0e:ff',
    megahertz: 2437,
  });
  // A placeholder address is dropped while the name stays, but a placeholder name makes the whole
  // network hidden.
  expect(joinedNetwork('Home', '02:00:00:00:00:00', undefined)).toEqual({ ssid: 'Home' });
  expect(joinedNetwork('<unknown ssid>', undefined, 2437)).toBe('hidden');
});
