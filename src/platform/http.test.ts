import { expect, test } from 'vitest';
import { httpOver, isSecureAddress } from './http';

test.each([
  ['https://any.example', true],
  ['http://any.example', false],
  ['http://my.home.localhost:4180/api', true],
  ['http://my.home.localhost:9999', false],
  ['http://other.localhost:4180', false],
  ['http://my.home.localhost.example:4180', false],
  ['my.home.localhost', false],
])('%s counts as secure: %s', (address, isSecure) => {
  expect(isSecureAddress(address)).toBe(isSecure);
});

test('an abort ends a request without a response and a streaming body, and reaches the cloud', async () => {
  const abort = new AbortController();
  let isCancelled = false;
  const stream = new ReadableStream({ cancel: () => void (isCancelled = true) });
  const request = { url: 'https://a.example', method: 'GET', signal: abort.signal };
  const response = httpOver(() => new Promise(() => {}))(request);
  const { body } = await httpOver(async () => new Response(stream))(request);
  const reading = body.getReader().read();
  abort.abort();
  await expect(response).rejects.toThrow(expect.objectContaining({ name: 'AbortError' }));
  await expect(reading).rejects.toThrow(expect.objectContaining({ name: 'AbortError' }));
  expect(isCancelled).toBe(true);
});
