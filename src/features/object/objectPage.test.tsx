import { runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { ConnectionFailure } from '../../core/api/errors';
import { ObjectList } from '../../core/lists/objectLists';
import { press, step, texts, type } from '../../ui/navigation/testStage';
import ObjectPage from './ObjectPage';
import SectionPage from './SectionPage';

test('an object opened without a connection loads once the connection is back', async () => {
  const { app, hub, navigator } = await openHome();
  vi.spyOn(hub.objects, 'fetchObject').mockRejectedValueOnce(new ConnectionFailure('Gone'));
  const lose = (isLost: boolean) => step(() => runInAction(() => (app.connection.isLost = isLost)));
  await lose(true);
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'journal' }));
  await expect.poll(() => texts('[data-testid="object.error"]')).toHaveLength(1);
  // A reload opens the same tab.
  expect(navigator.top?.address).toBe('/object/33?tab=journal');
  await lose(false);
  await expect.poll(() => texts('h1')).toContain('Living room');
});

test('an object whose request got lost while the connection held can be requested again', async () => {
  const { hub, navigator } = await openHome();
  vi.spyOn(hub.objects, 'fetchObject').mockRejectedValueOnce(new ConnectionFailure('Gone'));
  await step(() => void navigator.push(ObjectPage, { id: 33 }));
  await expect.poll(() => texts('[data-testid="object.error"]')).toHaveLength(1);
  await press('Retry');
  await expect.poll(() => texts('h1')).toContain('Living room');
});

test('the page says why it waits for the settings that the cloud refuses, until they come', async () => {
  const { cloud, hub, navigator } = await openHome();
  const devices = new ObjectList(hub.lists.feeds, 'devices');
  await devices.refresh();
  const object = devices.items.find(({ id }) => id === 33)!;
  for (let attempt = 0; attempt < 2; attempt++) cloud.fail('objects/sse/add', { error: 5022 });
  await step(() => void navigator.push(ObjectPage, { id: 33, object, tab: 'settings' }));
  await expect.poll(() => texts('[role="alert"]')).toEqual(['The system is offline']);
  await expect.poll(() => texts('[role="alert"]'), { timeout: 10_000 }).toEqual([]);
});

test('an object’s page waits for the account’s settings only until they have loaded once', async () => {
  const { cloud, hub, navigator } = await openHome();
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'settings' }));
  await expect.poll(() => texts('[data-testid="object.attention.show"]')).toHaveLength(1);
  cloud.fail('GET users/settings', 'hang');
  await step(() => void hub.userSettings.load());
  expect(texts('[data-dimmed] [data-testid="object.attention.show"], [data-pending]')).toEqual([]);
});

test.each([
  [33, 'access.sharing', 0, ['House']],
  [33, 'access.sharing', 2, ['House · SN QC40-000412']],
  [33, 'system_id', 4444, []],
  [33, 'system_id', null, []],
  [412, 'access.sharing', 2, ['SN QC40-000412']],
  [412, 'access.sharing', 0, []],
])('the page of object %d, whose %s is %d, shows its controller as %j', async (id, path, value, expected) => {
  const { cloud, navigator } = await openHome();
  cloud.account('ann@home.test', 'new')!.home.set(id, path, value);
  await step(() => void navigator.push(ObjectPage, { id, tab: 'information' }));
  await expect.poll(() => texts('[data-testid="object.status"]')).toHaveLength(1);
  await expect.poll(() => texts('[data-testid="object.controller"]')).toEqual(expected);
});

test('the page of a device distinguishes two controllers of the same name', async () => {
  const { cloud, navigator } = await openHome();
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'information' }));
  const controller = () => texts('[data-testid="object.controller"]');
  await expect.poll(controller).toEqual(['House']);
  cloud.account('ann@home.test', 'new')!.home.set(230, 'name', 'House');
  await expect.poll(controller).toEqual(['House · SN QC40-000412']);
  // A single controller isn't named.
  for (const id of [97, 230]) cloud.account('ann@home.test', 'new')!.home.remove(id);
  await expect.poll(controller).toEqual([]);
});

test('a device marks its values as old while its controller is offline', async () => {
  const { cloud, navigator } = await openHome();
  const report = (status: number) => cloud.account('ann@home.test', 'new')!.home.set(412, 'state.status', status);
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'information' }));
  await expect.poll(() => texts('h1')).toContain('Living room');
  // The page looks old, and its card says why.
  const staleTexts = () => [texts('[data-stale] h1'), texts('[data-testid="object.offline.hint"]').length];
  report(0);
  await expect.poll(staleTexts).toEqual([['Living room'], 1]);
  report(3);
  await expect.poll(staleTexts).toEqual([[], 0]);
});

test('a link to settings that are stored in the circuits of a heating programme says when there are no circuits', async () => {
  const { cloud, navigator } = await openHome();
  cloud.account('ann@home.test', 'new')!.home.put(900, 0x2006001, 'Heating', 412);
  const open = (id: number) => step(() => void navigator.push(SectionPage, { id, section: 'outsideSensors' }));
  await open(900);
  await expect.poll(() => texts('main')).toEqual(['No data']);
  await open(640);
  await expect.poll(() => texts('main')).toEqual(['MainSpare']);
});

