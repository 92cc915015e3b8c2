import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { setTimezone } from '../../core/texts/displayTime';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { ConnectionContext } from '../appContext';
import { lazy } from '../navigation/lazy';
import { PageBoundary } from '../navigation/PageBoundary';
import { draw, step, texts } from '../navigation/testStage';
import { OfflineNote } from './OfflineNote';

test('a lost connection is told with the time of what shows, and pages that lack their code come once it is back', async () => {
  setTimezone(3);
  await loadTexts('en', memoryPlatform().readAsset);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const connection = observable({ isLost: false, lastHeard: Date.UTC(2026, 2, 5, 2, 28) });
  const setLost = (isLost: boolean) => step(() => runInAction(() => (connection.isLost = isLost)));
  const Remote = lazy<object>(async () => {
    if (connection.isLost) throw new TypeError('Failed to fetch');
    return { default: () => <p>here</p> };
  });
  const view = (page: boolean) => (
    <ConnectionContext value={connection}>
      <OfflineNote isShown={false} />
      {page && (
        <PageBoundary>
          <Remote />
        </PageBoundary>
      )}
    </ConnectionContext>
  );
  await draw(view(false));
  expect(texts('p')).toEqual([]);
  await setLost(true);
  expect(texts('p')).toEqual(['No server connection · as of 05:28']);
  await draw(view(true));
  expect(texts('p')).toContain('No server connection');
  await setLost(false);
  expect(texts('p')).toEqual(['here']);
});
