import { observable } from 'mobx';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../core/api/foreground';
import type { App } from '../core/app';
import { openTestObject, withSettings } from '../core/catalog/binding/testObject';
import { currentCatalog } from '../core/catalog/catalog';
import { settingsSections } from '../core/catalog/settings';
import type { JsonMap } from '../core/json/json';
import { CloudObject } from '../core/objects/cloudObject';
import { setTexts } from '../core/texts/translate';
import { AppContext } from '../ui/appContext';
import { AppNavigator } from '../ui/navigation/navigator';
import { NavigatorContext } from '../ui/navigation/page';
import { draw, drawNavigator, press, step, texts, type } from '../ui/navigation/testStage';
import type { SettingHelpers } from './kinds/kind';
import { ObjectSettings } from './ObjectSettings';

setTexts('ru', {});

/** Renders the settings of an object whose type has this catalog config. */
async function show(config: JsonMap, json: JsonMap = {}, helpers: SettingHelpers = {}) {
  const home = openTestObject(config, json);
  const { object, notices } = home;
  await draw(
    <AppContext value={{ access: { epoch: 0 }, notices, theme: { isDark: false } } as App}>
      <NavigatorContext value={new AppNavigator()}>
        {currentCatalog()
          .view(object.type, settingsSections)
          .map((section) => (
            <ObjectSettings key={section.id} object={object} section={section} {...helpers} />
          ))}
      </NavigatorContext>
    </AppContext>,
  );
  return home;
}

const toggle = (id: string, more: JsonMap = {}): JsonMap => ({
  id,
  kind: 'toggle',
  path: `settings.${id}`,
  caption: 'one',
  ...more,
});
const row = (id: string) => document.querySelector<HTMLElement>(`[data-testid="control.${id}"]`);
const flip = (id: string) => step(() => row(id)!.querySelector('input')!.click());
/** Waits for the lazy-loaded view of a row. */
async function drawn(id: string, part = 'input') {
  await act(() => vi.dynamicImportSettled());
  expect(row(id)!.querySelector(part)).not.toBeNull();
}

test('a select shows no text for a value that is not among its options', async () => {
  const options = [{ value: 'wifi', label: 'one' }];
  const link = { id: 'link', kind: 'select', path: 'settings.link', caption: 'many', options };
  const { object } = await show(withSettings(link), { settings: { link: 'gsm' } });
  await drawn('link', 'button');
  expect(row('link')!.textContent).not.toContain('gsm');
  await step(() => object.patch([{ jsonpath: '$.settings.link', operation: 'update', value: 'wifi' }]));
  expect(row('link')!.textContent).toContain('one');
});

test('the row of a schedule says whether the current working mode follows it', async () => {
  const week = { id: 'week', kind: 'schedule', path: 'settings.week', caption: 'one' };
  const { object } = await show(withSettings(week), { dashboard: { mode: { global: 2 } } });
  await drawn('week', 'button');
  expect(row('week')!.textContent).toContain('schedule.notInForce');
  await step(() => object.patch([{ jsonpath: '$.dashboard.mode.global', operation: 'update', value: 6 }]));
  expect(row('week')!.textContent).toContain('schedule.inForce');
});

test('a setting that requires another one is disabled until that is set, with a hint', async () => {
  const needy = toggle('a', { requires: ['settings.sensor'], requiresHint: 'units.percent' });
  const { object, sent } = await show(withSettings(needy), { settings: { sensor: 0 } });
  await drawn('a');
  expect(row('a')!.textContent).toContain('units.percent');
  await flip('a');
  expect(sent).toEqual([]);
  await step(() => object.applySnapshot({ settings: { sensor: 7 } }));
  expect(row('a')!.textContent).not.toContain('units.percent');
  await flip('a');
  expect(sent).toHaveLength(1);
});

test('an object is read-only while its controller synchronises', async () => {
  const readout = { id: 'r', kind: 'readout', path: 'state.value', caption: 'one' };
  const system = { type: 0x1001006, state: { status: 19, value: 5 } };
  const { sent } = await show(withSettings(toggle('a'), readout), system);
  await drawn('a');
  expect(row('a')!.textContent).toContain('app.systemSyncing');
  expect(row('r')!.textContent).not.toContain('app.systemSyncing');
  await flip('a');
  expect(sent).toEqual([]);
});