test.each([
  ['children', 0x2006001, 0x200a001, 'No circuits yet'],
  ['scheme', 0x2006001, 0x200a001, 'No circuits yet'],
  ['children', 0x1011001, 0x1014001, 'No connected devices'],
])('the tab "%s" of %d says that there is nothing only once that is known', async (tab, type, childType, emptyText) => {
  const { cloud, navigator } = await openHome();
  const { home } = cloud.account('ann@home.test', 'new')!;
  home.put(900, type, 'Parent', 412);
  home.put(901, childType, 'Child', 412);
  await step(() => void navigator.push(ObjectPage, { id: 900, tab }));
  const content = () => document.body.textContent;
  await expect.poll(content).toContain(emptyText);
  let answer = () => {};
  const late = new Promise<void>((resolve) => (answer = resolve));
  // The page of a heating programme also opens its first circuit.
  for (let i = 0; i < 2; i++) cloud.fail('objects/sse/add', { late });
  home.set(900, 'dashboard.children', [901]);
  await expect.poll(content).not.toContain(emptyText);
  expect(content()).not.toContain('Child');
  answer();
  await expect.poll(content).toContain('Child');
});

test('events and measurements keep their state while another tab is shown', async () => {
  const { app, navigator } = await openHome();
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'journal' }));
  await expect.poll(() => texts('[data-testid="object.feed.telemetry"]')).toHaveLength(1);
  await press('object.feed.telemetry');
  const share = vi.spyOn(app.platform, 'share').mockResolvedValue();
  await press('share.link');
  expect(share).toHaveBeenCalledWith(expect.stringMatching(/\/33\?tab=telemetry$/));
  await press('telemetry.order');
  await press('object.tab.settings');
  expect(texts('[data-testid="telemetry.order"]')).toEqual([]);
  const apiCall = vi.spyOn(app.newCabinet, 'v3Call');
  await press('object.tab.telemetry');
  expect(texts('[data-testid="telemetry.order"]')).toEqual(['Oldest first']);
  // The list is also refreshed.
  expect(apiCall.mock.calls.map(([path]) => path)).toContain('telemetry');
});

test('a double tap shares the link once', async () => {
  const { app, navigator } = await openHome();
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'information' }));
  await expect.poll(() => texts('[data-testid="share.link"]')).toHaveLength(1);
  const share = vi.spyOn(app.platform, 'share').mockReturnValue(new Promise(() => {}));
  await press('share.link');
  await press('share.link');
  expect(share).toHaveBeenCalledOnce();
});

const field = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"]`);

async function dial(phone: string) {
  await press('contacts.0');
  await expect.poll(() => field('contact.phone')).not.toBeNull();
  await type(field('contact.phone')!, phone);
  await press('nav.back');
}
const price = (text: string) => type(field('tariffs.row.0.price')!, text);

const unsavedEdits = [
  ['contacts', 412, 'contacts.0', dial, ['8900', '89007654321'], 'devices/412/command', 'The system is offline'],
  ['tariffs', 900, 'tariffs.row.0.price', price, ['ten', '10'], 'devices/tariffs', 'Could not save the tariffs'],
] as const;

async function openSettings(id: number, fieldId: string) {
  const home = await openHome();
  home.cloud.account('ann@home.test', 'new')!.home.put(900, 0x1018002, 'Meter', 412);
  await step(() => void home.navigator.push(ObjectPage, { id, tab: 'settings' }));
  await expect.poll(() => field(fieldId)).not.toBeNull();
  return home;
}

test.each(unsavedEdits)(
  'leaving unsaved %s asks whether to save them',
  async (...[, id, fieldId, change, texts, path]) => {
    const { app, cloud, navigator } = await openSettings(id, fieldId);
    const saved = () => cloud.calls.filter(({ method, path: to }) => method === 'POST' && to.endsWith(path)).length;
    const isAskedByBrowser = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
    expect(isAskedByBrowser()).toBe(false);
    await change(texts[0]);
    await step(() => void navigator.push(ObjectPage, { id: 33 }));
    expect(isAskedByBrowser()).toBe(true);
    await step(() => navigator.back());
    await press('object.tab.information');
    await press('unsaved.save');
    await expect.poll(() => app.notices.current?.title).toMatch(/^Check /);
    await change(texts[1]);
    await press('nav.back');
    expect(saved()).toBe(0);
    await press('unsaved.save');
    await expect.poll(() => navigator.entries).toHaveLength(0);
    expect(saved()).toBe(1);
    expect(isAskedByBrowser()).toBe(false);
  },
);

test.each(unsavedEdits)(
  'a failure to save %s is shown once, wherever the user has gone in the meantime',
  async (...[, id, fieldId, change, texts, path, reason]) => {
    const { app, cloud, navigator } = await openSettings(id, fieldId);
    const showNotice = vi.spyOn(app.notices, 'show');
    await change(texts[1]);
    for (const leavePage of [
      () => step(() => void navigator.push(ObjectPage, { id: 33 })),
      () => press('object.tab.information'),
    ]) {
      let answerRequest = () => {};
      cloud.fail(path, { error: 5022, late: new Promise<void>((resolve) => (answerRequest = resolve)) });
      await press('nav.back');
      await press('unsaved.save');
      await leavePage();
      answerRequest();
      await expect.poll(() => showNotice.mock.calls.map(([{ title }]) => title)).toEqual([reason]);
      showNotice.mockClear();
      if (navigator.entries.length > 1) await step(() => navigator.back());
    }
  },
);

test('a tab that is selected while changes are being saved stays selected', async () => {
  const { cloud, navigator } = await openHome();
  await step(() => void navigator.push(ObjectPage, { id: 412, tab: 'settings' }));
  await expect.poll(() => field('contacts.0')).not.toBeNull();
  await dial('89007654321');
  cloud.delay = 100;
  await press('object.tab.information');
  await press('unsaved.save');
  await press('object.tab.service');
  await new Promise((resolve) => setTimeout(resolve, 300));
  await step(() => {});
  expect(field('object.tab.service')!.getAttribute('aria-pressed')).toBe('true');
});
