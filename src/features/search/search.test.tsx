import { act } from 'react';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { ann, makeDevice } from '../../../tests/device';
import { showSearch } from '../../controls/showSearch';
import { pointerOf } from '../../core/catalog/pointer';
import { Hub } from '../../core/hub';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext, HubContext } from '../../ui/appContext';
import { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorView } from '../../ui/navigation/NavigatorView';
import { draw, press, step, texts, type } from '../../ui/navigation/testStage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

async function openSearch() {
  const device = makeDevice();
  const app = await device.start();
  await app.catalogs.start(pointerOf('stable'));
  await device.signIn(app, ann);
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
  await step(() => showSearch(navigator));
  const seen = (selector: string) =>
    vi.waitFor(async () => {
      await act(async () => undefined);
      const found = document.querySelector<HTMLElement>(selector);
      expect(found).not.toBeNull();
      return found!;
    }, 5_000);
  const find = async (text: string) => {
    await type((await seen('[data-testid="search.input"]')) as HTMLInputElement, text);
    await act(() => new Promise((resolve) => setTimeout(resolve, 250)));
  };
  return { ...device, home: device.cloud.accounts[0]!.home, navigator, seen, find };
}

test('what was found can be switched and opened, and is offered the next time', async () => {
  const { cloud, home, navigator, seen, find } = await openSearch();
  await seen('[data-testid="search.tab.main"]');
  await step(() => showSearch(navigator));
  expect(navigator.entries).toHaveLength(1);

  await find('garden');
  await seen('[data-testid="search.result.602"]');
  cloud.fail('devices/:id/command', { status: 403 });
  await press('search.result.602.switch');
  await seen('[data-testid="search.result.602"] [role="alert"]');
  await press('search.result.602.switch');
  await vi.waitFor(() => expect(home.objects.get(602)).toMatchObject({ state: { status: 5 } }), 5_000);
  expect(document.querySelector('[data-testid="search.result.602"] [role="alert"]')).toBeNull();

  await press(`object.${0x1014001}.602.Garden lights`);
  await vi.waitFor(() => expect(navigator.entries).toHaveLength(2));
  await step(() => navigator.back());
  await find('');
  expect(texts('h2')[0]).toBe('Recent · 1');
});