test('settings whose conditions fail are hidden, and so is a card without settings', async () => {
  const only = (path: string, equals: boolean) => ({ visibleWhen: { path, equals } });
  const groups = [
    [toggle('a'), toggle('b', only('settings.a', true))],
    [toggle('c', only('settings.a', true)), { ...toggle('n'), path: 'name' }],
  ];
  const { object } = await show({
    settings: [
      { id: 's', groups },
      { id: 'hidden', hidden: true, groups: [[toggle('h')]] },
    ],
  });
  expect([document.querySelectorAll('section').length, row('a'), row('b'), row('n'), row('h')]).toEqual([
    1,
    expect.anything(),
    null,
    null,
    null,
  ]);
  await step(() => object.applySnapshot({ settings: { a: true } }));
  expect(document.querySelectorAll('section')).toHaveLength(2);
});

test('if too many objects are chosen, a setting takes the first ones and tells the user', async () => {
  const sensors = { id: 'a', kind: 'objects', path: 'settings.sensors', caption: 'one', limit: 2 };
  const pickObject = async () => [8, 9].map((id) => new CloudObject({ id, name: `S${id}` }));
  const { notices, sent } = await show(withSettings(sensors), { settings: { sensors: [7] } }, { pickObject });
  await drawn('a', 'button');
  await press('objects.choose');
  await expect.poll(() => sent.map(({ data }) => data)).toEqual([{ settings: { sensors: [7, 8] } }]);
  expect(notices.current?.title).toBe('No more than 2 can be chosen');
});

test('objects that another phone adds are kept when some are added or removed here', async () => {
  const sensors = { id: 'a', kind: 'objects', path: 'settings.sensors', caption: 'one', limit: 9 };
  const pickObject = async () => [new CloudObject({ id: 9, name: 'S9' })];
  const { object, finish, sent } = await show(withSettings(sensors), { settings: { sensors: [6, 7] } }, { pickObject });
  await drawn('a', 'button');
  const remove = (id: number) => press(`objects.remove.${id}`);
  await remove(6);
  await remove(7);
  await press('objects.choose');
  await step(() => object.applySnapshot({ settings: { sensors: [7, 8] } }));
  await step(() => finish(1));
  await expect.poll(() => sent.at(-1)!.data).toEqual({ settings: { sensors: [8, 9] } });
});

test('tariffs that failed to load offer nothing but a reload', async () => {
  const stored = { tariffs: [{ name: 'Day', price: 6.5, raraz: 0, end: 0 }] };
  const request = vi.fn(async (): Promise<JsonMap> => stored).mockRejectedValueOnce(new Error('late'));
  await show(withSettings({ id: 't', kind: 'tariffs', caption: 'one' }), {}, { request });
  await drawn('t', '[role=alert]');
  expect(texts('button')).toEqual(['Reload']);
  await press('tariffs.reload');
  const field = (name: string) => document.querySelector<HTMLInputElement>(`[data-testid="tariffs.row.0.${name}"]`)!;
  expect(field('name').value).toBe('Day');
  expect(request).toHaveBeenCalledTimes(2);
  // Focus selects the price, so that typing replaces it.
  await step(() => field('price').focus());
  expect(field('price').selectionStart).toBe(0);
});

test('tariffs are saved even if the app goes to the background right after the tap', async () => {
  const { object } = openTestObject(withSettings({ id: 't', kind: 'tariffs', caption: 'one' }));
  const lifecycle = observable({ isActive: true });
  const foreground = new Foreground(lifecycle);
  const saved: JsonMap[] = [];
  const request = async (_path: string, method: string, params: JsonMap = {}): Promise<JsonMap> => {
    // Requests are sent only while the app is in the foreground.
    if (!foreground.isActive) throw new Error('away');
    if (method === 'POST') saved.push(params);
    await new Promise((resolve) => setTimeout(resolve, 10));
    return { tariffs: [{ name: 'Day', price: 6.5, raraz: 0, end: 0 }] };
  };
  const navigator = await drawNavigator({ foreground });
  const [section] = currentCatalog().view(object.type, settingsSections);
  await step(() => navigator.push(ObjectSettings, { object, section: section!, request }));
  await expect.poll(() => texts('[data-testid="tariffs.save"]')).toHaveLength(1);
  await type(document.querySelector('[data-testid="tariffs.row.0.price"]')!, '7');
  await press('tariffs.save');
  await step(() => (lifecycle.isActive = false));
  await expect.poll(() => saved).toMatchObject([{ tariffs: [{ price: 7 }] }]);
});

