import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { ann, makeDevice } from '../../../tests/device';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { Hub } from '../../core/hub';
import type { HomeWidget } from '../../platform/homeWidget';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { Services } from '../../ui/services';
import type { AccountHub } from '../accountHub';
import { beginWithFirstPage } from './begin';
import followEmail from './begin/accountEmail';
import reloadSettings from './begin/accountSettings';
import beginUpdates from './begin/appUpdate';
import loadTariffs from './begin/billing';
import beginHomeWidget from './begin/homeWidget';
import saveLastBoard from './begin/lastBoard';
import beginOldHome from './begin/oldHome';

test.each([
  ['the app is in the foreground', 'new', '/object/33'],
  ['the old cabinet’s tiles have loaded', 'old', '/main'],
])('a start at any page of the account looks for a newer catalog, once %s', async (_, cabinet, address) => {
  const lifecycle = observable({ isActive: cabinet === 'old' });
  const hasFavourites = observable.box(cabinet === 'new');
  const navigator = observable({ address: '/login', top: { kind: 'page' }, isMoving: false });
  const checkForUpdate = vi.fn<() => Promise<void>>(async () => {});
  const begin = vi.fn<(run: () => () => void) => void>((run) => void run());
  const app = {
    session: { state: 'signedIn' },
    access: { cabinet },
    messages: { release: async () => {} },
    prompts: { showInTurn: (show: () => Promise<void>) => show() },
    foreground: new Foreground(lifecycle),
    catalogs: { checkForUpdate },
  };
  const hub = { current: { begin, dashboard: { board: { isLoaded: false } }, hasFavourites } };
  beginWithFirstPage(app as unknown as App, hub as unknown as AccountHub, navigator as unknown as AppNavigator);
  expect(begin).not.toHaveBeenCalled();
  runInAction(() => (navigator.address = address));
  expect(begin).toHaveBeenCalledOnce();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(checkForUpdate).not.toHaveBeenCalled();
  runInAction(() => {
    lifecycle.isActive = true;
    hasFavourites.set(true);
  });
  await expect.poll(() => checkForUpdate.mock.calls.length).toBe(1);
});

const otto = { email: 'otto@home.test', password: 'warm-house-2' };

test('a newer version is offered once the reminder of low batteries and the offer to move are closed', async () => {
  const { cloud, start, signIn } = makeDevice();
  cloud.appVersion = '99.0';
  const account = cloud.account(otto.email, 'old')!;
  account.isOfferedMove = true;
  account.oldHome.put(4001, 1890, 'Attic', 3012, { 'state.power.quality': 1 });
  const app = await start();
  await signIn(app, otto);
  const { messages } = app;
  void messages.release();
  const close: (() => void)[] = [];
  const navigator = { sheet: () => new Promise<void>((resolve) => close.push(resolve)) };
  const services = { app, navigator } as unknown as Services;
  beginUpdates(services);
  beginOldHome(services);
  await expect.poll(() => close.length).toBe(1);
  close[0]!();
  await expect.poll(() => messages.current).toBeDefined();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(close).toHaveLength(1);
  messages.current!.close(false);
  await expect.poll(() => close.length).toBe(2);
});

test.each([
  ['is offered the new one once the account may use it', false, { isOfferedMove: true }, 'va3-offer'],
  ['isn’t offered the new one after the offer was withdrawn', true, { isOfferedMove: false }, undefined],
  ['is only told that the account has moved', true, { movedTo: 'https://my.home.localhost' }, 'va3-moved'],
])('a user who stays signed in to the old cabinet %s', async (_, wasOffered, news, message) => {
  const { cloud, start, signIn } = makeDevice();
  const account = cloud.account(otto.email, 'old')!;
  account.isOfferedMove = wasOffered;
  await signIn(await start(), otto);
  Object.assign(account, news);
  const app = await start();
  beginOldHome({ app } as Services);
  const { settings, messages } = app;
  const isOffered = message === 'va3-offer';
  await expect
    .poll(() => [settings.current.moveUrl !== undefined, messages.current?.message.id])
    .toEqual([isOffered, message]);
});

