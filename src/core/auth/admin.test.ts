import { expect, test, vi } from 'vitest';
import type { Trouble } from '../../../cloud/troubles';
import { makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import type { App } from '../app';

const { production, develop } = buildSettings.newCabinet;
const ada = { email: ' ada@home.test ', password: 'warm-house-3' };
const key = 'admin_session_v1';

async function inConsole() {
  const device = makeDevice();
  const app = await device.start();
  await app.admin.signIn(ada, `${production}/`);
  await app.session.openConsole(app.admin.accountAddress);
  return { ...device, app };
}

test('enters an account and comes back, also after a restart in between', async () => {
  const { app, start, stored } = await inConsole();
  const { users, hasMore } = await app.admin.findUsers('home.test', 1);
  expect([users.length, hasMore]).toEqual([20, true]);
  const ann = users.find(({ email }) => email === 'ann@home.test')!;
  await app.session.enter(await app.admin.admissionTo(ann));
  app.session.open();
  expect((await stored()).account).toEqual({ email: 'ann@home.test', admin: 0 });

  const visit = await start();
  expect([visit.session.state, visit.session.account?.email]).toEqual(['signedIn', 'ann@home.test']);
  expect([visit.admin.isSignedIn, visit.admin.canEnterAccounts]).toEqual([true, true]);
  await visit.session.openConsole(visit.admin.accountAddress);
  expect([(await start()).session.state, visit.access.token]).toEqual(['admin', '']);
});

test.each<[string, string, (app: App, start: () => Promise<App>) => Promise<App>]>([
  ['at a start', 'admins/settings', (_, start) => start()],
  [
    'in the console',
    'users/list',
    (app) =>
      app.admin.findUsers('ann', 1).then(
        () => app,
        () => app,
      ),
  ],
])('a visit ends with the administrator’s session when that is refused %s', async (_, route, meet) => {
  const { app, cloud, start, stored, platform } = await inConsole();
  const ann = { id: cloud.account('ann@home.test', 'new')!.id, email: 'ann@home.test' };
  await app.session.enter(await app.admin.admissionTo(ann));
  app.session.open();
  await app.lastBoard.keep({});
  const clear = vi.fn<() => Promise<void>>(async () => {});
  platform.homeWidget = async () => ({ show: async () => {}, clear, onRefresh: () => () => {} });

  cloud.fail(route, { error: 3009 });
  const { session, access, login, lastBoard } = await meet(app, start);
  expect([session.state, session.account, access.token, login.fields.email]).toEqual(['signedOut', undefined, '', '']);
  expect(await stored()).toMatchObject({ account: null, token: undefined });
  expect([lastBoard.outline, await platform.secureStore.read(key)]).toEqual([undefined, undefined]);
  expect(clear).toHaveBeenCalled();
  expect((await start()).session.state).toBe('signedOut');
});

test('a user without an id does not keep the others away', async () => {
  const { app, cloud } = await inConsole();
  cloud.fail('users/list', { body: '{"users":[null,{"email":"ann@home.test"},{"id":"7"}]}' });
  expect((await app.admin.findUsers('', 1)).users.map(({ id }) => id)).toEqual([7]);
});

test.each<[string, (app: App) => unknown, Trouble | undefined, boolean]>([
  ['holds without a network', () => {}, 'drop', true],
  ['is over when the service refuses its token', () => {}, { error: 3009 }, false],
  ['is over without the right to list users', () => {}, { body: '{"permissions":{"users":{"get":false}}}' }, false],
  ['goes to no service but that of its cabinet', (app) => change(app, { server_url: production }), undefined, false],
  ['needs a bare address', (app) => change(app, { account_server_url: `${production}/` }), undefined, false],
  ['is asked about where its cabinet is', (app) => change(app, { account_server_url: develop }), undefined, false],
])('a stored session %s', async (_, spoil, trouble, holds) => {
  const { app, cloud, start, platform, sent } = await inConsole();
  await spoil(app);
  sent();
  if (trouble) cloud.fail('admins/settings', trouble);
  expect((await start()).admin.isSignedIn).toBe(holds);
  expect((await platform.secureStore.read(key)) !== undefined).toBe(holds);
  expect(sent()).toEqual(trouble ? ['adm.home.localhost admins/settings'] : []);
});

async function change({ platform: { secureStore } }: App, changes: object) {
  await secureStore.write(key, JSON.stringify({ ...JSON.parse((await secureStore.read(key))!), ...changes }));
}

test('explains its failures, and ends when its token is refused', async () => {
  const { app, cloud } = await inConsole();
  const search = () => app.admin.findUsers('ann', 1);
  for (const [trouble, message] of [
    [{ status: 502 }, 'Ошибка сервера Admin (502)'],
    [{ error: 1002 }, 'Недостаточно прав администратора'],
    [{ error: 3009 }, 'Неверный логин или пароль либо сессия Admin истекла'],
  ] as const) {
    expect(app.admin.isSignedIn).toBe(true);
    cloud.fail('users/list', trouble);
    await expect(search()).rejects.toThrow(message);
  }
  expect(app.admin.isSignedIn).toBe(false);
  await expect(search()).rejects.toThrow('Войдите как Admin');
  await expect(app.admin.signIn(ada, 'http://192.168.1.5')).rejects.toThrow('выберите облачный сервер HTTPS');
});

test("the old cabinet's administrator can act as a user, and keeps the own token", async () => {
  const device = makeDevice();
  const app = await device.start();
  await device.signIn(app, { email: 'ada@home.test', password: 'warm-house-3' });
  const { access, admin, session, settings } = app;
  const { token } = access;
  const id = (email: string) => device.cloud.account(email, 'old')!.id;

  device.cloud.fail('qelvo4_users/get_token', { body: '{"success":true}' });
  await expect(admin.useUserToken(id('otto@home.test'))).rejects.toThrow('Missing user token');
  device.cloud.fail('qelvo4_users/get_token', { body: JSON.stringify({ user_token: token }) });
  await admin.useUserToken(id('ada@home.test'));
  expect([access.token, admin.visitedUser]).toEqual([token, undefined]);

  await admin.useUserToken(id('otto@home.test'));
  await admin.useUserToken(id('ann@home.test'), 'Ann');
  expect([admin.visitedUser, session.isOwn]).toEqual(['Ann', false]);
  expect(device.cloud.sessions.get(access.token)?.account.email).toBe('ann@home.test');
  expect(device.cloud.calls.at(-1)?.params.token).toBe(token);
  admin.useOwnToken();
  expect([access.token, admin.visitedUser, session.isOwn]).toEqual([token, undefined, true]);

  for (const late of [10, 30]) device.cloud.fail('qelvo4_users/get_token', { late });
  await Promise.allSettled(['otto', 'ann'].map((name) => admin.useUserToken(id(`${name}@home.test`), name)));
  expect(admin.visitedUser).toBe('ann');
  app.login.openHome();
  session.tokenRefused();
  session.signInAgain();
  expect([session.state, session.needsSignIn, access.token]).toEqual(['signedIn', false, token]);

  await settings.change({ pushPlayerId: 'player-7' });
  await admin.useUserToken(id('ann@home.test'));
  await session.signOut('user');
  await expect.poll(() => device.cloud.calls.at(-1)?.params).toEqual({ player_id: 'player-7' });
});
