import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { Json, JsonMap } from '../../core/json/json';
import { Notices } from '../../core/notices';
import { SettingsDocument } from '../../core/settings/settingsDocument';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import type { FormField, FormSection } from './form';
import { SettingsForm } from './SettingsForm';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

/** Account settings whose cloud answers as the test sets it. */
class Stored extends SettingsDocument {
  answer: () => Promise<JsonMap> = async () => ({ push: { isOn: true } });
  override readonly save = vi.fn<(path: string, value: Json) => Promise<unknown>>(async () => {});
  protected override fetch = () => this.answer();
}

async function show(...sections: Partial<FormSection>[]) {
  const document = new Stored();
  const notices = new Notices();
  const all = sections.map((section, at) => ({ id: `s${at}`, fields: [], isCollapsed: false, ...section }));
  const navigator = await drawNavigator({ notices });
  const Page = () => <SettingsForm document={document} sections={() => all} header="All settings" />;
  await step(() => void navigator.push(Page, {}));
  onTestFinished(() => void vi.unstubAllGlobals());
  return { document, notices, navigator };
}

const field = (title: string, more: Partial<FormField> = {}): FormField => ({
  id: title,
  title,
  kind: 'action',
  ...more,
});
const push = field('push', { path: 'push.isOn', kind: 'input-toggle' });
const isOn = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"] input`)?.checked;

test('settings that failed to load can be reloaded, and other rows work meanwhile', async () => {
  const signOut = vi.fn();
  const { document: stored } = await show(
    { fields: [push] },
    { fields: [field('exit', { handler: { onPress: signOut } })] },
  );
  const canUse = () => !document.querySelector('[data-testid=exit]')!.closest('[inert]');
  expect(canUse()).toBe(false);
  stored.answer = () => Promise.reject(new Error('offline'));
  await step(() => stored.load());
  expect(canUse()).toBe(true);
  await press('exit');
  await press('push');
  expect([signOut.mock.calls.length, stored.save.mock.calls]).toEqual([1, []]);
  expect(texts('[role=alert]')[0]).toContain('Settings are not loaded');
  stored.answer = async () => ({ push: { isOn: true } });
  await press('settings.retry');
  await expect.poll(() => isOn('push')).toBe(true);
  await press('push');
  expect([stored.save.mock.calls, isOn('push')]).toEqual([[['push.isOn', false]], false]);
});

test('a value kept on the phone is also sent to the cloud, and the old time zone is restored if it is not saved', async () => {
  let zone: Json = 3;
  const local = {
    get: () => zone,
    set: async (value: Json) => void (zone = value),
    stored: (value: Json) => `UTC+${value}`,
  };
  const options = [3, 5].map((value) => ({ value, label: `+${value}` }));
  const select = field('zone', { kind: 'select', path: 'appearance.timezone', options, handler: { local } });
  const { document: stored, notices } = await show({ fields: [select] });
  await step(() => stored.load());
  stored.save.mockRejectedValueOnce(new Error('refused'));
  const choose = async (hours: number) => {
    await press('zone');
    await expect.poll(() => texts('[role=option]').length).toBe(2);
    await step(() => document.querySelector<HTMLElement>(`[data-testid="settings.option.${hours}"]`)!.click());
  };
  await choose(5);
  await expect.poll(() => notices.current?.title).toBe('refused');
  expect(zone).toBe(3);
  await choose(5);
  await expect.poll(() => stored.save.mock.calls).toEqual(Array(2).fill(['appearance.timezone', 'UTC+5']));
  expect(zone).toBe(5);

  // The cloud has reported the change before the connection breaks.
  stored.answer = async () => ({ appearance: { timezone: 'UTC+3' } });
  stored.save.mockImplementationOnce(() => stored.load().then(() => Promise.reject(new Error('lost'))));
  await choose(3);
  await expect.poll(() => notices.current?.title).toBe('lost');
  expect(zone).toBe(3);
});

test('each group of fields has a card, and collapsed sections open their own pages', async () => {
  const named = (group?: string) => field(`in ${group}`, { group });
  await show(
    { caption: 'First', fields: [named(), named('A'), named('A'), named('')] },
    { caption: 'Folded', isCollapsed: true, fields: [push] },
    { caption: 'Empty' },
    { caption: 'Folded too', isCollapsed: true, fields: [named('B')] },
  );
  const cards = () => texts('section');
  expect(cards()).toEqual(['Firstin undefined', 'Ain Ain A', 'in ', 'All settingsFoldedFolded too']);
  await press('s3');
  expect([texts('h1'), cards()]).toEqual([['Folded too'], ['Bin B']]);
});
