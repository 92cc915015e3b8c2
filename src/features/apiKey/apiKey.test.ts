import { expect, test, vi } from 'vitest';
import { AnswerFailure, DoubtFailure, TimeoutFailure } from '../../core/api/errors';
import { makeClients } from '../../core/api/testClients';
import { ApiKey } from './apiKey';

test('a key shows only its beginning until the user wants all of it, and survives a refused removal', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const apiKey = new ApiKey(oldCabinet);
  await apiKey.request();
  expect(apiKey.key).toHaveLength(32);
  expect(apiKey.shownKey).toBe(apiKey.key!.slice(0, 6) + '*'.repeat(26));
  apiKey.unmask();
  expect(apiKey.shownKey).toBe(apiKey.key);

  cloud.fail('DELETE v1/integration/token', { status: 500 });
  await expect(apiKey.revoke()).rejects.toThrow(AnswerFailure);
  expect([apiKey.exists, apiKey.key?.length, apiKey.isBusy]).toEqual([true, 32, false]);
  await apiKey.revoke();
  expect([apiKey.exists, apiKey.key]).toEqual([false, undefined]);
});

test('an answer that doesn’t say whether there is a key is a failure, not a missing key', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  cloud.oldCabinet('GET v1/integration/token', () => ({}));
  const { loading } = new ApiKey(oldCabinet);
  await loading.load();
  expect(loading.state).toBe('failed');
});

test('a key that was created or revoked is shown as such even if the response got lost', async () => {
  const { oldCabinet } = makeClients('old');
  const apiKey = new ApiKey(oldCabinet);
  await apiKey.loading.load();
  const send = oldCabinet.legacyRequest.bind(oldCabinet);
  const loseAnswer = () =>
    vi.spyOn(oldCabinet, 'legacyRequest').mockImplementationOnce(async (...request) => {
      await send(...request);
      throw new TimeoutFailure(0);
    });
  loseAnswer();
  await expect(apiKey.request()).rejects.toThrow(DoubtFailure);
  await expect.poll(() => apiKey.exists).toBe(true);
  await apiKey.request();
  loseAnswer();
  await expect(apiKey.revoke()).rejects.toThrow(TimeoutFailure);
  await expect.poll(() => [apiKey.exists, apiKey.key]).toEqual([false, undefined]);
});
