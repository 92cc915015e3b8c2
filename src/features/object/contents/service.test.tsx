import { beforeAll, expect, test, vi } from 'vitest';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import type { JsonMap } from '../../../core/json/json';
import { applyObjectEvent } from '../../../core/objects/objectEvents';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { route, type NavigatorHost } from '../../../ui/navigation/navigator';
import { drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import Service from './service';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  await import('../../../controls/service/flows/delete-device');
});

const service: JsonMap[] = [
  { id: 'reboot', caption: 'one', command: { number: 39 } },
  { id: 'blink', caption: 'one', buttonName: 'many', command: { number: 50, payload: { times: 3 } } },
  { id: 'dance', caption: 'one' },
  { id: 'delete-device', caption: 'one', danger: true },
];

/** Opens the tab. Other pages show only their address. */
async function openService(json: JsonMap = {}) {
  const { object, notices, sent, finish } = openTestObject(
    { service },
    { name: 'Lamp', connection: { port: 10 }, ...json },
  );
  const deleteObject = vi.fn(async () => ({}));
  const app = { notices, settings: { current: { debugEnabled: false } } };
  const surroundings: NavigatorHost = {
    routes: (address) => route(address, () => <h1>{address}</h1>, {}),
    redirect: (address) => address,
    session: () => 1,
    address: { show: () => {} },
    back: { listen: () => () => {} },
    exit: () => {},
  };
  const navigator = await drawNavigator(app, surroundings, { removal: { deleteObject } });
  await step(() => void navigator.push(Service, { object, tab: { id: 'service', title: 'Service' } }));
  return { object, sent, finish, deleteObject, notices };
}

/** Taps a row or a button, even if it is disabled. */
const tap = (id: string) => step(() => document.querySelector<HTMLElement>(`[data-testid="service.${id}"]`)!.click());

test('a restart asks for confirmation, and cannot be sent again while it runs', async () => {
  const { object, sent, finish, notices } = await openService();
  await press('service.reboot');
  expect(sent).toEqual([]);
  await press('service.confirm');
  await tap('reboot');
  expect([sent.map(({ command }) => command), texts('h2')]).toEqual([[39], []]);
  await step(() => finish(1));
  await press('service.reboot');
  expect(texts('h2')).toEqual(['one in English']);
  await press('service.cancel');

  await press('service.blink');
  expect(sent.slice(1)).toMatchObject([{ command: 50, data: { times: 3 } }]);
  await press('service.dance');
  await press('service.confirm');
  expect(notices.current?.title).toBe('Action “dance” is not available in the app yet.');
  expect(texts('h2')).toEqual([]);

  const reportCommand = (type: string, other: JsonMap) =>
    step(() => applyObjectEvent(object, type, { commands: { other } }));
  const outline = () => document.querySelector('[data-outline]:has([data-testid="service.reboot"])');
  await reportCommand('update', { object_id: 5, type: 39, data: [] });
  expect(outline()!.getAttribute('data-outline')).toBe('busy');
  await reportCommand('delete', { code: 0x20009 });
  expect(outline()!.getAttribute('data-outline')).toBe('failed');
});

test('nothing can be started without full access, or while the controller synchronises', async () => {
  const hindrances: JsonMap[] = [{ access: { permission: 2 } }, { type: 0x1001005, state: { status: 19 } }];
  for (const hindrance of hindrances) {
    const { sent } = await openService(hindrance);
    for (const id of ['reboot', 'blink', 'delete-device']) await tap(id);
    expect([sent, texts('h2')]).toEqual([[], []]);
    document.body.replaceChildren();
  }
});

test('the deletion of a device leads to the list of devices', async () => {
  const { object, deleteObject } = await openService();
  await press('service.delete-device');
  await expect.poll(() => texts('p')).toEqual([expect.stringContaining('“Lamp”')]);
  await press('object.delete.confirm');
  await expect.poll(() => texts('h1')).toEqual(['/devices']);
  expect(deleteObject.mock.calls).toEqual([[object]]);
});
