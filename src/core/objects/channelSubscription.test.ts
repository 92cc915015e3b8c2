import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { cardFields } from '../realtime/liveSession';
import { settle } from '../realtime/testStreams';
import { neededObjects } from './neededObjects';
import { makeStore, plainRules } from './testStore';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const short = ['name', 'type', 'state', 'customization', 'order'];
const rules = {
  ...plainRules,
  references: () => [{ path: 'settings.source', special: [65535] }],
  measuredObjects: () => ['settings.meter'],
};

test.each<[string, JsonMap, [number, string[]][]]>([
  [
    'system, parent and links; never itself or what is no id',
    { system_id: 2, parent_id: 3, links: { 4: {}, 0: {}, '-1': {}, x: {}, 1: {} } },
    [
      [2, ['name', 'type', 'serial_number', 'state']],
      [3, ['name', 'type']],
      [4, ['name', 'type']],
    ],
  ],
  [
    'what a programme works on',
    { type: 0x2006001, dashboard: { children: [2, { id: 3 }], connections: { 4: 1 }, key_fobs: [5] } },
    [
      [2, [...short, 'dashboard', 'settings']],
      [3, [...short, 'dashboard', 'settings']],
      [4, short],
      [5, short],
    ],
  ],
  [
    'connected devices, however they are listed',
    { dashboard: { children: { 2: {} }, connections: ['3', { id: 4 }, 'x'] } },
    [
      [2, [...cardFields]],
      [3, short],
      [4, short],
    ],
  ],
  [
    'what settings name, save special values',
    { settings: { source: [65535, 2], meter: 3, lora: { master_id: 2 } } },
    [
      [2, [...short, 'dashboard', 'connection']],
      [3, [...short, 'dashboard']],
    ],
  ],
])('pages need %s', (_, json, expected) => {
  const needed = neededObjects({ id: 1, type: 0x1001006, ...json }, true, rules);
  expect([...needed].map(([id, fields]) => [id, [...fields]])).toEqual(expected);
});

// 200 streams take their time on a busy machine.
test('an event for one of 200 open objects refreshes one', { timeout: 60_000 }, async () => {
  const ids = Array.from({ length: 200 }, (_, i) => 8001 + i);
  const { home, listed, store } = makeStore(
    'v4',
    ids.map((id) => ({ id, type: 0x1018001 })),
  );
  const objects = ids.map(listed);
  for (const object of objects) store.openObject(object);
  await settle(100);
  const before = objects.map(({ revision }) => revision);
  home.set(8007, 'state.status', 5);
  home.runCommand({ objectId: 8009, code: 20, payload: { a: 1 } });
  await settle(5);
  const refreshed = objects.filter(({ revision }, i) => revision !== before[i]);
  expect(refreshed.map(({ id }) => id)).toEqual([8007, 8009]);
  expect(objects[6]!.storedValueAt('state.status')).toBe(5);
});

test('related objects come and go with the references to them; a refused one is requested again', async () => {
  const { cloud, home, listed, store } = makeStore('v4', [
    { id: 7001, type: 0x1018001, system_id: null, parent_id: null },
    { id: 7002, type: 0x1018001, name: 'Other' },
  ]);
  const object = listed(7001);
  store.openObject(object);
  await settle();
  const related = () => object.relatedObjects.map(({ id }) => id);
  cloud.fail('objects/sse/add', { error: 5011 });
  home.set(7001, 'links', { 7002: {} });
  await settle();
  expect(related()).toEqual([7001]);
  home.set(7001, 'order', 3);
  await settle();
  expect([related(), object.relatedObjects[1]?.name]).toEqual([[7001, 7002], 'Other']);
  home.set(7001, 'links', {});
  await settle();
  expect(related()).toEqual([7001]);
  expect(cloud.calls.at(-1)!.params).toEqual({ ids: [7002] });
  home.set(7001, 'links', { 7002: {} });
  await settle();
  expect(related()).toEqual([7001, 7002]);
  home.remove(7002);
  await settle();
  expect(related()).toEqual([7001]);
});

