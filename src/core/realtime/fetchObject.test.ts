import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ObjectKind } from '../model/typeCode';
import { fetchObject } from './fetchObject';
import { settle, startStreams, versions } from './testStreams';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: an object is loaded once, and no stream stays open for it', async (version) => {
  const { cloud, ...services } = startStreams(version);
  const fetch = async (id: number, kind?: ObjectKind) => {
    const answer = fetchObject(services, id, kind).catch((failure: unknown) => failure);
    await settle(31_000);
    return answer;
  };
  expect(await fetch(33)).toMatchObject({ id: 33, name: expect.any(String), type: 0x100c001 });
  expect(await fetch(660)).toMatchObject({ id: 660 });
  expect(await fetch(9999)).toMatchObject({ name: 'ServerFailure', details: { error: 5011, http_status: 404 } });
  cloud.fail(version === 'v3' ? 'sse/devices/:id' : 'sse/page', 'hang');
  expect(await fetch(33, 1)).toMatchObject({ name: 'TimeoutFailure' });
  expect([...cloud.streams.open].map(({ exchange }) => new URL(exchange.request.url).pathname)).toEqual(
    version === 'v3' ? [] : ['/api/v4/sse/session'],
  );
});
