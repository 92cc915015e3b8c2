import { beforeAll, expect, test, vi } from 'vitest';
import catalogFile from '../../../../assets/schema/catalog.json?raw';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { runCatalog } from '../../../core/catalog/catalog';
import { parseCatalog } from '../../../core/catalog/parseCatalog';
import type { JsonMap } from '../../../core/json/json';
import { applyObjectEvent } from '../../../core/objects/objectEvents';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import { UpdateCard } from './UpdateCard';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test('the card updates a controller, and a refusal brings the button back, even while the page is covered', async () => {
  const { object, sent, finish } = openTestObject({}, { type: 0x1001006, state: { status: 21 } });
  runCatalog(parseCatalog(catalogFile));
  const navigator = await drawNavigator();
  await step(() => void navigator.push(UpdateCard, { object }));
  const isUpdating = () => texts('[data-testid="system-update.progress"]').length === 1;

  // Sent by a page that was left, or by another phone: for all devices, or for the controller alone.
  const reportCommands = (type: string, commands: JsonMap) => step(() => applyObjectEvent(object, type, { commands }));
  for (const type of [49, 46]) {
    await reportCommands('update', { [`other${type}`]: { object_id: 5, type, data: [] } });
    // A restart is locked too.
    expect([isUpdating(), object.isPathPending('service.reboot')]).toEqual([true, true]);
    await reportCommands('delete', { [`other${type}`]: { code: 0x2000a } });
    expect(isUpdating()).toBe(false);
  }

  await press('system-update.install');
  expect([sent.map(({ command }) => command), isUpdating()]).toEqual([[49], true]);
  await step(() => void navigator.push(Event, {}));
  await step(() => finish(1, { code: 0x2000a }));
  await press('Seen');
  expect([isUpdating(), texts('[role=alert]')]).toEqual([false, [expect.stringContaining('battery')]]);
  await reportCommands('update', { later: { object_id: 5, type: 49, data: [] } });
  await reportCommands('delete', { later: { code: 0 } });
  expect(texts('[role=alert]')).toEqual([]);

  // The result was missed, and the controller still asks for the update.
  vi.useFakeTimers();
  await press('system-update.install');
  await step(() => object.control!.underway.observeAll({}));
  await step(() => vi.advanceTimersByTimeAsync(10_000));
  vi.useRealTimers();
  expect([isUpdating(), texts('[role=alert]')]).toEqual([false, []]);

  await press('system-update.install');
  await step(() => finish(3));
  expect(isUpdating()).toBe(true);
  await step(() => object.applySnapshot({ state: { status: 3 } }));
  expect(texts('section')).toEqual([]);
  await step(() => object.applySnapshot({ state: { status: 21 }, access: { permission: 2 } }));
  expect(document.querySelector<HTMLButtonElement>('[data-testid="system-update.install"]')!.disabled).toBe(true);
});