test('tariffs that are opened again during a save show what it changes', async () => {
  const { object } = openTestObject(withSettings({ id: 't', kind: 'tariffs', caption: 'one' }));
  let stored: JsonMap = { tariffs: [{ name: 'Day', price: 6.5, raraz: 0, end: 0 }] };
  let arrive = () => {};
  const request = async (_path: string, method: string, params: JsonMap = {}): Promise<JsonMap> => {
    if (method === 'POST') {
      await new Promise<void>((resolve) => (arrive = resolve));
      stored = params;
    }
    return stored;
  };
  const navigator = await drawNavigator({ foreground: new Foreground({ isActive: true }) });
  const [section] = currentCatalog().view(object.type, settingsSections);
  const open = () => step(() => navigator.push(ObjectSettings, { object, section: section!, request }));
  const price = () => document.querySelector<HTMLInputElement>('[data-testid="tariffs.row.0.price"]');
  await open();
  await expect.poll(price).not.toBeNull();
  await type(price()!, '7');
  await press('tariffs.save');
  await step(() => navigator.back());
  await open();
  await step(arrive);
  await expect.poll(() => Number(price()?.value)).toBe(7);
});

test('a limit stored outside its range is shown as the nearest valid value, which can be saved', async () => {
  const range = { min: 0, max: 50, step: 1, handles: { min: { path: 'settings.low' } } };
  const config = withSettings({ id: 'r', kind: 'range', caption: 'one', ...range });
  const { sent } = await show(config, { settings: { low: -3 } });
  await drawn('r');
  const field = row('r')!.querySelector('input')!;
  expect(field.value).toBe('0');
  await step(() => field.focus());
  for (const text of ['', '0']) await type(field, text);
  await step(() => field.blur());
  expect(sent).toMatchObject([{ data: { settings: { low: 0 } } }]);
});

test('a saved limit is outlined in green, even if the other one was refused before', async () => {
  const handles = { min: { path: 'settings.low' }, max: { path: 'settings.high' } };
  const config = withSettings({ id: 'r', kind: 'range', caption: 'one', min: 0, max: 50, step: 1, handles });
  const { finish } = await show(config, { settings: { low: 5, high: 40 } });
  await drawn('r');
  const change = async (id: string, value: string) => {
    const field = row('r')!.querySelector<HTMLInputElement>(`[data-testid="${id}"]`)!;
    await step(() => field.focus());
    await type(field, value);
    await step(() => field.blur());
  };
  const results = () => [...document.querySelectorAll<HTMLElement>('[data-outline]')].map((one) => one.dataset.outline);
  await change('range.min.frame', '7');
  await step(() => finish(1, { code: 0x20006 }));
  expect(results()).toEqual(['failed']);
  await change('range.max.frame', '30');
  await step(() => finish(2));
  expect(results()).toContain('done');
});

test('a control of an unknown kind asks the user to update the app', async () => {
  await show(withSettings({ id: 'x', kind: 'hologram', caption: 'one' }));
  await drawn('x', '[aria-description="hologram"]');
  expect(row('x')!.textContent).toContain('Update the app to change this setting');
});

test('the page of a number saves it, discards it, or stays open if it is not a number', async () => {
  const range = { min: 5, max: 85, step: 1 };
  const config = withSettings({ id: 'n', kind: 'number', path: 'settings.n', caption: 'one', ...range });
  const { object, notices, sent } = openTestObject(config, { settings: { n: 90 } });
  const lifecycle = observable({ isActive: true });
  const foreground = new Foreground(lifecycle);
  const navigator = await drawNavigator({ notices, foreground });
  const [section] = currentCatalog().view(object.type, settingsSections);
  await step(() => navigator.push(ObjectSettings, { object, section: section! }));
  const field = () => document.querySelector<HTMLInputElement>('[data-testid="editor.value"]');
  const open = async () => {
    await drawn('n', 'button');
    await step(() => row('n')!.querySelector('button')!.click());
    expect(field()!.value).toBe('85');
  };

  await open();
  await step(() => navigator.back());
  await open();
  await type(field()!, '40');
  // The number isn't sent in the background, since the user hasn't confirmed it.
  for (const isActive of [false, true]) await step(() => (lifecycle.isActive = isActive));
  await press('editor.cancel');
  expect([field(), sent]).toEqual([null, []]);

  await open();
  await type(field()!, '');
  await step(() => navigator.back());
  expect(texts('[role="alert"]')).toEqual(['Enter a number']);
  // The page has shown this number from the start, in place of the invalid one.
  await type(field()!, '85');
  await step(() => field()!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })));
  expect([field(), sent[0]!.data]).toEqual([null, { settings: { n: 85 } }]);
});
