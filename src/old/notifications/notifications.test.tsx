import { observable, runInAction } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { cottage, workshop } from '../../../cloud/sampleIds';
import { openHome } from '../../../tests/home';
import type { JsonMap } from '../../core/json/json';
import { notificationType } from '../../core/model/old/kinds';
import { SystemRecord } from '../../core/model/old/records/systems';
import { mockIntersections } from '../../ui/lists/mockIntersections';
import { press, step, texts, type } from '../../ui/navigation/testStage';
import MailPage from './MailPage';
import { NotificationLists } from './notificationLists';
import NotificationsPage from './NotificationsPage';
import { PushSettings } from './pushSettings';
import PushSettingsPage from './PushSettingsPage';
import SystemsPage from './SystemsPage';
import TypesPage from './TypesPage';

async function start() {
  const lifecycle = observable({ isActive: true });
  const opened = await openHome({ email: 'otto@home.test', password: 'warm-house-2' }, { lifecycle });
  const home = opened.cloud.accounts.find(({ email }) => email === 'otto@home.test')!.oldHome;
  const { calls } = opened.cloud;
  const paramsOf = (path: string) => calls.filter((call) => call.path.endsWith(path)).map(({ params }) => params);
  return { ...opened, home, paramsOf, lifecycle };
}

const isOn = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"] input`)!.checked;

test('an invitation disappears once it is answered, and stays if the cloud refuses the answer', async () => {
  const { app, cloud, navigator, paramsOf } = await start();
  await step(() => void navigator.push(NotificationsPage, {}));
  await press('notifications.tab.news');
  await expect.poll(() => texts('[data-testid="invitation.704.accept"]')).toHaveLength(1);
  await type(document.querySelector('[data-testid="notifications.search"]')!, 'nobody');
  expect(texts('[data-testid="invitation.704.accept"]')).toEqual([]);
  await type(document.querySelector('[data-testid="notifications.search"]')!, '');
  await press('notifications.tab.invitations');
  cloud.fail('user/confirm_add_friendly_user', { error: 5000010034 });
  await press('invitation.704.accept');
  await expect.poll(() => app.notices.current?.tone).toBe('error');
  await press('invitation.704.accept');
  await expect.poll(() => app.notices.current?.title).toBe('Accepted');
  expect(texts('[data-testid="invitation.704.accept"]')).toEqual([]);
  await press('notifications.tab.news');
  expect(texts('[data-testid="invitation.704.accept"]')).toEqual([]);
  expect(paramsOf('confirm_add_friendly_user').at(-1)).toMatchObject({ id_user: 704 });
});

test('an invitation that was answered already, with a lost response or on another phone, disappears after a new answer', async () => {
  const { app, navigator } = await start();
  await step(() => void navigator.push(NotificationsPage, {}));
  await press('notifications.tab.invitations');
  await expect.poll(() => texts('[data-testid="invitation.704.accept"]')).toHaveLength(1);
  await app.oldCabinet.legacyRequest('user/confirm_add_friendly_user', { params: { id_user: 704 } });
  await press('invitation.704.accept');
  await expect.poll(() => texts('[data-testid="invitation.704.accept"]')).toEqual([]);
});

test('returning to the app in the morning loads the notifications, news and invitations of the night', async () => {
  const { app, navigator, paramsOf } = await start();
  const reachEnd = mockIntersections();
  await step(() => void navigator.push(NotificationsPage, {}));
  const ends = () => paramsOf('notifications/history').map((params) => Number(params.timestamp_end));
  await expect.poll(() => texts('section p').length).toBeGreaterThan(0);
  await reachEnd();
  await expect.poll(ends).toHaveLength(2);
  const evening = ends().at(-1)!;
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 9 * 3_600_000 });
  onTestFinished(() => void vi.useRealTimers());
  for (const isActive of [false, true]) await step(() => runInAction(() => (app.foreground.isActive = isActive)));
  expect(ends().at(-1)! - evening).toBeGreaterThanOrEqual(9 * 3600);
  expect(['list_news', 'friend_invites'].map((list) => paramsOf(list).length)).toEqual([2, 2]);
});

test('the notifications stay if they can’t be loaded again', async () => {
  const { app, cloud } = await start();
  const lists = new NotificationLists(app.oldCabinet);
  lists.open();
  onTestFinished(() => lists.close());
  await expect.poll(() => lists.sent.length).toBeGreaterThan(0);
  cloud.fail('notifications/history', 'drop');
  await lists.refreshSent();
  expect(lists.history.failure).toBeDefined();
  expect(lists.sent.length).toBeGreaterThan(0);
});

test('only the filter by controller offers to load further ones', async () => {
  const { app } = await start();
  const lists = new NotificationLists(app.oldCabinet);
  lists.open();
  onTestFinished(() => lists.close());
  expect(lists.groups.filter(({ pages }) => pages).map(({ title }) => title)).toEqual(['By controller']);
});

