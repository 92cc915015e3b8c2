import { expect, test, vi } from 'vitest';
import { SessionFailure } from '../../../core/api/errors';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import { makeClients } from '../../../core/api/testClients';
import { Profile } from './profile';

test('a new name leaves an address alone that was changed elsewhere', async () => {
  const kept = { email: 'otto@home.test', name: 'Otto', phone: '+79001234567' };
  const legacyRequest = vi.fn<OldCabinetClient['legacyRequest']>(async () => ({ ...kept }));
  const profile = new Profile({ legacyRequest });
  await profile.answer.load();
  profile.change({ name: 'Otto B.' });
  kept.email = 'new@home.test';
  await profile.save();
  expect(legacyRequest.mock.lastCall).toMatchObject(['user/change_settings', { params: { ...kept, name: 'Otto B.' } }]);
});

test('whoever saves after the end of the session is asked to sign in again', async () => {
  const { access, cloud, oldCabinet, told } = makeClients('old');
  const profile = new Profile(oldCabinet);
  await profile.answer.load();
  cloud.signOut(access.token);
  await expect(profile.save()).rejects.toBeInstanceOf(SessionFailure);
  expect(told.refusedTokens).toBe(1);
});
