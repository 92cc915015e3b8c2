import { autorun, reaction } from 'mobx';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { Trouble } from '../../../cloud/troubles';
import { ConnectionFailure, SwallowedRequest } from '../api/errors';
import type { Json, JsonMap } from '../json/json';
import { valueIn } from '../json/read';
import { Loading } from '../loading';
import { settle } from '../realtime/testStreams';
import { setTexts } from '../texts/translate';
import { makeStore } from './testStore';

const thermostat = { id: 7001, type: 0x1018001, settings: { setpoint: 20, mode: 0 } };
const setpoint = 'settings.setpoint';
const add = (step: number) => (value: Json) => Number(value) + step;
const settingOf = (value: Json) => ({ command: 0, payload: { settings: { setpoint: value } }, timeout: 60 });

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe.each(['v3', 'v4'] as const)('on a server that speaks %s', (version) => {
  async function start(json: JsonMap = thermostat) {
    const made = makeStore(version, [json]);
    const object = made.listed(7001);
    made.store.openObject(object);
    await settle();
    const told: unknown[] = [];
    reaction(
      () => made.notices.current,
      (notice) => notice && told.push([notice.tone, notice.title, notice.details]),
    );
    const command = (code: number) => object.sendObjectCommand(code, { a: 1 }, new Set(['a']));
    return { ...made, object, told, command };
  }

  test('quick changes of a value show at once, add up and are sent as two commands, also after Back', async () => {
    for (const leaves of [false, true]) {
      const { home, object, store, sent, cloud } = await start();
      const seen = new Set<unknown>();
      const stop = autorun(() => seen.add(object.valueAt(setpoint)));
      for (let i = 0; i < 3; i++) object.queueEdit(0, setpoint, setpoint, add(0.5));
      expect([...seen]).toEqual([20, 20.5, 21, 21.5]);
      expect(object.isPathPending(setpoint)).toBe(true);
      if (leaves) store.closeObject(object);
      await settle(3000);
      stop();
      expect([...seen]).toEqual([20, 20.5, 21, 21.5]);
      expect(sent()).toEqual([20.5, 21.5].map(settingOf));
      expect(object.isPathPending(setpoint)).toBe(false);
      expect(home.objects.get(7001)).toMatchObject({ settings: { setpoint: 21.5 } });
      expect(cloud.missed).toEqual([]);
      expect(object.isControllable).toBe(!leaves);
    }
  });

  const paint = (value: number) => (week: Json) => (week as number[]).with(value - 1, value);
  test.each<[string, delay: number, Json, change: (value: number) => (old: Json) => Json, expected: Json]>([
    ['number', 0, 0, (value) => () => value, 3],
    ['number', 2000, 0, (value) => () => value, 3],
    ['week', 0, [0, 0, 0], paint, [1, 2, 3]],
    ['week', 2000, [0, 0, 0], paint, [1, 2, 3]],
  ])(
    'a %s keeps the last change, even if the first one, from a page that was left, arrives after %d ms',
    async (...row) => {
      const [, delay, stored, change, expected] = row;
      const { cloud, home, object, store, listed } = await start({ ...thermostat, settings: { setpoint: stored } });
      cloud.fail('devices/:id/command', { late: delay });
      for (const value of [1, 2]) object.queueEdit(0, setpoint, setpoint, change(value));
      store.closeObject(object);
      const reopened = listed(7001);
      store.openObject(reopened);
      await settle();
      reopened.queueEdit(0, setpoint, setpoint, change(3));
      await settle(20_000);
      expect(home.objects.get(7001)).toMatchObject({ settings: { setpoint: expected } });
    },
  );

  test('a command with settings replaces those of a page that was left, even if these arrive late', async () => {
    const { cloud, home, object, store, listed } = await start();
    const set = (copy: typeof object, value: number) =>
      void copy.sendObjectCommand(0, { settings: { setpoint: value } }, new Set([setpoint]));
    cloud.fail('devices/:id/command', { late: 2000 });
    for (const value of [21, 22]) set(object, value);
    store.closeObject(object);
    const reopened = listed(7001);
    store.openObject(reopened);
    await settle();
    set(reopened, 23);
    await settle(20_000);
    expect(home.objects.get(7001)).toMatchObject({ settings: { setpoint: 23 } });
  });

  test('a change is sent even if the tile whose command it waited for has closed', async () => {
    const { home, object, store, listed } = await start();
    const tile = listed(7001);
    // No list tells this tile of the result.
    store.openObject(tile, { subscribe: false });
    tile.queueEdit(0, setpoint, setpoint, () => 21);
    await settle(3000);
    object.queueEdit(0, setpoint, setpoint, () => 22);
    store.closeObject(tile);
    await settle(3000);
    expect([home.objects.get(7001)?.settings, store.hasUnsent]).toEqual([{ setpoint: 22, mode: 0 }, false]);
  });

  test('strokes on a week count in the order in which the user has made them on two open pages', async () => {
    const { home, object, store, listed } = await start({ ...thermostat, settings: { setpoint: [0, 0] } });
    const other = listed(7001);
    store.openObject(other);
    await settle();
    const paint = (copy: typeof object, at: number, value: number) =>
      copy.queueEdit(0, setpoint, setpoint, (week) => (week as number[]).with(at, value));
    paint(object, 0, 1);
    paint(other, 1, 2);
    paint(object, 1, 3);
    await settle(20_000);
    expect(home.objects.get(7001)).toMatchObject({ settings: { setpoint: [1, 3] } });
  });

  test('a change that waits for a command is sent on return if the result came while the app was away', async () => {
    const { home, object, sent, told, setActive } = await start();
    for (let i = 0; i < 3; i++) object.queueEdit(0, setpoint, setpoint, add(0.5));
    await settle(100);
    setActive(false);
    await settle(95_000);
    expect(sent()).toHaveLength(1);
    const seen = new Set<unknown>();
    const stop = autorun(() => seen.add(object.valueAt(setpoint)));
    setActive(true);
    await settle(5_000);
    stop();
    expect(home.objects.get(7001)).toMatchObject({ settings: { setpoint: 21.5 } });
    expect([[...seen], object.isPathPending(setpoint), told]).toEqual([[21.5], false, []]);
  });

  test('strokes on a week add up, also with those of another phone, however long the app is away between them', async () => {
    const { home, object, told, setActive } = await start({ ...thermostat, settings: { week: [0, 0, 0, 0] } });
    for (const at of [0, 1, 2])
      object.queueEdit(0, 'settings.week', 'settings.week', (week) => (week as number[]).with(at, 2));
    await settle(100);
    setActive(false);
    await settle(300_000);
    home.set(7001, 'settings.week', [2, 0, 0, 1]);
    await settle(300_000);
    setActive(true);
    await settle(10_000);
    expect([home.objects.get(7001)?.settings, told]).toEqual([{ week: [2, 2, 2, 1] }, []]);
  });

  test('the user is told on return that the controller refused a change while the app was away', async () => {
    const { home, object, told, setActive } = await start();
    home.disturb({ code: 0x20006 });
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(100);
    setActive(false);
    await settle(95_000);
    setActive(true);
    await settle(10_000);
    expect(told).toEqual([['error', 'Не удалось сохранить изменение', undefined]]);
    expect([object.valueAt(setpoint), object.hasPathFailed(setpoint)]).toEqual([20, true]);
  });

  test.each<[Trouble, away: number, value: number, notices: number]>([
    [{ late: 70_000 }, 600_000, 21, 0],
    // The command still runs when the app is back.
    [{ late: 70_000 }, 71_000, 21, 0],
    ['hang', 600_000, 20, 1],
  ])('a change whose response was lost while the app was away is told only if it was not made: %j', async (...row) => {
    const [trouble, away, value, count] = row;
    const { cloud, home, object, told, setActive } = await start();
    home.pace = 10_000;
    cloud.fail('devices/:id/command', trouble);
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(100);
    setActive(false);
    await settle(away);
    setActive(true);
    await settle(30_000);
    const ends = [valueIn(home.objects.get(7001), setpoint), object.valueAt(setpoint), told.length];
    expect([...ends, object.isPathPending(setpoint)]).toEqual([value, value, count, false]);
  });

  test.each([
    [true, 21, 0],
    [false, 20, 1],
  ])('a change whose response was lost with the connection is told only if it was not made: %s', async (...row) => {
    const [isMade, value, count] = row;
    const { newCabinet, object, told } = await start();
    const send = newCabinet.accountRequest.bind(newCabinet);
    vi.spyOn(newCabinet, 'accountRequest').mockImplementationOnce(async (...request) => {
      if (isMade) await send(...request);
      await new Promise((resolve) => setTimeout(resolve, 20_000));
      throw new ConnectionFailure(new SwallowedRequest());
    });
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(50_000);
    expect([object.valueAt(setpoint), told.length, object.isPathPending(setpoint)]).toEqual([value, count, false]);
  });

  test('a value that the controller rounded while the app was away counts as saved', async () => {
    const { home, object, told, setActive } = await start();
    home.disturb({ code: 0x20006 });
    object.queueEdit(0, setpoint, setpoint, add(0.94));
    await settle(100);
    setActive(false);
    home.set(7001, setpoint, 21);
    await settle(95_000);
    setActive(true);
    await settle(10_000);
    expect([object.valueAt(setpoint), told]).toEqual([21, []]);
  });

  test('the user is told that the cloud refused a change even if its page was left', async () => {
    const { cloud, object, store, told } = await start();
    cloud.fail('devices/:id/command', { error: 5010 });
    object.queueEdit(0, setpoint, setpoint, add(1));
    store.closeObject(object);
    await settle();
    expect(told).toEqual([['error', expect.any(String), 'Не удалось сохранить изменение']]);
  });

  test('the user is told that the controller refused a change even if its page was left', async () => {
    const { home, object, store, told } = await start();
    home.disturb({ code: 0x20006 });
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(100);
    store.closeObject(object);
    await settle(3000);
    expect(told).toEqual([['error', 'Система не на связи', 'command_id: cmd-1, code: 0x20006']]);
    expect(object.control).toBeUndefined();
  });

  test('a refused setting falls back, and the user learns why', async () => {
    const { home, object, told } = await start();
    home.disturb({ code: 0x20006 });
    object.queueEdit(0, setpoint, setpoint, add(1));
    expect(object.valueAt(setpoint)).toBe(21);
    await settle(3000);
    expect([object.valueAt(setpoint), object.hasPathFailed(setpoint)]).toEqual([20, true]);
    expect(told).toEqual([['error', 'Система не на связи', 'command_id: cmd-1, code: 0x20006']]);
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(3000);
    expect([object.valueAt(setpoint), object.hasPathFailed(setpoint)]).toEqual([21, false]);
  });

  test('the result "already done" is told for a command, but not for a setting', async () => {
    const { home, object, told, command } = await start();
    home.disturb({ code: 0x20005 });
    home.disturb({ code: 0x20005 });
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(3000);
    expect([object.valueAt(setpoint), told]).toEqual([21, []]);
    await command(20);
    await settle(3000);
    expect(told).toEqual([['neutral', 'Уже выполнено', undefined]]);
  });

  test('a command without a response or a result ends after its time limit', async () => {
    const { cloud, home, object, told, command } = await start();
    cloud.fail('devices/:id/command', 'hang');
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(59_000);
    expect([object.valueAt(setpoint), told]).toEqual([21, []]);
    await settle(1_000);
    expect(object.valueAt(setpoint)).toBe(20);
    const lost = 'Не получен ответ на отправку команды за 60 с';
    expect(told).toEqual([['error', lost, 'command_id: (id ещё не пришёл)']]);

    home.disturb({ result: 'none' });
    await command(14);
    await settle(254_000);
    expect([told.length, object.isPathPending('a')]).toEqual([1, true]);
    await settle(1_000);
    expect(told[1]).toEqual(['error', 'Не получен результат команды за 255 с', 'command_id: cmd-1']);
    expect(object.isPathPending('a')).toBe(false);
  });

  test('a result that arrives before the response ends its command', async () => {
    const { cloud, home, object } = await start();
    home.disturb({ result: 'early' });
    cloud.delay = 50;
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle(200);
    expect([object.valueAt(setpoint), object.isPathPending(setpoint)]).toEqual([21, false]);
  });

  test('a setting that another phone changes is busy here until its result', async () => {
    const { home, object } = await start();
    const seen: unknown[] = [];
    const stop = autorun(() => seen.push(`${object.isPathPending(setpoint)} ${object.valueAt(setpoint)}`));
    home.runCommand({ objectId: 7001, code: 0, payload: { settings: { setpoint: 25 } } });
    await settle(3000);
    stop();
    expect([...new Set(seen)]).toEqual(['false 20', 'true 20', 'true 25', 'false 25']);
  });

  test('a system that synchronises takes no changes, and those that wait for it are dropped', async () => {
    setTexts('ru', { 'app.systemSyncing': 'Система синхронизируется' });
    const { home, object, sent, told, command } = await start();
    object.queueEdit(0, setpoint, setpoint, add(1));
    await settle();
    object.queueEdit(0, setpoint, setpoint, add(1));
    home.set(7000, 'state.status', 19);
    await settle(3000);
    expect(sent()).toEqual([settingOf(21)]);
    expect(object.valueAt(setpoint)).toBe(21);
    expect(told).toEqual([['error', 'Система синхронизируется', undefined]]);
    expect(() => object.queueEdit(0, setpoint, setpoint, add(1))).toThrow('Система синхронизируется');
    await expect(command(5)).rejects.toThrow('Система синхронизируется');
    expect(object.isControllable).toBe(false);
  });

  test('a lock that ends while the connection is down is gone afterwards', async () => {
    const settings = { coolant: { mode: 0, setpoint: 40 } };
    const { cloud, home, object } = await start({
      ...thermostat,
      type: 0x101a001,
      settings,
      links: { 5: { blocked: true } },
    });
    const [held, free] = ['settings.coolant.setpoint', 'settings.coolant.mode'];
    expect(() => object.queueEdit(0, held, held, add(1))).toThrow('Object control is unavailable');
    object.queueEdit(0, free, free, add(1));
    await settle(3000);
    expect(object.storedValueAt(free)).toBe(1);
    cloud.streams.closeAll();
    home.objects.get(7001)!.links = {};
    cloud.streams.forget();
    await settle(12_000);
    expect(object.isPathLocked(held)).toBe(false);
  });

  test('settings that are here count as loaded even if the cloud refuses them after a reconnection', async () => {
    const { cloud, object } = await start();
    cloud.fail('devices/:id/settings', { error: 5022 });
    cloud.streams.closeAll();
    await settle(5_000);
    expect([object.areSettingsLoaded, object.settingsFailure]).toEqual([true, undefined]);
  });

  test('an object that is asked for while the app is away comes once it is back', async () => {
    const { store, setActive } = makeStore(version, [{ ...thermostat, name: 'Hall' }]);
    const answer = new Loading(() => store.fetchObject(7001));
    setActive(false);
    void answer.load();
    await vi.dynamicImportSettled();
    await settle(180_000);
    setActive(true);
    await settle(100);
    expect(answer.value?.id).toBe(7001);
  });

  test('after signing out nothing can be sent, and no stream is left', async () => {
    const { access, cloud, object, command, sent } = await start();
    object.queueEdit(0, setpoint, setpoint, add(1));
    object.queueEdit(0, setpoint, setpoint, add(1));
    access.switchTo({ token: '' });
    await settle(10_000);
    await expect(command(5)).rejects.toThrow('Object control is unavailable');
    expect(sent()).toEqual([settingOf(21)]);
    expect(cloud.streams.open.size).toBe(0);
  });
});