test('alerts of several controllers change in one request, each from its own value, and are reverted together', async () => {
  const { cloud, home, navigator, paramsOf } = await start();
  const ids = [...home.objects.values()].flatMap(({ json }) => (json.id === json.id_system ? [Number(json.id)] : []));
  const [one, other] = ids as [number, number];
  home.set(one, 'alert_type', 0);
  home.set(other, 'alert_type', 2);
  const systems = [one, other].map((id) => new SystemRecord(home.get(id)!));
  await step(() => void navigator.push(MailPage, { systems }));
  await expect.poll(() => texts('[data-testid="alerts.mail.loss"]')).toHaveLength(1);
  await press('alerts.mail.loss');
  const lists = () => paramsOf('change_systems_alert').map(({ list }) => list);
  const loss = [
    { id_system: one, alert_type: 1 },
    { id_system: other, alert_type: 3 },
  ];
  await expect.poll(lists).toEqual([loss]);
  expect([isOn('alerts.mail.loss'), isOn('alerts.mail.return')]).toEqual([true, false]);

  cloud.fail('objects/change_systems_alert', { error: 5000010034 });
  await press('alerts.mail.return');
  await expect.poll(() => lists().length).toBe(2);
  await expect.poll(() => isOn('alerts.mail.return')).toBe(false);
  expect(isOn('alerts.mail.loss')).toBe(true);
});

test('controllers with equal names show their serial numbers', async () => {
  const { home, navigator } = await start();
  home.set(workshop, 'config.name', 'Cottage');
  await step(() => void navigator.push(SystemsPage, {}));
  await expect.poll(() => texts('main section')).toEqual(['Cottage 000030125VR0Cottage 000030135VR0']);
});

test('a controller’s phones open only if the user is still waiting for them', async () => {
  const { cloud, home, navigator } = await start();
  home.put(24_001, notificationType, 'Calls', cottage);
  const systems = [new SystemRecord(home.get(cottage)!)];
  for (const isPatient of [false, true]) {
    await step(() => void navigator.push(TypesPage, { systems }));
    cloud.fail('objects/list', { late: 100 });
    await press('notifications.types.phones');
    if (!isPatient) await step(() => navigator.back());
    await new Promise((resolve) => setTimeout(resolve, 200));
    await expect.poll(() => navigator.entries.length).toBe(isPatient ? 2 : 0);
  }
  await expect.poll(() => texts('p')).toContain('Text messages and calls of: ');
});

test('a push setting that the cloud doesn’t report can’t be changed, and says why', async () => {
  const { app, cloud, navigator, paramsOf } = await start();
  Object.assign(app, { pushes: { id: 'phone', requestPermission: async () => {}, askPermission: async () => {} } });
  cloud.oldCabinet('user/get_push_settings', () => ({ settings: { alarm_events: 1 } }));
  await step(() => void navigator.push(PushSettingsPage, { systems: [] }));
  await expect.poll(() => texts('[data-testid="pushes.normal_events"]')).toHaveLength(1);
  await press('pushes.normal_events');
  expect([app.notices.current?.title, paramsOf('set_push_settings')]).toEqual(['No data', []]);
});

test('all push settings are sent together, and the cloud’s values are back after a refusal', async () => {
  const sentParams: JsonMap[] = [];
  let storedSettings: JsonMap = { alarm_events: true, normal_events: '0' };
  let refusals = 0;
  const legacyRequest = async (path: string, { params = {} }: { params?: JsonMap } = {}): Promise<JsonMap> => {
    if (path === 'user/get_push_settings') return { settings: storedSettings };
    sentParams.push(params);
    if (refusals-- > 0) throw new Error('refused');
    storedSettings = params.settings as JsonMap;
    return {};
  };
  const settings = new PushSettings({ legacyRequest }, () => 'phone');
  await settings.load();
  expect(settings.flags).toEqual({ alarm_events: true, normal_events: false });
  await settings.set('normal_events', true);
  const others = { security_state: false, system_events: false, low_batt_events: false };
  expect(sentParams).toEqual([
    { player_id: 'phone', settings: { alarm_events: true, normal_events: true, ...others } },
  ]);
  refusals = 1;
  const refused = settings.set('alarm_events', false);
  const later = settings.set('security_state', true);
  await expect(refused).rejects.toThrow('refused');
  await later;
  expect(settings.flags).toMatchObject({ alarm_events: true, normal_events: true, security_state: true });
  expect(sentParams.at(-1)).toMatchObject({
    settings: { alarm_events: true, normal_events: true, security_state: true },
  });

  // Changed on another device.
  storedSettings = { ...storedSettings, security_state: false };
  await settings.load();
  expect(settings.flags).toMatchObject({ normal_events: true, security_state: false });
});

test('push settings that are opened again while a change is in flight show it, so that the next change keeps it', async () => {
  const { app, cloud } = await start();
  const open = () => new PushSettings(app.oldCabinet, () => 'phone');
  const first = open();
  await first.load();
  const isOn = !first.flags.alarm_events;
  cloud.fail('user/set_push_settings', { late: 50 });
  void first.set('alarm_events', isOn);
  const reopened = open();
  await reopened.load();
  expect(reopened.flags.alarm_events).toBe(isOn);
});

test('push settings that are changed one after the other are all sent, even if the app goes to the background at once', async () => {
  const { app, cloud, navigator, paramsOf, lifecycle } = await start();
  Object.assign(app, { pushes: { id: 'phone', requestPermission: async () => {}, askPermission: async () => {} } });
  await step(() => void navigator.push(PushSettingsPage, { systems: [] }));
  await expect.poll(() => texts('[data-testid="pushes.normal_events"]')).toHaveLength(1);
  const settings = { normal_events: !isOn('pushes.normal_events'), security_state: !isOn('pushes.security_state') };
  cloud.fail('user/set_push_settings', { late: 50 });
  await press('pushes.normal_events');
  await press('pushes.security_state');
  await step(() => runInAction(() => (lifecycle.isActive = false)));
  await expect.poll(() => paramsOf('set_push_settings')).toHaveLength(2);
  expect(paramsOf('set_push_settings')[1]).toMatchObject({ settings });
});
