import { expect, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { preferencesIn } from '../../platform/preferences';
import type { App } from '../app';
import type { JsonMap } from '../json/json';
import { SavedCameras } from '../settings/cameras';

const bea = { email: 'bea@home.test', password: 'warm-house-9' };

/** A phone whose stores the test can look into. Ann has just signed in there; Bea has an account too. */
async function annsPhone() {
  const [texts, secrets] = [new Map<string, string>(), new Map<string, string>()];
  const storeIn = (map: Map<string, string>) => ({
    read: async (key: string) => map.get(key),
    write: async (key: string, text: string) => void map.set(key, text),
    remove: async (key: string) => void map.delete(key),
  });
  const device = makeDevice({ preferences: preferencesIn(storeIn(texts)), secureStore: storeIn(secrets) });
  device.cloud.addAccount(bea.email, bea.password, ['new'], []);
  const app = await device.start();
  await device.signIn(app);
  app.login.openHome();
  return { ...device, app, keys: () => [...texts.keys(), ...secrets.keys()].sort() };
}

/** Fills every store on the phone with private data of the account. */
async function useAll({ lock, settings, listFilters, lastBoard, pushHistory, platform }: App) {
  await lock.setCode('1234');
  await settings.change({ timezone: 5, lowBatteryDate: new Date() });
  for (const list of ['Devices', 'Programms'] as const) await listFilters.write(list, []);
  await lastBoard.keep({});
  await pushHistory.add({ timeStamp: 'today', title: 'Leak', body: '', data: {} });
  await platform.files.append('pushList.txt', '{"timeStamp":"long ago","title":"Leak"}\n');
  await new SavedCameras(platform.preferences, platform.secureStore).put('', { uid: 'A', name: 'Porch', type: 1 });
}

test.each([
  ['has signed out', ({ session }: App) => session.signOut('user')],
  ['had to sign in again', async ({ session }: App) => session.signInAgain()],
])('the next account finds nothing of one that %s', async (_, leave) => {
  const { app, signIn, keys } = await annsPhone();
  await useAll(app);
  await leave(app);
  await signIn(app, bea);
  await expect.poll(keys).toEqual(['qelvo_cameras_v1', 'qelvo_setup_v1', 'qelvo_user_v1', 'user_token']);
  expect(await new SavedCameras(app.platform.preferences, app.platform.secureStore).load('')).toEqual([]);
  expect([await app.pushHistory.read(), await app.pushHistory.readOld()]).toEqual([[], []]);
  expect(app.settings.current).toMatchObject({ timezone: undefined, lowBatteryDate: undefined });
});

test('a user who signs in again keeps the access code, whatever the letter case of the e-mail', async () => {
  const { app, cloud, signIn } = await annsPhone();
  const written = { email: 'Ann@Home.test', password: 'warm-house-1' };
  cloud.addAccount(written.email, written.password);
  await app.lock.setCode('1234');
  app.session.signInAgain();
  await signIn(app, written);
  expect([app.session.account?.email, app.lock.hasCode]).toEqual([written.email, true]);
});

test('no request that an account has begun goes out in the name of the next one', async () => {
  const { app, cloud, signIn } = await annsPhone();
  const { newCabinet, session } = app;
  const set = (timezone: number) => newCabinet.v3Call('users/settings', 'PATCH', { appearance: { timezone } });
  cloud.fail('PATCH users/settings', { late: 300 });
  // The sign-out is still being reported to the cloud when the next account signs in.
  cloud.fail('GET users/sessions', { late: 600 });
  // Like a queue, which goes on after a failure
  const both = set(5)
    .catch(() => set(6))
    .catch(() => undefined);
  await session.signOut('user');
  await signIn(app, bea);
  await both;
  await new Promise((resolve) => setTimeout(resolve, 400));
  const appearance = async () => (await newCabinet.v3Call('users/settings', 'GET')).appearance;
  expect(await appearance()).not.toMatchObject({ timezone: 6 });
  // The request that was in flight has arrived.
  await session.signOut('user');
  await signIn(app);
  expect(await appearance()).toMatchObject({ timezone: 5 });
});

test('a session that somebody may have taken up again is not ended by a late sign-out', async () => {
  const { app, cloud, signIn, sent } = await annsPhone();
  let tell = (_answer: JsonMap) => {};
  const answer = new Promise<JsonMap>((resolve) => (tell = resolve));
  cloud.newCabinet('GET', 'users/sessions', () => answer);
  await app.session.signOut('user');
  await expect.poll(() => sent().join()).toContain('users/sessions');
  await signIn(app);
  tell({ sessions: [{ id: 1, current: true }] });
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(sent().join()).not.toContain('users/sessions');
});

test('a visit leaves no filter that names the visited user’s controllers', async () => {
  const { start, signIn } = makeDevice();
  const { login, admin, listFilters, ...app } = await start();
  await signIn({ login, ...app } as App, { email: 'ada@home.test', password: 'warm-house-3' });
  login.openHome();
  const filterOf = (name: string) => [{ type: '', name, cases: [], isEnabled: true }];
  await listFilters.write('Devices', filterOf('Own house'));
  await admin.useUserToken(101, 'Otto');
  await listFilters.write('Devices', filterOf('Otto’s house'));
  expect(await listFilters.read('Devices')).toEqual([]);
  admin.useOwnToken();
  expect(await listFilters.read('Devices')).toEqual(filterOf('Own house'));
});

test('a user who chooses to sign in again before the session is checked stays at the form', async () => {
  const { app, cloud, sent } = await annsPhone();
  const { session, notices } = app;
  cloud.fail('users/settings', 'hang');
  sent();
  const restored = session.restore();
  await expect.poll(() => sent().join()).toContain('users/settings');
  session.signInAgain();
  await restored;
  expect([session.state, notices.current]).toEqual(['signedOut', undefined]);
});
