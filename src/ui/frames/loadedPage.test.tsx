import { observable, runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { Loading } from '../../core/loading';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { ConnectionContext } from '../appContext';
import { drawNavigator, press, step, texts } from '../navigation/testStage';
import { LoadedPage } from './LoadedPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

test('a page can be retried after a failure, and closes once its value is saved', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const fetch = vi.fn(async () => 'Ann').mockRejectedValueOnce(new Error('Offline'));
  const save = vi.fn(async () => {}).mockRejectedValueOnce(new Error('Refused'));
  const answer = new Loading(fetch);
  const access = { failureText: (error: Error) => error.message };
  const Page = () => (
    <LoadedPage title="Profile" source={answer} save={save} below={<i>Exit</i>}>
      {(name) => <p>{name}</p>}
    </LoadedPage>
  );
  const navigator = await drawNavigator({ access });
  await step(() => {
    void navigator.push(() => null, {});
    void navigator.push(Page, {});
  });
  await expect.poll(() => texts('h2')).toEqual(['Offline']);
  expect(document.querySelector('[data-testid="editor.save"]')).toBeNull();
  await press('Retry');
  await expect.poll(() => texts('p')).toEqual(['Ann']);
  // An edited value isn't reloaded when the page is uncovered.
  await step(() => void navigator.push(() => null, {}));
  await step(() => navigator.back());
  expect(fetch).toHaveBeenCalledTimes(2);
  await press('editor.save');
  expect(texts('p')).toEqual(['Ann']);
  let endSave = () => {};
  save.mockReturnValueOnce(new Promise((resolve) => (endSave = resolve)));
  await press('editor.save');
  // An edit would be lost when the page closes, and the save if the user signed out.
  expect(texts('[inert] > *')).toEqual(['Ann', 'Exit']);
  endSave();
  await expect.poll(() => texts('p')).toEqual([]);
});

test('a failed load is retried once the connection is back, unless its value is being edited', async () => {
  const connection = observable({ isLost: false, lastHeard: 0 });
  const fetches = [vi.fn(async () => 'Edited'), vi.fn(async () => 'Read')];
  const answers = fetches.map((fetch) => new Loading(fetch));
  const Page = () => (
    <ConnectionContext value={connection}>
      {answers.map((answer, at) => (
        <LoadedPage key={at} title="Profile" source={answer} save={at ? undefined : async () => {}}>
          {(name) => <p>{name}</p>}
        </LoadedPage>
      ))}
    </ConnectionContext>
  );
  const navigator = await drawNavigator({ access: { failureText: () => 'Offline' } });
  await step(() => void navigator.push(Page, {}));
  await expect.poll(() => texts('p')).toEqual(['Edited', 'Read']);
  await step(() => runInAction(() => (connection.isLost = true)));
  for (const fetch of fetches) fetch.mockRejectedValueOnce(new Error('Offline'));
  await step(() => answers.forEach((answer) => void answer.load()));
  expect(texts('[role=alert] p')).toEqual(['Offline', 'Offline']);
  await step(() => runInAction(() => (connection.isLost = false)));
  await expect.poll(() => texts('[role=alert] p')).toEqual(['Offline']);
  expect(fetches.map(({ mock }) => mock.calls.length)).toEqual([2, 3]);
});

test('a value that is still changing is polled while nothing lies over its page', async () => {
  const pollers = new Set<() => void>();
  const poll = (_: number, ask: () => void) => {
    pollers.add(ask);
    return () => pollers.delete(ask);
  };
  const answer = new Loading(async () => 'Running');
  const Page = () => (
    <LoadedPage title="Backup" source={answer} needsPolling={() => true}>
      {(state) => <p>{state}</p>}
    </LoadedPage>
  );
  const navigator = await drawNavigator({ foreground: { poll } });
  await step(() => void navigator.push(Page, {}));
  await expect.poll(() => pollers.size).toBe(1);
  await step(() => void navigator.sheet(() => null, {}));
  expect([texts('p'), pollers.size]).toEqual([['Running'], 0]);
  await step(() => navigator.back());
  expect(pollers.size).toBe(1);
});
