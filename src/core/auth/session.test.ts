import { observable, reaction, runInAction } from 'mobx';
import { describe, expect, test, vi } from 'vitest';
import type { Trouble } from '../../../cloud/troubles';
import { ann, makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import { memorySecureStore } from '../../platform/secureStore';
import type { JsonMap } from '../json/json';

const otto = { email: 'otto@home.test', password: 'warm-house-2' };

/** A device on which someone has signed in, set this access code, and left the app. */
async function usedDevice(code?: string, account = ann) {
  const store = memorySecureStore();
  let isBroken = false;
  const unlessBroken =
    <T>(use: (key: string) => Promise<T>) =>
    (key: string) =>
      isBroken && key === 'security_pass' ? Promise.reject(new Error('Keychain')) : use(key);
  const secureStore = { ...store, read: unlessBroken(store.read), remove: unlessBroken(store.remove) };
  const device = makeDevice({ secureStore });
  const app = await device.start();
  await device.signIn(app, account);
  if (code) await app.lock.setCode(code);
  app.login.openHome();
  device.sent();
  return { ...device, breakCode: (isIt: boolean) => (isBroken = isIt) };
}

describe('a start with a stored account', () => {
  test.each<[string, Trouble | undefined, string]>([
    ['that holds', undefined, 'signedIn'],
    ['and no network', 'drop', 'signedIn'],
    ['and the page of a foreign network', { body: '<h1>Welcome to our hotel</h1>' }, 'signedIn'],
    ['and a cloud that is down', { status: 502 }, 'signedIn'],
    ['and a cloud that has failed', { status: 500 }, 'signedIn'],
    ['that is refused', { error: 3009 }, 'signedOut'],
    ['that waits for its confirmation', { body: '{"mail":true}' }, 'signedOut'],
  ])('%s', async (_, trouble, state) => {
    const { cloud, start, sent, stored } = await usedDevice();
    if (trouble) cloud.fail('users/settings', trouble);
    const { session, login, notices } = await start();
    expect([session.state, sent()]).toEqual([state, ['my.home.localhost users/settings']]);
    expect(login.fields.email).toBe(state === 'signedIn' ? '' : ann.email);
    expect((await stored()).account.email).toBe(ann.email);
    expect(notices.current === undefined).toBe(!trouble || state === 'signedOut');
  });

  test('of the old cabinet goes on when a gateway answers in the cloud’s place', async () => {
    const { cloud, start } = await usedDevice(undefined, otto);
    cloud.fail('user/info_about_systems', { status: 404 });
    expect((await start()).session.state).toBe('signedIn');
  });

  test('and an access code asks the cloud nothing before the code is right', async () => {
    const { start, sent } = await usedDevice('1234');
    const { session, lock } = await start();
    expect([session.state, sent()]).toEqual(['locked', []]);
    expect([await lock.isRight('0000'), await lock.isRight('1234')]).toEqual([false, true]);
    await session.unlock();
    expect([session.state, session.counter, sent().length]).toEqual(['signedIn', 0, 1]);
  });

  test('sends no request in the background, and shows no failure', async () => {
    const { platform, start, sent } = await usedDevice();
    Object.assign(platform.lifecycle, { isActive: false });
    const { session, notices } = await start();
    expect([session.state, sent(), notices.current]).toEqual(['signedIn', [], undefined]);
  });

  test('locks when the code can not be read, and keeps it', async () => {
    const { start, breakCode } = await usedDevice('1234');
    breakCode(true);
    const { session, lock, settings } = await start();
    await settings.change({ textScale: 1.2 });
    expect([session.state, await lock.isRight('1234')]).toEqual(['locked', false]);
    breakCode(false);
    const healthy = await start();
    expect([healthy.session.state, await healthy.lock.isRight('1234')]).toEqual(['locked', true]);
    breakCode(true);
    await healthy.lock.disable();
    expect((await start()).session.state).toBe('signedIn');
  });
});

test('a refusal is forgotten once the same account is let in', async () => {
  const { cloud, start } = await usedDevice();
  cloud.fail('users/settings', { error: 3009 });
  const { session, login } = await start();
  expect([login.message === undefined, login.fields.email]).toEqual([false, ann.email]);
  await session.restore();
  await session.signOut('user');
  expect([login.message, login.fields.email]).toEqual([undefined, '']);
});

test('a sign-out during the start does not wait until the cloud has been asked', async () => {
  const { cloud, start, sent } = await usedDevice();
  const { session } = await start();
  sent();
  cloud.fail('users/settings', 'hang');
  const restored = session.restore();
  await session.signOut('link');
  await restored;
  expect([session.state, sent()]).toEqual(['signedOut', []]);
});

test('a sign-out leaves nothing behind, and waits for no answer', async () => {
  const { cloud, start, stored } = await usedDevice('1234', otto);
  const { session, access, settings } = await start();
  await session.unlock();
  await settings.change({ pushPlayerId: 'player-7' });
  const pushes: unknown[] = [];
  const receive = ({ params }: { params: JsonMap }) => {
    pushes.push(params);
    return new Promise<never>(() => {});
  };
  cloud.oldCabinet('user/delete_push_settings', receive, { open: true });
  const { epoch } = access;
  await Promise.all([session.signOut('user'), session.signOut('endedByServer')]);
  expect([session.state, session.counter, access.epoch]).toEqual(['signedOut', 1, epoch + 1]);
  expect(await stored()).toMatchObject({ account: null, token: undefined, code: undefined });
  await expect.poll(() => pushes).toEqual([{ player_id: 'player-7' }]);
  expect((await start()).session.state).toBe('signedOut');
});

test('the end of a session leaves the account in place that another window has signed in with since', async () => {
  const { start, signIn, stored } = await usedDevice();
  const [window, otherWindow] = [await start(), await start()];
  await otherWindow.session.signOut('user');
  await signIn(otherWindow, otto);
  await window.session.signOut('endedByServer');
  expect(await stored()).toMatchObject({ account: { email: otto.email }, token: otherWindow.access.token });
});

test('wherever a sign-out is cut off, no account is left without its access code', async () => {
  const { platform, start, stored } = await usedDevice('1234');
  const { session } = await start();
  const left: string[][] = [];
  for (const store of [platform.preferences, platform.secureStore]) {
    const { remove } = store;
    store.remove = async (key) => {
      await remove(key);
      const { account, code } = await stored();
      left.push([account && 'account', code && 'code'].filter(Boolean));
    };
  }
  await session.signOut('user');
  expect(left).not.toContainEqual(['account']);
  expect([left[0], left.at(-1)]).toEqual([['code'], []]);
});

test.each([
  [otto, /user\/delete_push_settings/],
  [ann, /DELETE \S+users\/sessions\/\d/],
])(
  'an account that leaves at the lock is signed out there too, and its widget is empty (%o)',
  async (account, last) => {
    const { cloud, platform, start } = await usedDevice('1234', account);
    const clear = vi.fn<() => Promise<void>>(async () => {});
    platform.homeWidget = async () => ({ show: async () => {}, clear, onRefresh: () => () => {} });
    const { session, settings } = await start();
    await settings.change({ pushPlayerId: 'player-7' });
    await session.signOut('user');
    await expect.poll(() => cloud.calls.map(({ method, path }) => `${method} ${path}`).join()).toMatch(last);
    expect(clear).toHaveBeenCalled();
  },
);

test.each([
  [otto, /user\/delete_push_settings/],
  [ann, /DELETE \S+users\/sessions\/\d/],
])(
  'a user who leaves the app right after the sign-out is signed out there too, once back (%o)',
  async (account, last) => {
    const lifecycle = observable({ isActive: true });
    const { cloud, start, signIn } = makeDevice({ lifecycle });
    const app = await start();
    await signIn(app, account);
    app.login.openHome();
    await app.settings.change({ pushPlayerId: 'player-7' });
    const calls = () => cloud.calls.map(({ method, path }) => `${method} ${path}`).join();
    await app.session.signOut('user');
    runInAction(() => (lifecycle.isActive = false));
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(calls()).not.toMatch(last);
    runInAction(() => (lifecycle.isActive = true));
    await expect.poll(calls).toMatch(last);
  },
);

test('a sign-out ends the session in the new cabinet, unless others may share it', async () => {
  const { cloud, start } = await usedDevice();
  const { session, access, newCabinet, login } = await start();
  const own = access.token;
  // The home sends requests until it is gone, and must not see another cabinet.
  const seen: unknown[] = [];
  const stop = reaction(
    () => [access.cabinet, access.token !== '', session.state],
    (now) => {
      seen.push(now);
      newCabinet.v3Call('objects/query', 'POST').catch(() => undefined);
    },
  );
  await session.signOut('user');
  stop();
  expect(seen).toEqual([
    ['new', false, 'signedIn'],
    ['old', false, 'signedOut'],
  ]);
  await expect.poll(() => cloud.sessions.has(own)).toBe(false);
  expect(cloud.calls.filter(({ path }) => path.includes('query'))).toEqual([]);

  await session.useServer('new', buildSettings.newCabinet.production);
  await login.signInAsGuest();
  login.openHome();
  const shared = access.token;
  await session.signOut('user');
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(cloud.sessions.has(shared)).toBe(true);
});

test.each([
  ['user', 'old', buildSettings.oldCabinet.production],
  ['endedByServer', 'new', buildSettings.newCabinet.production],
] as const)('after a sign-out by %s the %s cabinet is in force', async (why, cabinet, address) => {
  const { start } = await usedDevice();
  const { session, access } = await start();
  await session.signOut(why);
  expect(access).toMatchObject({ cabinet, address, token: '' });
});

test('a refused token leads to the sign-in with the e-mail, and the account stays', async () => {
  const { cloud, start, stored } = await usedDevice();
  const { session, newCabinet, access, login, lastBoard } = await start();
  await lastBoard.keep({});
  cloud.signOut(access.token);
  await newCabinet.accountRequest('users/settings', { method: 'GET' }).catch(() => undefined);
  expect([session.state, session.needsSignIn]).toEqual(['signedIn', true]);
  session.signInAgain();
  expect([session.state, session.needsSignIn, login.fields.email]).toEqual(['signedOut', false, ann.email]);
  expect([(await stored()).account.email, lastBoard.outline]).toEqual([ann.email, undefined]);
});

test('what was pushed to an account stays while it signs in again, and goes with it', async () => {
  const { start, signIn } = await usedDevice();
  const app = await start();
  const { session, pushHistory } = app;
  const push = { timeStamp: 'today', title: 'Leak', body: '', data: {} };
  const countAfter = async (step: () => unknown) => {
    await pushHistory.clear();
    await pushHistory.add(push);
    await step();
    return (await pushHistory.read()).length;
  };
  const signInAgain = (account: typeof ann) => () => {
    session.signInAgain();
    return signIn(app, account);
  };
  expect(await countAfter(signInAgain(ann))).toBe(1);
  expect(await countAfter(signInAgain(otto))).toBe(0);
  expect(await countAfter(() => session.signOut('user'))).toBe(0);
});

test('an account on the server that the phone itself once ran is dropped at the start, and no other', async () => {
  const { start, stored } = await usedDevice('1234');
  const app = await start();
  const { test: serverUrl } = buildSettings.newCabinet;
  await app.settings.change({ serverUrl, localSystemUrl: 'http://localhost:47834' });
  expect((await start()).session.state).toBe('locked');
  await app.settings.change({ localSystemUrl: 'http://localhost:47833' });
  expect((await start()).session.state).toBe('signedOut');
  const settings = { local_system_url: null, serverUrl };
  expect(await stored()).toMatchObject({ account: null, code: undefined, settings });
});
