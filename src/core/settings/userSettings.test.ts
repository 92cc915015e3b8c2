import { afterEach, expect, test, vi } from 'vitest';
import { makeClient } from '../../../cloud/testClient';
import { memoryPreferences } from '../../platform/preferences';
import type { JsonMap } from '../json/json';
import { BackgroundFailure } from '../loading';
import { Notices } from '../notices';
import { Settings } from './appSettings';
import { UserSettings } from './userSettings';

afterEach(() => {
  vi.useRealTimers();
});

/** An account with its settings in the cloud, and a phone that has signed in. */
async function signIn(frontend: JsonMap = {}) {
  const { cloud, request: send, follow } = makeClient('my');
  const request = async (method: string, body?: JsonMap): Promise<JsonMap> => {
    const response = await send(method, 'users/settings', body);
    if (!response.ok) throw new Error(await response.text());
    return response.json();
  };
  await request('PATCH', { appearance: { frontend: { _t: 1, ...frontend } } });
  const device = new Settings(memoryPreferences(), new Notices());
  const session = { epoch: 1 };
  const requests = { read: () => request('GET'), change: (patch: JsonMap) => request('PATCH', patch) };
  const userSettings = new UserSettings(requests, () => session.epoch, device);
  const patches = () =>
    cloud.calls
      .filter(({ method }) => method === 'PATCH')
      .slice(1)
      .map(({ params }) => params);
  const kept = async () => ((await request('GET')).appearance as JsonMap).frontend as JsonMap;
  return { cloud, request, follow, requests, device, session, userSettings, patches, kept };
}

test('a change sends its branch and a growing stamp', async () => {
  vi.useFakeTimers({ now: 5000 });
  const { userSettings, patches } = await signIn({ mobile: { a: 1 } });
  await userSettings.load();
  const step = userSettings.set('appearance.frontend.dashboard.setpointStep', '0.5');
  const pictures = userSettings.set('appearance.frontend.appearance.programPictures', 'outline');
  expect([userSettings.setpointStep, userSettings.programPictures]).toEqual([0.5, 'outline']);
  await Promise.all([step, pictures, userSettings.set('appearance.timezone', 5)]);
  expect(patches()).toEqual([
    { appearance: { frontend: { dashboard: { setpointStep: '0.5' }, _t: 5000 } } },
    { appearance: { frontend: { appearance: { programPictures: 'outline' }, _t: 5001 } } },
    { appearance: { timezone: 5 } },
  ]);
});

test('a first tab that is reset to the default disappears in the cloud too, and nothing else does', async () => {
  const firstTabs = { '0x01001000': 'journal', '0x02007000': 'info' };
  const { request, userSettings, patches, kept } = await signIn({ pages: { firstTabs }, mobile: { a: 1 } });
  await userSettings.load();
  expect(userSettings.firstTab(16781312)).toBe('journal');
  userSettings.setDefaults(
    new Map([
      ['appearance.frontend.mobile', 5],
      ['appearance.frontend.new', 5],
    ]),
  );
  expect(['mobile.a', 'new'].map((path) => userSettings.get(`appearance.frontend.${path}`))).toEqual([1, 5]);
  await userSettings.set('appearance.frontend.mobile.b', 1);
  await request('PATCH', { appearance: { frontend: { _t: 2, mobile: { b: 2, fromAnotherPhone: 2 } } } });
  await userSettings.chooseFirstTab(16781312, undefined);
  const frontend = { pages: { firstTabs: { '0x02007000': 'info' } }, mobile: { a: 1, b: 2, fromAnotherPhone: 2 } };
  expect(patches().at(-1)).toEqual({ appearance: { frontend: { ...frontend, _t: expect.any(Number) } } });
  expect(await kept()).toMatchObject(frontend);
});

test('changes during a slow first load neither get lost nor wipe the account', async () => {
  const firstTabs = { old: 'info' };
  const { cloud, requests, userSettings, kept } = await signIn({ mobile: { a: 1 }, pages: { firstTabs } });
  const early = requests.read();
  let answer = () => {};
  vi.spyOn(requests, 'read').mockReturnValueOnce(new Promise((resolve) => (answer = () => resolve(early))));
  const load = userSettings.load();
  await userSettings.set('appearance.frontend.dashboard.setpointStep', '1');
  expect(userSettings.state).toBe('loading');
  answer();
  await load;
  expect(userSettings.setpointStep).toBe(1);
  expect(userSettings.firstTab(1)).toBeUndefined();

  const overtaken = userSettings.load();
  cloud.delay = 20;
  void userSettings.load();
  await overtaken;
  expect(userSettings.state).toBe('loaded');
  await userSettings.chooseFirstTab(1, 'journal');
  const expected = {
    mobile: { a: 1 },
    pages: { firstTabs: { old: 'info', '0x00000001': 'journal' } },
    dashboard: { setpointStep: '1' },
  };
  expect(await kept()).toMatchObject(expected);
  expect(userSettings.get('appearance.frontend')).toMatchObject(expected);
});

