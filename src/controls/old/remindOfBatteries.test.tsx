import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { makeClients } from '../../core/api/testClients';
import type { App } from '../../core/app';
import { Notices } from '../../core/notices';
import { Settings } from '../../core/settings/appSettings';
import { Prompts } from '../../core/settings/prompts';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { memoryPreferences } from '../../platform/preferences';
import { AppContext } from '../../ui/appContext';
import { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorView } from '../../ui/navigation/NavigatorView';
import { draw, press, step, texts } from '../../ui/navigation/testStage';
import { remindOfBatteries } from './remindOfBatteries';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));
beforeEach(() => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
});

const day = 24 * 60 * 60 * 1000;

async function start() {
  const { cloud, oldCabinet } = makeClients('old');
  const preferences = memoryPreferences();
  const settings = new Settings(preferences, new Notices());
  const platform = memoryPlatform();
  const opened = vi.spyOn(platform, 'openOutside');
  const app = { oldCabinet, settings, prompts: new Prompts(settings, preferences), platform } as unknown as App;
  const navigator = new AppNavigator();
  await draw(
    <AppContext value={app}>
      <NavigatorView navigator={navigator} />
    </AppContext>,
  );
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  const put = (id: number, kind: number, name: string) => home.put(id, kind, name, 3012, { 'state.power.quality': 1 });
  /** Comes back after this many days and returns the devices that the reminder names. */
  const visit = async (days: number) => {
    vi.setSystemTime(Date.now() + days * day);
    let isOver = false;
    await step(() => void remindOfBatteries({ app, navigator }).then(() => (isOver = true)));
    await expect.poll(() => isOver || navigator.entries.length > 0).toBe(true);
    return texts('button[data-testid^="battery."]').slice(0, -1);
  };
  return { cloud, put, visit, opened };
}

test('a reminder names one type of battery at a time, and a failed request does not postpone it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { cloud, put, visit, opened } = await start();
  put(4001, 1890, 'Attic');
  put(4002, 1665, 'Leak');
  for (const answer of [{ error: 5000010034 }, { body: '{"success":true,"devices":[{"id":4001}]}' }]) {
    cloud.fail('v1/objects/get_discharged_devices', answer);
    expect(await visit(0)).toEqual([]);
  }
  expect(await visit(0)).toEqual(['Attic']);
  await press('offer.later');
  expect(await visit(13)).toEqual([]);
  expect(await visit(2)).toEqual(['Leak']);
  await press('battery.buy');
  expect(opened.mock.calls).toEqual([[expect.stringContaining('cr123a')]]);
  expect(await visit(15)).toEqual(['Attic']);
  vi.useRealTimers();
});

test('a reminder names four devices and counts the others', async () => {
  const { put, visit } = await start();
  for (const at of [1, 2, 3, 4, 5, 6]) put(4000 + at, 1665, `Leak ${at}`);
  expect(await visit(0)).toHaveLength(4);
  expect(texts('article').join()).toContain('Leak 4, and 2 more');
});
