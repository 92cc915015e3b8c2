import { beforeAll, expect, test, vi } from 'vitest';
import type { App } from '../../core/app';
import { serviceActionsOf } from '../../core/catalog/binding/service';
import { openTestObject } from '../../core/catalog/binding/testObject';
import type { JsonMap } from '../../core/json/json';
import { applyObjectEvent } from '../../core/objects/objectEvents';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext } from '../../ui/appContext';
import { draw, press, step, texts } from '../../ui/navigation/testStage';
import { InstallPanel } from './updateSoftware';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const offered = { software: '1.4.2', update: { version: '1.4.3' } };

async function openPanel(main: JsonMap, debugEnabled = false) {
  const service = [{ id: 'update-firmware', caption: 'one', command: { number: 46 } }];
  const { object, sent, finish } = openTestObject({ service }, { versions: { main } });
  const app = { access: { epoch: 0 }, settings: { current: { debugEnabled } }, theme: { isDark: false } } as App;
  const [action] = serviceActionsOf(object, true);
  await draw(
    <AppContext value={app}>
      <InstallPanel object={object} action={action!} />
    </AppContext>,
  );
  return { object, sent, finish };
}

test('an update can be sent again only after it has ended', async () => {
  const { sent, finish } = await openPanel(offered);
  await press('firmware.update');
  expect([sent.map(({ command }) => command), texts('[data-testid="firmware.update"]')]).toEqual([[46], []]);
  await step(() => finish(1, { code: 0x20004 }));
  await press('firmware.update');
  expect(sent).toHaveLength(2);
});

test('the error disappears if the update runs after all and only its answer was lost', async () => {
  const { object } = await openPanel(offered);
  vi.spyOn(object, 'sendObjectCommand').mockRejectedValueOnce(new Error('Lost'));
  await press('firmware.update');
  expect(texts('[role=alert]')).toEqual(['Lost']);
  await step(() => applyObjectEvent(object, 'update', { commands: { c1: { object_id: 5, type: 46, data: [] } } }));
  await step(() => applyObjectEvent(object, 'delete', { commands: { c1: { code: 0 } } }));
  expect(texts('[role=alert]')).toEqual([]);
});

test('an update that can not be installed is not sent, and the user is told why', async () => {
  const { object, sent } = await openPanel(offered);
  await step(() => object.applySnapshot({ access: { permission: 2 } }));
  await press('firmware.update');
  expect([sent, texts('[role=alert]')]).toEqual([[], ['Only someone with full access can install the update']]);
  document.body.replaceChildren();

  const same = { software: '1.4.2', update: { version: '1.4.2 (beta)' } };
  const latest = await openPanel(same);
  await press('firmware.update');
  expect([latest.sent, texts('[role=alert]')]).toEqual([[], ['The latest version is already installed']]);
  document.body.replaceChildren();

  const debugging = await openPanel(same, true);
  await press('firmware.update');
  expect(debugging.sent).toHaveLength(1);
});