test('an object comes without the members that only the catalog names if the cloud refuses those', async () => {
  const { cloud, listed, store } = makeStore('v4', [{ id: 7001, type: 0x1018001, settings: { a: 1 } }], {
    ...plainRules,
    settingMembers: () => ['settings', 'curve'],
  });
  const object = listed(7001);
  cloud.fail('objects/sse/add', { status: 400 });
  store.openObject(object);
  await settle();
  expect(object.storedValueAt('settings.a')).toBe(1);
  expect(cloud.calls.at(-1)!.params.fields).not.toContain('curve');
});

test.each([
  [5022, 1],
  [3009, undefined],
])('a refused object is requested in full after a pause while the session lasts: error %i', async (error, value) => {
  const { cloud, listed, store } = makeStore('v4', [{ id: 7001, type: 0x1018001, settings: {}, curve: 1 }], {
    settingMembers: () => ['curve'],
  });
  const object = listed(7001);
  delete object.ownJson.curve;
  // Two requests are for the object, with and without the member that only the catalog names, and one for its system.
  for (let count = 0; count < 3; count++) cloud.fail('objects/sse/add', { error });
  store.openObject(object);
  await settle(4000);
  expect(object.areSettingsLoaded).toBe(false);
  await settle(2000);
  expect(object.storedValueAt('curve')).toBe(value);
});

test('the end of a command is emitted even if the cloud has not reported it before', async () => {
  const { cloud, listed, store } = makeStore('v4', [{ id: 7001, type: 0x1018001 }]);
  const object = listed(7001);
  store.openObject(object);
  await settle();
  const ends: string[] = [];
  object.finished.listen(({ key, code }) => ends.push(`${key} ${code}`));
  const commands = { restore: { code: 0 }, other: { code: 0, object_id: 7002 } };
  for (const stream of cloud.streams.open) stream.send('delete', { commands });
  await settle();
  expect(ends).toEqual(['command:restore 0']);
});

test('an empty list of settings counts as loaded settings', async () => {
  const { listed, store } = makeStore('v4', [{ id: 7001, type: 0x1018001, settings: [] }]);
  const object = listed(7001);
  store.openObject(object);
  await settle();
  expect(object.areSettingsLoaded).toBe(true);
});

test('a related object is absent only once the cloud has said that it does not exist', async () => {
  const { listed, store } = makeStore('v4', [
    { id: 7001, type: 0x1018001, settings: {}, links: { 7002: {}, 7009: {} } },
    { id: 7002, type: 0x1018001 },
  ]);
  const object = listed(7001);
  const absent = () => [7002, 7009].filter((id) => object.isAbsent(id));
  store.openObject(object);
  expect(absent()).toEqual([]);
  await settle();
  expect([object.areSettingsLoaded, absent()]).toEqual([true, [7009]]);
});

test('a moved object keeps only what its new copy has, and a deleted one is closed', async () => {
  const { cloud, home, listed, store } = makeStore('v4', [{ id: 7001, type: 0x1018001, power: { level: 3 } }]);
  const object = listed(7001);
  store.openObject(object);
  await settle();
  delete home.objects.get(7001)!.power;
  for (const stream of cloud.streams.open) stream.send('migration', { objects: [7001] });
  await settle();
  expect(object.storedValueAt('power')).toBeUndefined();
  expect(object.type).toBe(0x1018001);

  home.remove(7001);
  await settle();
  expect(object.isControllable).toBe(false);
});

test('objects that were deleted while the subscription was lost are gone too', async () => {
  const { cloud, home, listed, store } = makeStore('v4', [
    { id: 7001, type: 0x1018001, settings: {}, links: { 7002: {} } },
    { id: 7002, type: 0x1018001 },
  ]);
  const object = listed(7001);
  store.openObject(object);
  await settle();
  const removeUnreported = async (id: number) => {
    cloud.streams.forget();
    home.remove(id);
    await settle(11_000);
  };
  await removeUnreported(7002);
  expect(object.relatedObjects.map(({ id }) => id)).not.toContain(7002);
  expect([object.isAbsent(7002), object.isGone]).toEqual([true, false]);
  await removeUnreported(7001);
  expect(object.isGone).toBe(true);
});
