import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { makeDevice } from '../../../../tests/device';
import { SessionFailure } from '../../../core/api/errors';
import { SavedCameras } from '../../../core/settings/cameras';
import { Profile } from './profile';

const settled = () => new Promise((resolve) => setTimeout(resolve, 50));

async function open(account = { email: 'otto@home.test', password: 'warm-house-2' }) {
  const lifecycle = observable({ isActive: true });
  const device = makeDevice({ lifecycle });
  const app = await device.start();
  await device.signIn(app, account);
  app.login.openHome();
  const user = device.cloud.accounts.find(({ email }) => email === 'otto@home.test')!;
  const profile = new Profile(app);
  await profile.loading.load();
  return { ...device, app, user, profile, lifecycle };
}

test('a new name doesn’t undo an address that was changed elsewhere', async () => {
  const { user, profile, cloud } = await open();
  profile.change({ name: 'Otto B.' });
  user.email = 'new@home.test';
  await profile.save();
  const change = cloud.calls.find(({ path }) => path.endsWith('user/change_settings'));
  expect(change?.params).toMatchObject({ email: 'new@home.test', name: 'Otto B.', phone: '+79001234567' });
});

test('a change is saved even if the app goes to the background at once', async () => {
  const { profile, lifecycle, cloud } = await open();
  profile.change({ name: 'Otto B.' });
  const save = profile.save();
  runInAction(() => (lifecycle.isActive = false));
  await save;
  expect(cloud.calls.filter(({ path }) => path.endsWith('user/change_settings'))).toHaveLength(1);
});

test('a reload discards earlier edits, but keeps what is typed meanwhile', async () => {
  const { profile } = await open();
  profile.change({ phone: '+7' });
  const reload = profile.loading.load();
  profile.change({ name: 'Otto B.' });
  await reload;
  expect(profile).toMatchObject({ name: 'Otto B.', phone: '+79001234567' });
});

test.each([
  ['at once', 'new@home.test'],
  ['once it is confirmed', 'otto@home.test'],
])('this phone adopts a new address that takes effect %s, and keeps its cameras', async (_, first) => {
  const { user, profile, platform, cloud, stored } = await open();
  const cameras = new SavedCameras(platform.preferences, platform.secureStore);
  await cameras.put('otto@home.test', { uid: 'c1', name: 'Gate', type: 'brand', password: 'p1' });
  cloud.oldCabinet('user/change_settings', () => {
    user.email = first;
    return {};
  });
  profile.change({ email: 'new@home.test' });
  await profile.save();
  const address = async () => (await stored()).account.email;
  await settled();
  await expect.poll(address).toBe(first);
  user.email = 'new@home.test';
  await profile.loading.load();
  await expect.poll(address).toBe('new@home.test');
  expect(await cameras.load('new@home.test')).toMatchObject([{ uid: 'c1', password: 'p1' }]);
});

test('an administrator keeps their own address while visiting a user', async () => {
  const { app, user, profile, stored } = await open({ email: 'ada@home.test', password: 'warm-house-3' });
  await app.admin.useUserToken(user.id);
  await profile.loading.load();
  await settled();
  expect([profile.email, (await stored()).account.email]).toEqual(['otto@home.test', 'ada@home.test']);
});

test('a user who saves after the end of the session is asked to sign in again', async () => {
  const { app, cloud, profile } = await open();
  cloud.signOut(app.access.token);
  await expect(profile.save()).rejects.toBeInstanceOf(SessionFailure);
  expect(app.session.needsSignIn).toBe(true);
});
