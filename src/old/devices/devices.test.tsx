import { beforeAll, expect, test, vi } from 'vitest';
import { showRecord } from '../../controls/old/showRecord';
import type { JsonMap } from '../../core/json/json';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { SystemRecord } from '../../core/model/old/records/systems';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { press, pressEscape, step, texts, type } from '../../ui/navigation/testStage';
import { isOn, openWindow } from './testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([import('./ObjectWindow'), import('./kinds/analogSensor')]);
});

const hall = 3101;

/** Opens the window of the hall's sensor, which is wired to an input of its controller. */
const openHall = (more: JsonMap = {}) =>
  openWindow((home) => {
    const facts: JsonMap = { 'info.iface': { group: 0, port: 3 }, 'info.channel_index': 2, ...more };
    for (const [path, value] of Object.entries(facts)) home.set(hall, path, value);
    return hall;
  });

const titles = () => texts('h1');

test.each([
  [hall, ['Cottage · 000030125VR0']],
  [3012, []],
])('the page of %d names the controller that it belongs to, and its number: %j', async (id, expected) => {
  await openWindow((home) => {
    home.set(3012, 'system_name', 'Cottage');
    return id;
  });
  expect(texts('[data-testid="object.controller"]')).toEqual(expected);
});

test('a new name is sent when the user leaves its page or the app, and shows wherever the object does', async () => {
  const { newRequests, holder, lifecycle } = await openHall();
  newRequests();
  await press('object.change');
  await type(document.querySelector('input[data-testid="object.name"]')!, 'Hall upstairs');
  expect(newRequests()).toEqual([]);
  await press('nav.back');
  await expect
    .poll(() => newRequests().map(({ path, params }) => [path, params.name]))
    .toEqual([['/api/task/change_name_3x_device', 'Hall upstairs']]);
  expect([titles(), holder.name]).toEqual([['Hall upstairs'], 'Hall upstairs']);
  await press('object.change');
  const field = document.querySelector<HTMLInputElement>('input[data-testid="object.name"]')!;
  await step(() => field.focus());
  await type(field, 'Hal');
  await pressEscape(field);
  await press('nav.back');
  expect(newRequests()).toEqual([]);

  await press('object.change');
  await type(document.querySelector('input[data-testid="object.name"]')!, 'Hall');
  await step(() => (lifecycle.isActive = false));
  await step(() => (lifecycle.isActive = true));
  await press('nav.back');
  const names = () => newRequests().flatMap(({ path, params }) => (path.includes('change_name') ? params.name : []));
  await expect.poll(names).toEqual(['Hall']);

  // A call comes in after the user has cleared the field to type another name.
  await press('object.change');
  await type(document.querySelector('input[data-testid="object.name"]')!, '');
  await step(() => (lifecycle.isActive = false));
  await step(() => (lifecycle.isActive = true));
  expect(names()).toEqual([]);
  await press('nav.back');
  await expect.poll(names).toEqual(['']);
});

test.each([
  ['', []],
  ['Attic', ['Attic']],
])('a tap on a push notification while "%s" is typed as the name sends %j', async (typed, sentNames) => {
  const { newRequests, tapPush } = await openHall();
  newRequests();
  await press('object.change');
  await type(document.querySelector('input[data-testid="object.name"]')!, typed);
  await tapPush();
  await vi.waitFor(() => expect(texts('[data-testid="object.name"]')).toEqual([]));
  expect(newRequests().flatMap(({ path, params }) => (path.includes('change_name') ? params.name : []))).toEqual(
    sentNames,
  );
});

test('a name that was refused while the app was hidden is sent again when the page closes', async () => {
  const { cloud, home, noticeTitles, lifecycle } = await openHall();
  await press('object.change');
  await type(document.querySelector('input[data-testid="object.name"]')!, 'Hall upstairs');
  cloud.fail('task/change_name_3x_device', { error: 5000010034 });
  await step(() => (lifecycle.isActive = false));
  await expect.poll(() => noticeTitles.length).toBe(1);
  await step(() => (lifecycle.isActive = true));
  await press('nav.back');
  await expect.poll(() => home.get(hall)?.config).toMatchObject({ name: 'Hall upstairs' });
});