test('a new v3 stream is opened when the status of a controller changes, but not for other objects', async () => {
  const controller = { id: 7001, type: 0x1001001, system_id: 7001 };
  const { cloud, home, listed, store } = makeStore('v3', [controller, { id: 7002, type: 0x1018001 }]);
  for (const id of [7001, 7002]) store.openObject(listed(id));
  await settle();
  for (const id of [7001, 7002]) home.set(id, 'state.status', 2);
  await settle();
  const followed = cloud.calls.flatMap(({ path }) => /sse\/devices\/(\d+)/.exec(path)?.[1] ?? []);
  expect(followed).toEqual(['7001', '7002', '7001']);
  expect(cloud.streams.open.size).toBe(2);
});

test('an object is gone once a v3 server refuses another stream for it, but not if a proxy does', async () => {
  const { cloud, home, listed, store } = makeStore('v3', [thermostat]);
  const object = listed(7001);
  cloud.fail('sse/devices/:id', { status: 404 });
  store.openObject(object);
  await settle(5_100);
  expect([object.isGone, object.areSettingsLoaded]).toEqual([false, true]);
  home.remove(7001);
  for (const stream of cloud.streams.open) stream.close();
  await settle(5_100);
  expect([object.isGone, object.isControllable]).toEqual([true, false]);
});

