import { expect, test } from 'vitest';
import { AnswerFailure, ConnectionFailure } from '../../core/api/errors';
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

test('a key stays on the page if the cloud refuses a new one, but not if the answer is lost', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const apiKey = new ApiKey(oldCabinet);
  await apiKey.request();
  cloud.fail('v1/integration/token', { error: 5000010013 });
  await expect(apiKey.request()).rejects.toThrow(AnswerFailure);
  expect(apiKey.key).toHaveLength(32);
  cloud.fail('v1/integration/token', 'drop');
  await expect(apiKey.request()).rejects.toThrow(ConnectionFailure);
  expect(apiKey.key).toBeUndefined();
});

test('an answer that doesn’t say whether there is a key is a failure, not a missing key', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  cloud.oldCabinet('GET v1/integration/token', () => ({}));
  const { loading } = new ApiKey(oldCabinet);
  await loading.load();
  expect(loading.state).toBe('failed');
});
