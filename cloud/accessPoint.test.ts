import { connect } from 'node:net';
import type { AddressInfo } from 'node:net';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { checksumOf } from './accessPointFrames';
import { createCloud } from './createCloud';
import { serve } from './serve';

const cloud = createCloud([]);
let server: Awaited<ReturnType<typeof serve>>;
beforeAll(async () => void (server = await serve({ cloud, folder: 'none', port: 0 })));
afterAll(() => {
  server.closeAllConnections();
  server.close();
});
const request = (method: string, path: string, body: unknown) =>
  cloud.fetch(new Request(`http://ap.home.localhost${path}`, { method, body: JSON.stringify(body) }));
beforeEach(async () => void (await request('POST', '/phone', { ssid: 'qelvoControl_v4.0_AB' })));

/** The frame that sets the open network "Home". */
const setHome = Buffer.from(
  '71656c766f2d7365747570' +
    '0101000300' +
    '350800012001' +
    'f8000004' +
    '20486f6d65' +
    'f802000020' +
    '7fff0002030003',
  'hex',
);
const withSum = (bytes: Buffer) => {
  const sum = checksumOf(bytes);
  return Buffer.concat([bytes, Buffer.from([sum >> 8, sum & 0xff])]);
};

/** Sends a frame over a raw socket, as a phone does. */
function send(path: string, body: Buffer): Promise<{ head: string; body: Buffer }> {
  return new Promise((resolve, reject) => {
    const socket = connect((server.address() as AddressInfo).port, 'localhost');
    let all = Buffer.alloc(0);
    socket.on('error', reject);
    socket.on('data', (chunk) => {
      all = Buffer.concat([all, Buffer.from(chunk)]);
      const end = all.indexOf('\r\n\r\n');
      const length = Number(/content-length: (\d+)/i.exec(all.toString('latin1'))?.[1]);
      if (end < 0 || all.length < end + 4 + length) return;
      socket.destroy();
      resolve({ head: all.subarray(0, end).toString(), body: all.subarray(end + 4) });
    });
    const head = `Host: ap.home.localhost\r\nContent-type: application/octet-stream\r\nContent-length: ${body.length}`;
    socket.write(Buffer.concat([Buffer.from(`POST ${path} HTTP/1.1\r\n${head}\r\n\r\n`), body]));
  });
}

test('over a raw socket the controller takes a network, and returns its settings', async () => {
  expect(checksumOf(Buffer.from('123456789'))).toBe(0x4b37);
  const frame = withSum(setHome);
  expect([frame.length, frame.subarray(-2).toString('hex')]).toEqual([45, '7b40']);
  expect((await send('/set', frame)).body.subarray(0, 11).toString()).toBe('qelvo-setup');
  const { body } = await send('/get', Buffer.from([1, 2]));
  expect(body.toString('latin1')).toMatch(/AB1234567QC4.*Home/s);
  expect(body.readUInt16BE(body.length - 2)).toBe(checksumOf(body.subarray(0, -2)));
});

test('it refuses malformed frames', async () => {
  const missed = cloud.missed.length;
  const swapped = withSum(setHome);
  swapped.set(swapped.subarray(-2).toReversed(), swapped.length - 2);
  const miscounted = Buffer.from(setHome);
  miscounted[14] = 4;
  const tooLong = Buffer.from(setHome);
  tooLong[25] = 200;
  for (const frame of [swapped, withSum(miscounted), withSum(tooLong), Buffer.from([1])])
    expect((await fetchFrame(frame)).status).toBe(400);
  expect(cloud.missed.length - missed).toBe(4);
});
const fetchFrame = (body: Buffer, signal?: AbortSignal) =>
  cloud.fetch(
    new Request('http://ap.home.localhost/set', {
      method: 'POST',
      headers: { 'content-type': 'application/octet-stream' },
      body: new Uint8Array(body),
      signal,
    }),
  );

test('it doesn’t answer when it is out of reach, nor to a wrong password', async () => {
  await request('POST', '/phone', { ssid: 'Home' });
  await expect(fetchFrame(withSum(setHome), AbortSignal.timeout(50))).rejects.toThrow('Nobody answers');
  const wrong = new Request('http://ap.home.localhost/broadcast', {
    method: 'POST',
    body: JSON.stringify({ protocol: 'v1', ssid: 'Home', password: 'wrong' }),
    signal: AbortSignal.timeout(50),
  });
  await expect(cloud.fetch(wrong)).rejects.toThrow('Nobody answers');
});

test('it notices an aborted request also after a garbage collection', async () => {
  await request('POST', '/phone', { ssid: 'Home' });
  const call = fetchFrame(withSum(setHome), AbortSignal.timeout(100));
  await new Promise((resolve) => setTimeout(resolve, 20));
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  await expect(call).rejects.toThrow('Nobody answers');
});
