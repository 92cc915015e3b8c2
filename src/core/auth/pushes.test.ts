import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { memoryFiles } from '../../platform/files';
import { memoryPreferences } from '../../platform/preferences';
import type { PhonePushes, PushMessage } from '../../platform/pushes';
import { makeClients } from '../api/testClients';
import { Notices } from '../notices';
import { Settings } from '../settings/appSettings';
import { PushHistory } from '../settings/pushHistory';
import { Pushes } from './pushes';

/** A phone with both push services, and functions to control it. */
function makePhone() {
  const done: string[] = [];
  const onScreen: PushMessage[] = [];
  let receive = (_push: PushMessage) => {};
  const service = (name: string) => {
    const state = observable({ id: undefined as string | undefined });
    return {
      get id() {
        return state.id;
      },
      open: async (account: string) => {
        done.push(`${name} opened for ${account}`);
        runInAction(() => (state.id = `${name}-1`));
        return true;
      },
      close: async () => void done.push(`${name} closed`),
    };
  };
  const phone: PhonePushes = {
    firebase: service('firebase'),
    oneSignal: service('oneSignal'),
    system: 'ios',
    isAllowed: async () => false,
    requestPermission: async () => {
      done.push('asked');
      return true;
    },
    onMessage: (take) => void (receive = take),
    // The tap that has started the app was waiting for a listener.
    onTap: (take) => take({ tag: 'tapped', data: { object_id: '33' } }),
    show: async ({ title }) => void done.push(`shows ${title}`),
    shown: async () => [...onScreen],
    clearScreen: async () => void onScreen.splice(0),
  };
  return { phone, done, onScreen, receive: (push: PushMessage) => receive(push) };
}

function start(cabinet: 'old' | 'new') {
  const { cloud, access, foreground, lifecycle, newCabinet, oldCabinet } = makeClients(cabinet);
  const { phone, ...hand } = makePhone();
  const session = { account: { email: 'ann@home.test', isAdmin: false }, isOwn: true };
  const settings = new Settings(memoryPreferences(), new Notices());
  const pushHistory = new PushHistory(memoryFiles());
  const platform = { language: 'en', pushes: async () => phone };
  const services = { platform, access, foreground, session, settings, newCabinet, oldCabinet, pushHistory };
  const pushes = new Pushes(services);
  const sent = () => cloud.calls.splice(0).map(({ path, params }) => [path, params]);
  const setActive = (isActive: boolean) => runInAction(() => (lifecycle.isActive = isActive));
  return { ...hand, pushes, session, settings, pushHistory, sent, setActive, cloud, access };
}

test('each account makes the phone known once, though the phone keeps its name; a guest or a visitor never does', async () => {
  const { pushes, session, access, cloud, done, sent, setActive } = start('new');
  const told = [[expect.stringContaining('mobile/token'), { platform: 'ios', token: 'firebase-1' }]];
  const leave = pushes.begin();
  await expect.poll(sent).toEqual(told);
  await expect.poll(() => [pushes.id, pushes.isAllowed]).toEqual(['firebase-1', true]);
  for (const isActive of [false, true]) setActive(isActive);
  await pushes.clear();
  expect(sent()).toEqual([]);
  leave();
  access.switchTo({ token: cloud.signIn('ann@home.test', 'new') });
  session.account = { email: 'vera@home.test', isAdmin: false };
  const leaveAgain = pushes.begin();
  await expect.poll(sent).toEqual(told);
  leaveAgain();
  // Signed out before the phone has answered
  pushes.begin()();
  session.isOwn = false;
  pushes.begin();
  await expect.poll(() => pushes.id).toBeUndefined();
  expect(done.filter((step) => step !== 'asked')).toEqual([
    'firebase opened for ann@home.test',
    'firebase closed',
    'firebase opened for vera@home.test',
    'firebase closed',
  ]);
  expect(sent()).toEqual([]);
});

test('every push is kept once, and shown when the app is in the foreground', async () => {
  const { pushes, pushHistory, done, onScreen, receive, setActive } = start('new');
  const tapped = vi.fn<(push: PushMessage) => void>();
  pushes.onTap(tapped);
  pushes.begin();
  await expect.poll(() => tapped.mock.calls).toMatchObject([[{ data: { object_id: '33' } }]]);
  await expect.poll(() => pushes.isAllowed).toBe(true);
  receive({ tag: 'a', title: 'Hall', body: 'Leak', data: {} });
  receive({ data: { quiet: 1 } });
  const titles = async () => (await pushHistory.read()).map(({ title, data }) => title || Object.keys(data)[0]);
  await expect.poll(titles).toEqual(['quiet', 'Hall', 'object_id']);
  expect(done.filter((step) => step.startsWith('shows'))).toEqual(['shows Hall']);

  onScreen.push({ tag: 'a', title: 'Hall', data: {} }, { tag: 'b', title: 'Gate', data: {} });
  for (const isActive of [false, true, false, true]) setActive(isActive);
  await expect.poll(titles).toEqual(['Gate', 'quiet', 'Hall', 'object_id']);
  receive({ data: { last: 1 } });
  await expect.poll(titles).toEqual(['last', 'Gate', 'quiet', 'Hall', 'object_id']);

  await pushes.clear();
  setActive(false);
  onScreen.push({ tag: 'c', title: 'Door', data: {} });
  setActive(true);
  await expect.poll(titles).toEqual(['Door']);
});

test('an account that leaves before its home has settled takes its pushes along', async () => {
  const { pushes, pushHistory, settings, done, receive } = start('new');
  const tapped = vi.fn<(push: PushMessage) => void>();
  pushes.onTap(tapped);
  await settings.change({ pushPlayerId: 'oneSignal-1' });
  await pushes.forget();
  await expect.poll(() => done).toEqual(['firebase closed', 'oneSignal closed']);
  pushes.begin();
  // The services of the previous account may still be closing.
  receive({ title: 'Late', data: {} });
  await expect.poll(() => pushes.id).toBe('firebase-1');
  expect([tapped.mock.calls, await pushHistory.read()]).toEqual([[], []]);
});

test('the old cabinet registers the phone that asks for its settings, and the user is asked once', async () => {
  const { pushes, settings, done, sent } = start('old');
  const leave = pushes.begin();
  await expect
    .poll(sent)
    .toEqual([
      [expect.stringContaining('user/get_push_settings'), expect.objectContaining({ player_id: 'oneSignal-1' })],
    ]);
  await expect.poll(() => settings.current).toMatchObject({ pushPlayerId: 'oneSignal-1', pushEnableAsked: true });
  leave();
  pushes.begin();
  await expect.poll(sent).toHaveLength(1);
  expect(done.filter((step) => step === 'asked')).toHaveLength(1);
});

test.each([
  ['new', 'mobile/token'],
  ['old', 'user/get_push_settings'],
] as const)('%s cabinet: a phone is registered on the next return if that has failed', async (cabinet, path) => {
  const { pushes, sent, setActive, cloud } = start(cabinet);
  const registration = [expect.stringContaining(path), expect.anything()];
  pushes.begin();
  setActive(false);
  await expect.poll(() => pushes.id).toBeDefined();
  expect(sent()).toEqual([]);
  cloud.fail(path, 'drop');
  setActive(true);
  await expect.poll(sent).toEqual([registration]);
  for (const isActive of [false, true]) setActive(isActive);
  await expect.poll(sent).toEqual([registration]);
});