test('a choice right after another that is slow to arrive stays', async () => {
  vi.useFakeTimers();
  const { cloud, userSettings, kept } = await signIn({ dashboard: { setpointStep: '1' } });
  await userSettings.load();
  cloud.fail('PATCH users/settings', { late: 500 });
  const tab = userSettings.chooseFirstTab(16781312, 'info');
  await vi.advanceTimersByTimeAsync(100);
  const step = userSettings.set('appearance.frontend.dashboard.setpointStep', '0.5');
  await vi.advanceTimersByTimeAsync(1000);
  await Promise.all([tab, step]);
  expect(await kept()).toMatchObject({
    dashboard: { setpointStep: '0.5' },
    pages: { firstTabs: { '0x01001000': 'info' } },
  });
});

test('a refused change is undone', async () => {
  const { cloud, userSettings } = await signIn();
  await userSettings.load();
  cloud.fail('PATCH users/settings', { error: 1002 });
  const path = 'appearance.frontend.dashboard.setpointStep';
  const change = userSettings.set(path, '1');
  expect([userSettings.get(path), userSettings.isBusy(path)]).toEqual(['1', true]);
  await expect(userSettings.set(path, '0.5')).rejects.toThrow('Setting is busy');
  await expect(change).rejects.toThrow('Insufficient permissions');
  expect([userSettings.get(path), userSettings.isBusy(path)]).toEqual([undefined, false]);
});

test('a change whose answer got lost shows as the cloud has it', async () => {
  const { request, requests, userSettings } = await signIn();
  await userSettings.load();
  vi.useFakeTimers();
  vi.spyOn(requests, 'change').mockImplementationOnce(async (patch) => {
    await request('PATCH', patch);
    return new Promise(() => {});
  });
  const results = Promise.allSettled([userSettings.set('appearance.timezone', 5)]);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await results).toMatchObject([{ status: 'rejected' }]);
  await vi.waitFor(() => expect(userSettings.get('appearance.timezone')).toBe(5));
});

test('settings stay usable if the connection is lost during a change', async () => {
  const { cloud, requests, userSettings } = await signIn();
  await userSettings.load();
  const read = vi.spyOn(requests, 'read');
  cloud.fail('PATCH users/settings', 'drop');
  cloud.fail('GET users/settings', 'drop');
  await expect(userSettings.set('appearance.timezone', 5)).rejects.toThrow('The connection was closed');
  await expect(read.mock.results[0]!.value).rejects.toThrow('The connection was closed');
  await vi.waitFor(() => expect(userSettings.state).toBe('loaded'));
});

test('settings that have never loaded count as failed and empty, even if the user has changed one meanwhile', async () => {
  const { cloud, requests, userSettings } = await signIn();
  let fail = () => {};
  const slowFailure = new Promise<never>((_, reject) => (fail = () => reject(new Error('Connection lost'))));
  vi.spyOn(requests, 'read').mockReturnValue(slowFailure);
  const load = userSettings.load();
  cloud.fail('PATCH users/settings', 'drop');
  await expect(userSettings.set('appearance.frontend.mobile.a', 2)).rejects.toThrow('The connection was closed');
  fail();
  await load;
  expect([userSettings.state, userSettings.isEmpty]).toEqual(['failed', true]);
});

test('a change fails if the values of other phones, which it must keep, could not be loaded', async () => {
  const { cloud, request, requests, userSettings, kept } = await signIn({ mobile: { a: 1 } });
  await userSettings.load();
  await request('PATCH', { appearance: { frontend: { _t: 2, mobile: { fromAnotherPhone: 2 } } } });
  const lost = new Error('Connection lost');
  let fail = () => {};
  const slowFailure = new Promise<never>((_, reject) => (fail = () => reject(lost)));
  vi.spyOn(requests, 'read').mockReturnValueOnce(slowFailure).mockRejectedValueOnce(lost);
  cloud.fail('PATCH users/settings', 'drop');
  const changes = [userSettings.chooseFirstTab(16781312, 'journal'), userSettings.set('appearance.timezone', 5)];
  await expect(changes[1]).rejects.toThrow('The connection was closed');
  fail();
  await expect(changes[0]).rejects.toThrow('Connection lost');
  expect((await kept()).mobile).toEqual({ a: 1, fromAnotherPhone: 2 });
});

test('a save without an answer ends after 30 seconds with what the cloud has', async () => {
  const { cloud, request, userSettings } = await signIn();
  await userSettings.load();
  vi.useFakeTimers();
  cloud.fail('PATCH users/settings', 'hang');
  const path = 'appearance.frontend.dashboard.setpointStep';
  const saves = [userSettings.set(path, '1'), userSettings.saveThrough('row', () => new Promise(() => {}))];
  const results = Promise.allSettled(saves);
  await request('PATCH', { appearance: { frontend: { _t: 2, dashboard: { setpointStep: '0.5' } } } });
  await userSettings.load();
  await vi.advanceTimersByTimeAsync(29_999);
  expect([userSettings.get(path), userSettings.isBusy('row')]).toEqual(['1', true]);
  await vi.advanceTimersByTimeAsync(1);
  const reason = new Error('Не получен ответ на сохранение настройки за 30 с');
  expect(await results).toEqual([
    { status: 'rejected', reason },
    { status: 'rejected', reason },
  ]);
  expect([userSettings.get(path), userSettings.isBusy('row')]).toEqual(['0.5', false]);
});

