import { beforeAll, expect, test, vi } from 'vitest';
import type { App } from '../../../core/app';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { CloudObject } from '../../../core/objects/cloudObject';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import Connection from './connection';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

test('a tap on a port filters the devices, and a tap on a device shows its connection; all look old while the controller is offline', async () => {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const { object: system } = openTestObject({}, { type: 0x1001006, name: 'House' });
  const device = (id: number, name: string, port: number, address: number, more = {}) =>
    new CloudObject({ id, name, type: 0x1018001, system_id: 5, connection: { port, address, channel: 1 }, ...more });
  const radio = device(9, 'Window', 10, 77, { links: { 7: {} } });
  await step(() => {
    system.relatedObjects = [system, radio, device(8, 'Door', 1, 2), device(7, 'Leak', 1, 1)];
    system.areSettingsLoaded = true;
    system.reportChange();
  });
  const app = { newCabinet: { version: 'v3' }, theme: { isDark: false } } as unknown as App;
  const navigator = await drawNavigator(app, undefined, {});
  await step(() => void navigator.push(Connection, { object: system, tab: { id: 'scheme', title: '' } }));
  const names = () => ['Leak', 'Door', 'Window'].filter((name) => document.body.textContent.includes(name));
  expect(names()).toEqual(['Leak', 'Door', 'Window']);

  await press('connection.port.d1');
  expect(names()).toEqual(['Leak']);
  await press('connection.port.d3');
  expect(texts('h2')).toEqual(['Nothing is connected to Д3']);
  await press('connection.port.radio');
  expect(names()).toEqual(['Window']);
  await press('connection.port.radio');
  expect(names()).toHaveLength(3);

  await press(`object.${0x1018001}.7.Leak`);
  expect(texts('h2')).toEqual(['Leak', 'Works with']);
  await press('connection.linked.9');
  expect(texts('h2')).toEqual(['Window', 'Works with']);
  await press('connection.close');
  expect(texts('h2')).toEqual([]);

  const old = () => texts('[data-stale]').length;
  expect(old()).toBe(0);
  await step(() => system.applySnapshot({ state: { status: 0 } }));
  expect(old()).toBe(1);
});