test('an administrator sees the tariff of the visited user, whose home isn’t shown on the widget', async () => {
  const admin = observable({ visitedUser: undefined as string | undefined });
  const load = vi.fn<() => Promise<void>>(async () => {});
  let refresh = async () => {};
  const widget: HomeWidget = {
    show: vi.fn<HomeWidget['show']>(async () => {}),
    clear: async () => {},
    onRefresh: (ask) => {
      refresh = ask;
      return () => {};
    },
  };
  const platform = { homeWidget: async () => widget, lifecycle: { isActive: true } };
  const session = {
    get isOwn() {
      return admin.visitedUser === undefined;
    },
  };
  const app = { access: { cabinet: 'old' }, admin, connection: {}, platform, session, theme: { brand: {} } };
  const services = { app, hub: { billing: { load } } } as unknown as Services;
  loadTariffs(services);
  beginHomeWidget(services);
  const shown = vi.mocked(widget.show).mock.calls;
  await expect.poll(() => shown.length).toBeGreaterThan(0);
  shown.length = 0;
  runInAction(() => (admin.visitedUser = 'ann@home.test'));
  await refresh();
  expect([load.mock.calls.length, shown]).toEqual([2, []]);
});

test('the tariffs are loaded again once a lost connection is back', () => {
  const connection = observable({ isLost: false });
  const load = vi.fn<() => Promise<void>>(async () => {});
  const app = { access: { cabinet: 'old' }, admin: {}, connection };
  loadTariffs({ app, hub: { billing: { load } } } as unknown as Services);
  for (const isLost of [true, false]) runInAction(() => (connection.isLost = isLost));
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([
  ['an account’s', false],
  ['no guest’s', true],
])('the next start finds %s board and count of attention', (_, isDemo) => {
  const keep = vi.fn<(outline: object) => Promise<void>>();
  const foreground = { beforePause: () => () => {} };
  const app = { access: { cabinet: 'new', token: 'T' }, session: { isDemo }, lastBoard: { keep }, foreground };
  const hub = { dashboard: { board: { isLoaded: true }, outline: {} }, accountFeed: { attention: 2 } };
  saveLastBoard({ app, hub } as unknown as Services);
  expect(keep.mock.calls).toEqual(isDemo ? [] : [[{ attention: 2 }]]);
});

test('a user who has changed the e-mail address on another phone keeps the access code at the next sign-in', async () => {
  const { cloud, start, signIn, stored } = makeDevice();
  const app = await start();
  await signIn(app);
  await app.lock.setCode('1234');
  app.login.openHome();
  const hub = new Hub(app);
  const end = followEmail({ app, hub } as Services);
  const email = 'new@home.test';
  cloud.account(ann.email, 'new')!.email = email;
  await hub.userSettings.load();
  await expect.poll(async () => (await stored()).account.email).toBe(email);
  end?.();
  app.session.signInAgain();
  expect(app.login.fields.email).toBe(email);
  await signIn(app, { ...ann, email });
  expect(app.lock.hasCode).toBe(true);
});

/** Begins to load the account's settings without a connection, which fails. */
async function loseSettings() {
  const { cloud, start, signIn } = makeDevice();
  const app = await start();
  await signIn(app);
  app.login.openHome();
  const { userSettings } = new Hub(app);
  const connection = observable({ isLost: true });
  const { access, foreground, newCabinet } = app;
  const services = { app: { access, connection, foreground, newCabinet }, hub: { userSettings } };
  const end = reloadSettings(services as unknown as Services)!;
  cloud.fail('GET users/settings', 'drop');
  const loading = userSettings.load();
  const connect = () => runInAction(() => (connection.isLost = false));
  return { userSettings, loading, connect, end };
}

test.each([
  ['before', true],
  ['after', false],
])('account settings whose load fails %s a lost connection is back are loaded again', async (_, failsFirst) => {
  const { userSettings, loading, connect, end } = await loseSettings();
  if (failsFirst) await loading;
  connect();
  await expect.poll(() => userSettings.email).toBe(ann.email);
  end();
});

test('account settings whose load fails after the sign-out are not loaded again', async () => {
  const { userSettings, loading, connect, end } = await loseSettings();
  connect();
  end();
  await loading;
  expect(userSettings.state).toBe('failed');
});

test.each([
  ['v3', 1],
  ['v4', 0],
])(
  'on return, the account’s settings are loaded from a %s server again, unless it pushes them',
  (version, expected) => {
    const lifecycle = observable({ isActive: true });
    const load = vi.fn<() => Promise<void>>(async () => {});
    const app = { access: {}, connection: {}, foreground: new Foreground(lifecycle), newCabinet: { version } };
    const end = reloadSettings({ app, hub: { userSettings: { load } } } as unknown as Services)!;
    for (const isActive of [false, true]) runInAction(() => (lifecycle.isActive = isActive));
    expect(load).toHaveBeenCalledTimes(expected);
    end();
  },
);
