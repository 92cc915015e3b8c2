import { reaction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { showRecord } from '../controls/showRecord';
import type { App } from '../core/app';
import { Commands } from '../core/api/commands';
import { Removal } from '../core/api/removal';
import { makeClients } from '../core/api/testClients';
import type { Hub } from '../core/hub';
import type { JsonMap } from '../core/json/json';
import { isKind } from '../core/model/kinds';
import { parseObjectRecord } from '../core/model/records/parse';
import { Marks } from '../core/objects/marks';
import { type ObjectServices, ObjectStore } from '../core/objects/objectStore';
import { Notices } from '../core/notices';
import { loadTexts } from '../core/texts/translate';
import { memoryPlatform } from '../platform/memoryPlatform';
import { AppContext, HubContext } from '../ui/appContext';
import { AppNavigator } from '../ui/navigation/navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import { draw, press, step, texts, type } from '../ui/navigation/testStage';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // What is loaded when it is needed takes its time on a busy machine.
  await Promise.all([import('./ObjectWindow'), import('./kinds/device')]);
});

const hall = 3101;

/** The window of the sensor in the hall, which stands at an input of its controller. */
async function openHall(more: JsonMap = {}) {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const clients = makeClients('old');
  const { cloud, access, newCabinet, oldCabinet } = clients;
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  const facts: JsonMap = { 'info.iface': { group: 0, port: 3 }, 'info.channel_index': 2, ...more };
  for (const [path, value] of Object.entries(facts)) home.set(hall, path, value);

  const notices = new Notices();
  const told: string[] = [];
  onTestFinished(
    reaction(
      () => notices.current,
      (notice) => notice && told.push(notice.title),
    ),
  );
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const isProgramme = (object: { json: object }) => isKind(object as { json: JsonMap }, 'programme');
  const removal = new Removal(access, newCabinet, oldCabinet, { isRemovable: () => false, isProgramme });
  const app = { ...clients, notices, theme: { isDark: false } } as unknown as App;
  const marks = new Marks(newCabinet, oldCabinet);
  const hub = { objects, removal, marks, commands: new Commands(oldCabinet) } as unknown as Hub;
  const navigator = new AppNavigator();
  await draw(
    <AppContext value={app}>
      <HubContext value={hub}>
        <NavigatorView navigator={navigator} />
      </HubContext>
    </AppContext>,
  );
  const record = parseObjectRecord(home.get(hall)!);
  await step(() => void showRecord(navigator, record));
  await expect.poll(() => texts('h2')).toContain('General settings');
  const sent = () => cloud.calls.splice(0).filter(({ path }) => !path.includes('get_object'));
  return { cloud, home, told, sent, navigator, holder: objects.holderOf(record) };
}

const titles = () => texts('h1');
const isOn = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"] input`)!.checked;

test('a new name goes out when its page is left, and shows wherever the object does', async () => {
  const { sent, holder } = await openHall();
  sent();
  await press('object.change');
  await type(document.querySelector('input[data-testid="object.name"]')!, 'Hall upstairs');
  expect(sent()).toEqual([]);
  await press('nav.back');
  await expect
    .poll(() => sent().map(({ path, params }) => [path, params.name]))
    .toEqual([['/api/task/change_name_3x_device', 'Hall upstairs']]);
  expect([titles(), holder.name]).toEqual([['Hall upstairs'], 'Hall upstairs']);
  await press('object.change');
  await press('nav.back');
  expect(sent()).toEqual([]);
});

test('a refused removal says why and leaves the device; a granted one closes its window', async () => {
  const { cloud, home, sent, navigator } = await openHall();
  await press('object.change');
  await press('object.remove');
  cloud.fail('objects/delete_objects', { error: 5000010034 });
  sent();
  await press('record.remove.confirm');
  await expect.poll(() => texts('[role=alert]').join()).toContain('5000010034');
  expect([home.objects.has(hall), titles()]).toEqual([true, ['Confirmation']]);
  const forget = { id_system: 3012, devices: [{ channel_index: 2, type: 0 }] };
  expect(sent()).toMatchObject([{ params: forget }, { path: '/api/objects/delete_objects' }]);

  await press('record.remove.confirm');
  await expect.poll(() => navigator.entries).toEqual([]);
  expect(home.objects.has(hall)).toBe(false);
});

test('a refused mark falls back with one notice', async () => {
  const { cloud, told } = await openHall({ 'lk.favorite': 0 });
  cloud.fail('objects/add_favorite_objects', { error: 5000010034 });
  await press('device.favorite');
  await expect.poll(() => told).toEqual([expect.stringContaining('5000010034')]);
  expect(isOn('device.favorite')).toBe(false);
  await press('device.favorite');
  await expect.poll(() => isOn('device.favorite')).toBe(true);
});

test('a device leads to the programme that uses it', async () => {
  await openHall({ 'state.block_local_id': 201 });
  await expect.poll(() => texts('[data-testid="object.programme"]')).toHaveLength(1);
  await press('object.programme');
  await expect.poll(titles).toEqual(['Heating']);
});