test('another phone’s change shows at once, but does not override a pending change of this one', async () => {
  const { cloud, request, follow, userSettings, device } = await signIn({ mobile: { a: 1 } });
  const events = await follow('sse/session');
  const take = async () => userSettings.applyEvent((await events.next())!);
  await take();
  await take();
  expect([userSettings.email, userSettings.get('appearance.frontend.mobile.a')]).toEqual(['ann@home.test', 1]);

  cloud.fail('PATCH users/settings', 'hang');
  vi.useFakeTimers();
  const results = Promise.allSettled([userSettings.set('appearance.frontend.mobile.a', 2)]);
  await request('PATCH', { appearance: { timezone: 7, frontend: { _t: 2, mobile: { a: 3, b: 3 } } } });
  await take();
  const ofObject = { instance: { root: 'objects', id: 610 }, jsonpath: 'appearance.timezone', value: 9 };
  userSettings.applyEvent({ type: 'update', body: { updates: [ofObject] } });
  expect(userSettings.get('appearance.frontend.mobile')).toEqual({ a: 2, b: 3 });
  expect(device.current.timezone).toBe(7);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await results).toMatchObject([{ status: 'rejected' }]);
  expect(userSettings.get('appearance.frontend.mobile')).toEqual({ a: 3, b: 3 });
});

test('after another sign-in nothing is read or saved', async () => {
  const { cloud, session, userSettings } = await signIn({ mobile: { a: 1 } });
  const load = userSettings.load();
  session.epoch++;
  await load;
  const calls = cloud.calls.length;
  await expect(userSettings.set('appearance.timezone', 5)).rejects.toThrow('Settings session changed');
  await userSettings.load();
  expect([userSettings.state, userSettings.get('appearance')]).toEqual(['failed', undefined]);
  expect(cloud.calls).toHaveLength(calls);
});

test('the device takes over the time zone when it is one', async () => {
  const { device, userSettings } = await signIn();
  await userSettings.load();
  expect(device.current.timezone).toBe(3);
  for (const odd of [3.5, 15, 'x']) await userSettings.set('appearance.timezone', odd);
  expect(device.current.timezone).toBe(3);
  await userSettings.set('appearance.timezone', -12);
  expect(device.current.timezone).toBe(-12);
});

test('reads odd values by their rules', async () => {
  const { userSettings, kept } = await signIn({
    appearance: { schemeView: 'list', schemeDirection: 'bottom' },
    dashboard: { setpointStep: 5 },
    hidden: { ids: [7, 7, 12, -1, 0, 3.5, 'x'] },
  });
  await userSettings.load();
  expect(userSettings.email).toBe('ann@home.test');
  expect(userSettings.schemeView).toEqual({ view: 'canvas', isFromTop: false });
  expect(userSettings.setpointStep).toBe(0.1);
  expect(userSettings.hiddenObjects('hidden.ids')).toEqual([7, 12]);
  await userSettings.hideObject('hidden.ids', 7, false);
  await userSettings.hideObject('hidden.ids', 5, true);
  await userSettings.hideObject('hidden.ids', -1, true);
  expect((await kept()).hidden).toEqual({ ids: [12, 5] });
});

test('entries that another phone has added to a list stay when this one adds or removes one', async () => {
  const { request, userSettings, kept } = await signIn({ hidden: { ids: [7, 8] }, pages: { firstTabs: {} } });
  await userSettings.load();
  const firstTabs = { '0x02007000': 'info' };
  await request('PATCH', { appearance: { frontend: { _t: 2, hidden: { ids: [7, 8, 9] }, pages: { firstTabs } } } });
  await userSettings.hideObject('hidden.ids', 5, true);
  await userSettings.hideObject('hidden.ids', 7, false);
  await userSettings.chooseFirstTab(16781312, 'journal');
  expect(await kept()).toMatchObject({
    hidden: { ids: [8, 9, 5] },
    pages: { firstTabs: { ...firstTabs, '0x01001000': 'journal' } },
  });
});

test('a list that was still being loaded when the user put the app away is sent once the app is back', async () => {
  const { requests, userSettings, kept } = await signIn({ hidden: { ids: [7] } });
  await userSettings.load();
  const { change } = requests;
  requests.change = async () => {
    throw new BackgroundFailure(async () => void (requests.change = change));
  };
  await userSettings.hideObject('hidden.ids', 5, true);
  expect([userSettings.hiddenObjects('hidden.ids'), await kept()]).toMatchObject([[7, 5], { hidden: { ids: [7, 5] } }]);
});
