import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { makeDevice } from '../../../../tests/device';
import { pointerOf } from '../../../core/catalog/pointer';
import { Hub } from '../../../core/hub';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { AppContext, HubContext } from '../../../ui/appContext';
import { AppNavigator } from '../../../ui/navigation/navigator';
import { NavigatorView } from '../../../ui/navigation/NavigatorView';
import { draw, press, step, texts } from '../../../ui/navigation/testStage';
import ObjectPage from '../ObjectPage';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  await import('../contents/telemetry');
});

async function openObject(props: Parameters<typeof ObjectPage>[0]) {
  const device = makeDevice();
  const app = await device.start();
  await app.catalogs.start(pointerOf('stable'));
  await device.signIn(app);
  app.login.finish();
  const hub = new Hub(app);
  onTestFinished(() => hub.close());
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const navigator = new AppNavigator();
  await draw(
    <AppContext value={app}>
      <HubContext value={hub}>
        <NavigatorView navigator={navigator} />
      </HubContext>
    </AppContext>,
  );
  await step(() => void navigator.push(ObjectPage, props));
  const asked = (what: string) =>
    device.cloud.calls.filter(({ path }) => path.endsWith(what)).map(({ params }) => params);
  return { ...device, asked };
}

test('an object shows its events, and asks for what it has measured once that is chosen', async () => {
  const { cloud, asked } = await openObject({ id: 33, kind: 1, tab: 'journal' });
  await expect.poll(() => texts('[data-testid^="journal.record."]').length).toBeGreaterThan(0);
  expect(asked('telemetry')).toEqual([]);
  await press('object.feed.telemetry');
  await expect.poll(() => texts('[data-testid="telemetry.list"] b')[0]).toMatch(/^\d\d\.\d °C$/);

  await press('telemetry.lines');
  await press('telemetry.line.1');
  await press('telemetry.lines.apply');
  await expect.poll(() => asked('telemetry').at(-1)).toMatchObject({ line_index: '1' });
  await expect.poll(() => texts('[data-testid="telemetry.list"] b')).toContain('Normal');
  expect(asked('journal')).toHaveLength(1);

  cloud.fail('telemetry', { status: 500 });
  await press('telemetry.order');
  await expect.poll(() => texts('[role=alert]').join()).toContain('Retry');
  await press('telemetry.retry');
  await expect.poll(() => asked('telemetry').at(-1)).toMatchObject({ line_index: '1', order: 'asc' });
  await expect.poll(() => texts('[data-testid="telemetry.list"] b').length).toBeGreaterThan(1);
});
