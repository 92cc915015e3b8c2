import { observable, runInAction } from 'mobx';
import { expect, onTestFinished, test } from 'vitest';
import { makeDevice } from '../../tests/device';
import { pointerOf } from '../core/catalog/pointer';
import { Hub } from '../core/hub';
import { emptyWidget, type HomeWidget } from '../platform/homeWidget';
import { ownBrand } from '../ui/theme/brands';
import { WidgetFeed } from './widgetFeed';

const otto = { email: 'otto@home.test', password: 'warm-house-2' };

async function start(account?: typeof otto, server?: string) {
  const lifecycle = observable({
    isActive: true,
    keepActive() {
      lifecycle.isActive = true;
      return () => void (lifecycle.isActive = false);
    },
  });
  const { cloud, ...device } = makeDevice({ lifecycle });
  if (server) await device.platform.preferences.write('qelvo_setup_v1', JSON.stringify({ cloud_server_url: server }));
  const app = await device.start();
  await app.catalogs.start(pointerOf('stable'));
  await device.signIn(app, account);
  app.login.openHome();
  Object.assign(app.theme, { brand: ownBrand });
  const hub = new Hub(app);
  hub.open();
  onTestFinished(() => hub.close());
  const values: Record<string, string | boolean> = {};
  let writes = 0;
  const widget: HomeWidget = {
    show: async (changed) => {
      writes++;
      Object.assign(values, changed);
    },
    clear: async () => void Object.assign(values, emptyWidget),
    onRefresh: () => () => {},
  };
  const lists = () => ['names', 'states', 'statesNumbers', 'types', 'stateColors'].map((name) => values[name]);
  return { cloud, lifecycle, values, lists, feed: new WidgetFeed(widget, { app, hub }), writes: () => writes };
}

test('the widget gets devices, then programmes, each with its state; after the sign-out nothing', async () => {
  const { cloud, values, lists, feed, writes } = await start();
  const { home } = cloud.account('ann@home.test', 'new')!;
  home.set(33, 'name', 'Hall | upstairs');
  await Promise.all([feed.refresh(), feed.refresh()]);
  expect(writes()).toBe(2);
  const [names, states, codes, types, colours] = lists().map((list) => String(list).split('|')) as string[][];
  const at = names!.indexOf('Hall ¦ upstairs');
  expect([states![at], codes![at], colours![at]]).toEqual(['21,4°C', '7', 'ff00aa6f']);
  expect(new Set([names, states, codes, types, colours].map((list) => list!.length)).size).toBe(1);
  const kinds = types!.map((type) => Number(type) >> 24);
  expect(kinds).toEqual(kinds.toSorted((one, other) => one - other));
  expect(values).toMatchObject({ cloudOk: true, backEndError: false, refreshBegin: false });

  const before = lists();
  cloud.fail('objects/query', { error: 5022 });
  await feed.refresh();
  expect(values).toMatchObject({ backEndError: true, refreshBegin: false });
  expect(lists()).toEqual(before);

  const late = feed.refresh();
  await feed.close();
  await late;
  expect(lists()).toEqual(['', '', '', '', '']);
});

test('a large home is loaded in few requests from a v3 server, which sends all earlier objects with each', async () => {
  const { cloud, lists, feed } = await start(undefined, 'http://box.home.localhost:4180');
  const { home } = cloud.account('ann@home.test', 'new')!;
  for (let id = 1000; id < 1400; id++) home.put(id, 0x1014001, `Relay ${id}`, 412);
  await feed.refresh();
  expect(String(lists()[0]).split('|')).toContain('Relay 1399');
  const sizes = cloud.calls.flatMap(({ path, params }) => (path.endsWith('devices/list') ? params.per_page : []));
  expect(sizes.map(Number)).toEqual([40, 80, 160, 320, 640]);
});

test('in the old cabinet the widget gets the favourites, without colours', async () => {
  const { lists, feed, values } = await start(otto);
  await feed.refresh();
  expect(values).toMatchObject({ backEndError: false });
  const [names, states, , types, colours] = lists().map((list) => String(list).split('|'));
  expect(names!.length).toBeGreaterThan(1);
  expect([states!.length, types!.length, colours]).toEqual([names!.length, names!.length, ['']]);
});

test('an update that the phone cuts off in the background leaves the app inactive, so that it notices the user’s return', async () => {
  const { cloud, lifecycle, feed } = await start(otto);
  cloud.fail('user/info_about_systems', 'hang');
  runInAction(() => (lifecycle.isActive = false));
  const timeUp = new AbortController();
  void feed.refresh(timeUp.signal);
  expect(lifecycle.isActive).toBe(true);
  timeUp.abort();
  expect(lifecycle.isActive).toBe(false);
});

test('an update during which the user leaves the app is completed by the next one in the background', async () => {
  const { cloud, lifecycle, feed, values } = await start(otto);
  let respond = () => {};
  cloud.fail('user/info_about_systems', { late: new Promise<void>((resolve) => (respond = resolve)) });
  cloud.calls.length = 0;
  const interrupted = feed.refresh();
  await expect.poll(() => cloud.calls).toHaveLength(1);
  runInAction(() => (lifecycle.isActive = false));
  respond();
  await feed.refresh();
  await interrupted;
  expect(values).toMatchObject({ refreshBegin: false, backEndError: false });
  expect(lifecycle.isActive).toBe(false);
});
