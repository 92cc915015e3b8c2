import { expect, test, vi } from 'vitest';
import { memoryOldDatabase, type OldDatabase } from '../../platform/oldDatabase';
import { memoryPreferences } from '../../platform/preferences';
import { memorySecureStore } from '../../platform/secureStore';
import { Notices } from '../notices';
import { Settings } from './appSettings';
import { SavedCameras } from './cameras';
import { ListFilters } from './listFilters';
import { OldData } from './oldData';
import { SavedAccount } from './savedAccount';

const filter = { type: 'FilterCases', name: 'State', cases: [{ name: 'Alarm', value: 1 }], isEnabled: true };
const serialized = JSON.stringify([
  { type: 'FilterCases', name: 'State', cases: [{ case_name: 'Alarm', case_value: 1 }], filterEnabled: true },
]);

const tables = () => ({
  settings: [{ serverurl: 'https://old', theme: 2, textScale: 1.2, security_pass: '1234', app_version: null }],
  users: [{ email: 'ann@home.test', token: 'abc', admin: null, rememberme: 1 }],
  filters: [
    { form: 'Devices', serialized: '[]' },
    { form: 'Programms', serialized: null },
    { form: 'Devices', serialized: serialized as string | number },
  ],
  object_chart_options: [{ id: '42', scale: 3 }],
  cameras: [
    { uid: 'c1', camera_name: 'Gate', type: 'brand', camera_pass: 'p1' },
    { uid: null, camera_name: 'Lost', type: 'brand', camera_pass: 'p2' },
  ],
  camera_channel_names: [{ uid: 'c1', channel: 2, name: 'Yard' }],
});

function start(database: OldDatabase) {
  const preferences = memoryPreferences();
  const secureStore = memorySecureStore();
  const flags = async () => {
    const kinds = ['setup', 'user', 'filter', 'chart_scale', 'cameras'];
    const all = await Promise.all(kinds.map((kind) => preferences.readFlag(`qelvo_${kind}_migrated_from_sqlite`)));
    return kinds.filter((_, i) => all[i]);
  };
  return {
    preferences,
    secureStore,
    flags,
    oldData: new OldData(preferences, secureStore, database),
    settings: new Settings(preferences, new Notices()),
    savedAccount: new SavedAccount(preferences, secureStore),
    listFilters: new ListFilters(preferences),
    cameras: new SavedCameras(preferences, secureStore),
  };
}

test('everything in the old database is moved, and its file is deleted', async () => {
  const database = memoryOldDatabase(tables());
  const { preferences, secureStore, flags, oldData, settings, savedAccount, listFilters, cameras } = start(database);
  expect(await oldData.move()).toBe(true);
  await settings.load();
  expect(settings.current).toMatchObject({ serverUrl: 'https://old', theme: 'dark', textScale: 1.2, cabinet: 'old' });
  expect(await secureStore.read('security_pass')).toBe('1234');
  expect(await savedAccount.load()).toEqual({ email: 'ann@home.test', isAdmin: false, rememberMe: 1, token: 'abc' });
  expect(await listFilters.read('Devices')).toEqual([filter]);
  expect(await preferences.readInteger('qelvo_chart_scale_42')).toBe(3);
  expect(await preferences.readText('qelvo_cameras_v1')).toBe('[{"uid":"c1","camera_name":"Gate","type":"brand"}]');
  expect(await cameras.load('ann@home.test', true)).toEqual([
    { uid: 'c1', name: 'Gate', type: 'brand', password: 'p1', channelNames: new Map([[2, 'Yard']]) },
  ]);
  expect(await flags()).toHaveLength(5);
  expect(await database.readRows('settings')).toBeUndefined();
  const search = vi.spyOn(database, 'readRows');
  expect(await oldData.move()).toBe(true);
  expect(search).not.toHaveBeenCalled();
});

test('tables that could not be moved are tried again, and later changes stay', async () => {
  const old = tables();
  old.filters.push({ form: 'Programms', serialized: 5 });
  const database = memoryOldDatabase(old);
  const { flags, oldData, listFilters } = start(database);
  expect(await oldData.move()).toBe(false);
  expect(await flags()).toEqual(['setup', 'user', 'chart_scale', 'cameras']);
  expect(await database.readRows('filters')).toBeDefined();

  await listFilters.write('Devices', [{ ...filter, isEnabled: false }]);
  old.filters.pop();
  expect(await oldData.move()).toBe(true);
  expect(await listFilters.read('Devices')).toEqual([{ ...filter, isEnabled: false }]);
});

test('a new installation keeps no administrator of a deleted app, an update does', async () => {
  for (const settings of [undefined, '{}']) {
    const { preferences, secureStore, oldData } = start(memoryOldDatabase());
    if (settings) await preferences.write('qelvo_setup_v1', settings);
    await secureStore.write('admin_session_v1', 'Ada');
    await oldData.move();
    expect(await secureStore.read('admin_session_v1')).toBe(settings && 'Ada');
  }
});

test('a failed write leaves its kind unmarked', async () => {
  const { secureStore, flags, oldData } = start(memoryOldDatabase(tables()));
  vi.spyOn(secureStore, 'write').mockRejectedValueOnce(new Error('Full'));
  expect(await oldData.move()).toBe(false);
  expect(await flags()).toEqual(['user', 'filter', 'chart_scale', 'cameras']);
  expect(await oldData.move()).toBe(true);
  expect(await secureStore.read('security_pass')).toBe('1234');
});

test('a database that does not answer delays the start for 5 seconds in all, a missing one not at all', async () => {
  expect(await start(memoryOldDatabase()).oldData.move()).toBe(true);
  vi.useFakeTimers();
  const silent = { readRows: () => new Promise<undefined>(() => {}), remove: async () => {} };
  const { flags, oldData } = start(silent);
  const move = oldData.move();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await move).toBe(false);
  expect(await flags()).toEqual([]);
  vi.useRealTimers();
});
