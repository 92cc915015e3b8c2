import { observable, runInAction } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { setTimezone } from '../../core/texts/displayTime';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext, ConnectionContext } from '../appContext';
import { lazy } from '../navigation/lazy';
import { PageBoundary } from '../navigation/PageBoundary';
import { draw, step, texts } from '../navigation/testStage';
import { OfflineNote } from './OfflineNote';

test('a note tells how old values are while offline, and pages without their code are loaded once the connection is back', async () => {
  setTimezone(3);
  await loadTexts('en', memoryPlatform().readAsset);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const lastHeard = Date.UTC(2026, 2, 5, 2, 28);
  vi.useFakeTimers({ toFake: ['Date'], now: lastHeard });
  onTestFinished(() => void vi.useRealTimers());
  const connection = observable({ isLost: false, lastHeard });
  const lifecycle = observable({ isActive: true });
  const app = { foreground: new Foreground(lifecycle, connection) } as App;
  const setLost = (isLost: boolean) => step(() => runInAction(() => (connection.isLost = isLost)));
  const Remote = lazy<object>(async () => {
    if (connection.isLost) throw new TypeError('Failed to fetch');
    return { default: () => <p>here</p> };
  });
  const view = (page: boolean) => (
    <AppContext value={app}>
      <ConnectionContext value={connection}>
        <OfflineNote isShown={false} />
        {page && (
          <PageBoundary>
            <Remote />
          </PageBoundary>
        )}
      </ConnectionContext>
    </AppContext>
  );
  await draw(view(false));
  expect(texts('p')).toEqual([]);
  await setLost(true);
  expect(texts('p')).toEqual(['No server connection · as of 05:28']);
  await draw(view(true));
  expect(texts('p')).toContain('No server connection');
  await setLost(false);
  expect(texts('p')).toEqual(['here']);
  await setLost(true);
  // The app is hidden, and opened again on the next day.
  await step(() => runInAction(() => (lifecycle.isActive = false)));
  vi.setSystemTime(lastHeard + 24 * 3_600_000);
  await step(() => runInAction(() => (lifecycle.isActive = true)));
  expect(texts('p')).toContain('No server connection · as of 05.03.2026  05:28');
});
