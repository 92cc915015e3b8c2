import { expect, test, vi } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { memoryPreferences } from '../../platform/preferences';
import { Notices } from '../notices';
import { Settings } from './appSettings';

const key = 'qelvo_setup_v1';

async function start(stored?: object | string) {
  const preferences = memoryPreferences();
  if (stored) await preferences.write(key, typeof stored === 'string' ? stored : JSON.stringify(stored));
  const notices = new Notices();
  const settings = new Settings(preferences, notices);
  const saved = async () => JSON.parse((await preferences.readText(key)) ?? 'null');
  return { preferences, notices, settings, saved };
}

test('a chosen theme is stored with all other settings and comes back', async () => {
  const { preferences, notices, settings, saved } = await start();
  await settings.load();
  await settings.change({ theme: 'dark', language: 'ru', cabinet: 'new', surveyDate: new Date(2026, 0, 2) });
  const stored = await saved();
  expect(Object.keys(stored)).toHaveLength(44);
  expect([Object.keys(stored)[0], Object.keys(stored).at(-1)]).toEqual(['serverUrl', 'cloud_server_url']);
  expect(stored).toMatchObject({
    serverUrl: buildSettings.oldCabinet.production,
    theme: 2,
    language: 1,
    app_version: 2,
    survey_show_date: '2026-01-02 00:00:00.000',
    accent: null,
  });
  const restarted = new Settings(preferences, notices);
  await restarted.load();
  expect(restarted.current).toEqual(settings.current);
  expect(notices.current).toBeUndefined();
});

test('reads what older versions stored', async () => {
  const { settings } = await start({
    textScale: 2,
    theme: 3,
    show_cameres_in_menu: true,
    va3_accounts: { ' Ann@B.ru ': 'https://x', c: 5 },
    rurid: true,
  });
  await settings.load();
  expect(settings.current).toMatchObject({ textScale: 1.4, theme: 'dark', hideCameras: false, partnerBrand: true });
  expect([...settings.current.movedAccounts]).toEqual([['ann@b.ru', 'https://x']]);
});

test('a value of the wrong type does not affect the others', async () => {
  const { notices, settings, saved } = await start({ theme: 1, textScale: 'big' });
  await settings.load();
  expect(settings.current).toMatchObject({ theme: 'light', textScale: 1 });
  expect(notices.current).toMatchObject({ tone: 'error', seconds: 10 });
  await settings.change({ accent: 'blue' });
  expect(await saved()).toMatchObject({ theme: 1, textScale: 1, accent: 'blue' });
});

test('a broken store leaves the defaults, and settings work for this run', async () => {
  const { notices, preferences, settings } = await start();
  vi.spyOn(preferences, 'readText').mockRejectedValue(new Error('No store'));
  const write = vi.spyOn(preferences, 'write').mockRejectedValue(new Error('No store'));
  await settings.load();
  await settings.change({ theme: 'dark' });
  // Unreadable settings are replaced, if possible.
  expect(write).toHaveBeenCalledOnce();
  expect(settings.current).toMatchObject({ theme: 'dark', textScale: 1 });
  expect(notices.current?.title).toContain('No store');
});

test('changes made while the settings load override them; many share a write', async () => {
  const { preferences, settings, saved } = await start({ theme: 1, accent: 'red' });
  const write = vi.spyOn(preferences, 'write');
  const changes = Array.from({ length: 100 }, (_, i) => settings.change({ mainView: i, theme: 'dark' }));
  await Promise.all([settings.load(), ...changes]);
  expect(settings.current).toMatchObject({ theme: 'dark', accent: 'red', mainView: 99 });
  expect(write.mock.calls.length).toBeLessThanOrEqual(2);
  expect(await saved()).toMatchObject({ theme: 2, accent: 'red', main_view: 99 });
});

test('the retired address of the old cabinet is replaced for good', async () => {
  const { settings, saved } = await start({ serverUrl: `https://${buildSettings.oldCabinet.retiredHost}/` });
  await settings.load();
  expect(settings.current.serverUrl).toBe(buildSettings.oldCabinet.production);
  await expect.poll(async () => (await saved()).serverUrl).toBe(buildSettings.oldCabinet.production);
});

test('a window of the browser keeps what another one has changed since', async () => {
  const { preferences, notices, settings, saved } = await start({ accent: 'red' });
  const other = new Settings(preferences, notices);
  await Promise.all([settings.load(), other.load()]);
  await other.change({ theme: 'dark', language: 'en', accent: undefined });
  await settings.change({ deviceListExpanded: [5] });
  expect(await saved()).toMatchObject({ theme: 2, language: 0, accent: null, device_list_expanded: [5] });
  // A sign-in sets the cabinet, even if it is still the same in this window.
  await other.change({ cabinet: 'new' });
  await settings.change({ cabinet: 'old' });
  expect(await saved()).toMatchObject({ theme: 2, app_version: 1 });
});
