import { act } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openHome } from '../../../../tests/home';
import { openTestObject, withSettings } from '../../../core/catalog/binding/testObject';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { step, type } from '../../../ui/navigation/testStage';
import { searchObject } from './entries';
import ObjectSearchPage from './ObjectSearchPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

test('settings whose name matches come before those that match only in their description', () => {
  const setting = (id: string, caption: string, more = {}) => ({
    id,
    kind: 'number',
    path: `settings.${id}`,
    caption,
    min: 0,
    max: 9,
    step: 1,
    ...more,
  });
  const { object } = openTestObject(
    withSettings(
      setting('a', 'Delay', { description: 'How long the pump waits, 1\u{a0}234,5 s at most' }),
      setting('b', 'Pump'),
      setting('c', 'Pmup speed'),
      setting('d', 'Pump', { visibleWhen: 'gone' }),
      setting('e', 'Speed', { unit: 'rpm' }),
    ),
    { name: 'Cellar' },
  );
  const find = (text: string) => searchObject(object, text).map(({ key }) => key);
  expect(find('pump')).toEqual([]);
  object.areSettingsLoaded = true;
  object.reportChange();
  expect(find('gevg')).toEqual([]);
  expect(find('pump')).toEqual(['settings.all.0.b', 'settings.all.0.a']);
  expect(find('speed rpm')).toEqual(['settings.all.0.e']);
  expect(find('settings delay')).toEqual(['settings.all.0.a']);
  expect(find(' - ')).toEqual([]);
  for (const number of ['1234.5', '1234,5', '1 234,5']) expect(find(number)).toEqual(['settings.all.0.a']);

  const { object: sensor } = openTestObject({ graph: { panels: [{ series: [{ line: 1 }] }] } });
  const findTabs = (text: string) => searchObject(sensor, text).map(({ key }) => key);
  for (const word of ['events', 'journal']) expect(findTabs(word)).toEqual(['page.journal']);
  for (const word of ['measurements', 'telemetry']) expect(findTabs(word)).toEqual(['page.telemetry']);
});

test('the name can’t be changed in the results while the controller synchronises', async () => {
  const { hub, navigator } = await openHome();
  const boiler = await hub.objects.fetchObject(610);
  hub.objects.openObject(boiler);
  await step(() => void navigator.push(ObjectSearchPage, { object: boiler }));
  await type(document.querySelector('[data-testid="object.search.input"]')!, 'rename');
  const isLocked = () => document.querySelector('[data-testid="object.name"]')?.getAttribute('aria-disabled');
  await expect.poll(isLocked).toBe('false');
  const system = boiler.relatedObjects.find(({ isSystem }) => isSystem)!;
  await step(() => system.patch([{ jsonpath: '$.state.status', operation: 'update', value: 19 }]));
  expect(isLocked()).toBe('true');
});

test('a setting can be changed in the results', async () => {
  const { cloud, hub, navigator } = await openHome();
  const boiler = await hub.objects.fetchObject(610);
  hub.objects.openObject(boiler);
  await step(() => void navigator.push(ObjectSearchPage, { object: boiler }));
  await type(document.querySelector('[data-testid="object.search.input"]')!, 'heat the huose');
  const heats = () => cloud.accounts[0]!.home.objects.get(610)!.settings;
  const toggle = await vi.waitFor(async () => {
    await act(async () => undefined);
    const found = document.querySelector<HTMLElement>('[role="switch"]');
    expect(found).not.toBeNull();
    return found!;
  }, 60_000);
  expect(heats()).toMatchObject({ global: { coolant: true } });
  await step(() => toggle.click());
  await expect.poll(() => heats()).toMatchObject({ global: { coolant: false } });
});
