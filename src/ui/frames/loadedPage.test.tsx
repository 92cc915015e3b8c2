import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { Loading } from '../../core/loading';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../navigation/testStage';
import { LoadedPage } from './LoadedPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

test('a page asks again after a failure, and closes once its values are saved', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const fetch = vi.fn(async () => 'Ann').mockRejectedValueOnce(new Error('Offline'));
  const save = vi.fn(async () => {}).mockRejectedValueOnce(new Error('Refused'));
  const answer = new Loading(fetch);
  const access = { failureText: (error: Error) => error.message };
  const Page = () => (
    <LoadedPage title="Profile" answer={answer} save={save}>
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
  // Values that are being edited outlive a look at another page.
  await step(() => void navigator.push(() => null, {}));
  await step(() => navigator.back());
  expect(fetch).toHaveBeenCalledTimes(2);
  await press('editor.save');
  expect(texts('p')).toEqual(['Ann']);
  await press('editor.save');
  await expect.poll(() => texts('p')).toEqual([]);
});

test('what is under way is asked for again while nothing lies over its page', async () => {
  const asking = new Set<() => void>();
  const every = (_: number, ask: () => void) => {
    asking.add(ask);
    return () => asking.delete(ask);
  };
  const answer = new Loading(async () => 'Running');
  const Page = () => (
    <LoadedPage title="Backup" answer={answer} isUnderWay={() => true}>
      {(state) => <p>{state}</p>}
    </LoadedPage>
  );
  const navigator = await drawNavigator({ foreground: { every } });
  await step(() => void navigator.push(Page, {}));
  await expect.poll(() => asking.size).toBe(1);
  await step(() => void navigator.sheet(() => null, {}));
  expect([texts('p'), asking.size]).toEqual([['Running'], 0]);
  await step(() => navigator.back());
  expect(asking.size).toBe(1);
});