test('an object shows settings only from its own record, not from a part of another, even if its load fails', async () => {
  const { cloud, home, navigator } = await openHall();
  const reopen = async (json: JsonMap, trouble: Parameters<typeof cloud.fail>[1]) => {
    await press('nav.back');
    await expect.poll(() => navigator.entries).toEqual([]);
    cloud.fail('objects/get_object', trouble);
    await step(() => void showRecord(navigator, parseObjectRecord(json)));
  };
  const record = home.get(hall)!;
  await reopen(record, 'hang');
  await expect.poll(() => texts('h2')).toContain('General settings');
  await reopen({ ...record, id: 3999 }, 'hang');
  expect([titles(), texts('h2')]).toEqual([['Hall'], []]);

  home.put(3998, 1889, 'Attic', 3012);
  await reopen({ id: 3998, cloud_type: 1889, name: 'Attic' }, { error: 5000010034 });
  await expect.poll(() => texts('h2')).toEqual(['Server rejected the request.']);
  await press('object.retry');
  await expect.poll(() => texts('h2')).toContain('General settings');
});

test('a refused removal says why and leaves the device; a granted one closes its window', async () => {
  const { cloud, home, newRequests, navigator } = await openHall();
  await press('object.change');
  await press('object.remove');
  cloud.fail('objects/delete_objects', { error: 5000010034 });
  newRequests();
  await press('record.remove.confirm');
  await expect.poll(() => texts('[role=alert]').join()).toContain('5000010034');
  expect([home.objects.has(hall), titles()]).toEqual([true, ['Settings']]);
  const forget = { id_system: 3012, devices: [{ channel_index: 2, type: 0 }] };
  expect(newRequests()).toMatchObject([{ params: forget }, { path: '/api/objects/delete_objects' }]);

  await press('record.remove.confirm');
  await expect.poll(() => navigator.entries).toEqual([]);
  expect(home.objects.has(hall)).toBe(false);
});

test.each([
  [[3012], 'Hall'],
  [[3012, 3013], 'Hall · Cottage'],
  [[3013], 'Hall · Cottage'],
])('with the controllers %j, the question before a removal names “%s”', async (controllers, name) => {
  const { home, hub } = await openHall({ system_name: 'Cottage' });
  hub.objects.forHolders.systems = controllers.map((id) => new SystemRecord(home.get(id)!));
  await press('object.change');
  await press('object.remove');
  expect(texts('[role=dialog] p')).toEqual([name]);
});

test('a refused favourite mark is taken back, with one notice', async () => {
  const { cloud, noticeTitles } = await openHall({ 'lk.favorite': 0 });
  cloud.fail('objects/add_favorite_objects', { error: 5000010034 });
  await press('device.favorite');
  await expect.poll(() => noticeTitles).toEqual([expect.stringContaining('5000010034')]);
  expect(isOn('device.favorite')).toBe(false);
  await press('device.favorite');
  await expect.poll(() => isOn('device.favorite')).toBe(true);
});

test('a failed pull-to-refresh says why, once', async () => {
  const { cloud, noticeTitles, lifecycle } = await openHall();
  const refuse = () => cloud.fail('objects/get_object', { error: 5000010034 });
  const touch = (type: string, clientY: number) => {
    const event = new Event(type, { bubbles: true, cancelable: true });
    document.querySelector('h2')!.dispatchEvent(Object.assign(event, { touches: [{ clientX: 0, clientY }] }));
  };
  refuse();
  await step(() => {
    touch('touchstart', 0);
    touch('touchmove', 200);
    touch('touchend', 200);
  });
  await expect.poll(() => noticeTitles).toEqual([expect.stringContaining('5000010034')]);
  // Failures of the page's own polling stay silent.
  refuse();
  cloud.calls.length = 0;
  await step(() => (lifecycle.isActive = false));
  await step(() => (lifecycle.isActive = true));
  await expect.poll(() => cloud.calls.length).toBeGreaterThan(0);
  await step(() => {});
  expect(noticeTitles).toHaveLength(1);
});

test('a device opens the programme that uses it, and says that it is used before the name has loaded', async () => {
  const { cloud, home, holder } = await openHall();
  const used = () => texts('[data-testid="object.programme"]');
  expect(used()).toEqual([]);
  home.set(hall, 'state.block_local_id', 201);
  let answer = () => {};
  cloud.fail('objects/get_object_by_local_id', { late: new Promise<void>((resolve) => (answer = resolve)) });
  await step(() => void holder.reload());
  await expect.poll(used).toEqual(['Used in ...']);
  answer();
  await expect.poll(used).toEqual(['Used in Heating']);
  await press('object.programme');
  await expect.poll(titles).toEqual(['Heating']);
});