test('no stream is left of a controller that was closed when it began to synchronise', async () => {
  const controller = { id: 7001, type: 0x1001001, system_id: 7001, settings: { list: [1] } };
  const { cloud, home, listed, store } = makeStore('v3', [controller]);
  const object = listed(7001);
  store.openObject(object);
  await settle();
  home.runCommand({ objectId: 7001, code: 0, payload: { settings: { list: [1, 2] } } });
  await settle();
  object.queueEdit(0, 'settings.list', 'settings.list', () => [3]);
  store.closeObject(object);
  home.set(7001, 'state.status', 19);
  await settle();
  expect(cloud.streams.open.size).toBe(0);
});

test.each<[Trouble, value: number | undefined]>([
  ['drop', 20],
  [{ status: 500 }, 20],
  [{ body: '<h1>Sign in to this Wi-Fi</h1>' }, 20],
  [{ error: 5022 }, 20],
  [{ error: 3009 }, undefined],
])('missing settings are requested again while the stream is open and the session lasts: %j', async (...row) => {
  const [trouble, value] = row;
  const { cloud, store, listed } = makeStore('v3', [thermostat]);
  cloud.fail('devices/7001/settings', trouble);
  const object = listed(7001);
  store.openObject(object);
  await settle(2_900);
  expect(object.valueAt(setpoint)).toBeUndefined();
  await settle(200);
  expect(object.valueAt(setpoint)).toBe(value);
});

test('settings are not requested for a stream that has closed', async () => {
  const { cloud, store, listed } = makeStore('v3', [thermostat]);
  const drop = (route: string) => {
    for (let call = 0; call < 20; call++) cloud.fail(route, 'drop');
  };
  drop('devices/7001/settings');
  store.openObject(listed(7001));
  await settle(100);
  drop('sse/devices/7001');
  for (const stream of cloud.streams.open) stream.close();
  await settle(10_000);
  cloud.calls.length = 0;
  await settle(30_000);
  expect(cloud.calls.filter(({ path }) => path.endsWith('/settings'))).toEqual([]);
});
