import { expect, test, vi } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { memorySecureStore } from '../../platform/secureStore';
import { SavedAccount } from './savedAccount';

const ann = { email: 'ann@home.test', isAdmin: false, rememberMe: 1, token: 'abc' };

function start() {
  const preferences = memoryPreferences();
  const secureStore = memorySecureStore();
  return { preferences, secureStore, savedAccount: new SavedAccount(preferences, secureStore) };
}

test('the token is in the secure store, and is removed with the account', async () => {
  const { preferences, secureStore, savedAccount } = start();
  await savedAccount.save(ann);
  expect(await preferences.readText('qelvo_user_v1')).toBe('{"email":"ann@home.test","admin":0,"rememberme":1}');
  expect(await savedAccount.load()).toEqual(ann);
  await savedAccount.clear();
  expect(await savedAccount.load()).toBeUndefined();
  expect(await secureStore.read('user_token')).toBeUndefined();
});

test('an unreadable token is tried again at a later start', async () => {
  const { secureStore, savedAccount } = start();
  await savedAccount.save(ann);
  vi.spyOn(secureStore, 'read').mockRejectedValueOnce(new Error('Locked'));
  expect(await savedAccount.load()).toEqual({ ...ann, token: undefined });
  expect(await savedAccount.load()).toEqual(ann);
});

test('a change of e-mail address keeps the token, even one that can not be read now', async () => {
  const { secureStore, savedAccount } = start();
  await savedAccount.save(ann);
  const read = vi.spyOn(secureStore, 'read').mockRejectedValue(new Error('Locked'));
  await savedAccount.rename('new@home.test');
  read.mockRestore();
  expect(await savedAccount.load()).toEqual({ ...ann, email: 'new@home.test' });
});

test('whatever fails, no account gets the token of another', async () => {
  for (const step of ['write', 'remove'] as const) {
    const { secureStore, savedAccount } = start();
    await savedAccount.save(ann);
    vi.spyOn(secureStore, step).mockRejectedValueOnce(new Error('Full'));
    await savedAccount.save({ ...ann, email: 'bob@home.test', token: 'xyz' });
    expect((await savedAccount.load())?.token).toBeUndefined();
  }
});

test('a token without an account is removed at the start', async () => {
  const { secureStore, savedAccount } = start();
  await secureStore.write('user_token', 'left over');
  expect(await savedAccount.load()).toBeUndefined();
  expect(await secureStore.read('user_token')).toBeUndefined();
});
