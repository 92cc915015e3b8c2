import { onTestFinished, vi } from 'vitest';
import { TimeoutFailure } from '../src/core/api/errors';
import type { App } from '../src/core/app';
import { pointerOf } from '../src/core/catalog/pointer';
import { Hub } from '../src/core/hub';
import { loadTexts } from '../src/core/texts/translate';
import type { Platform } from '../src/platform/platform';
import { AppContext, ConnectionContext, HubContext } from '../src/ui/appContext';
import { AppNavigator } from '../src/ui/navigation/navigator';
import { NavigatorView } from '../src/ui/navigation/NavigatorView';
import { draw } from '../src/ui/navigation/testStage';
import { ann, makeDevice } from './device';

class StubObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}

/** For tests of pages: signs in, and returns the navigator that opens pages. */
export async function openHome(account = ann, parts?: Partial<Platform>) {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  for (const name of ['IntersectionObserver', 'ResizeObserver']) vi.stubGlobal(name, StubObserver);
  const device = makeDevice(parts);
  await loadTexts('en', device.platform.readAsset);
  const app = await device.start();
  Object.assign(app.theme, { isDark: false });
  await app.catalogs.start(pointerOf('stable'));
  await device.signIn(app, account);
  app.login.openHome();
  const hub = new Hub(app);
  hub.open();
  onTestFinished(() => hub.close());
  const navigator = new AppNavigator();
  await draw(
    <AppContext value={app}>
      <ConnectionContext value={app.connection}>
        <HubContext value={hub}>
          <NavigatorView navigator={navigator} />
        </HubContext>
      </ConnectionContext>
    </AppContext>,
  );
  return { ...device, app, hub, navigator };
}

/** Loses the answer to the next call of the new cabinet, which still takes effect. */
export function loseAnswer({ newCabinet }: App): void {
  const call = newCabinet.v3Call.bind(newCabinet);
  vi.spyOn(newCabinet, 'v3Call').mockImplementationOnce(async (...request) => {
    await call(...request);
    throw new TimeoutFailure(0);
  });
}
