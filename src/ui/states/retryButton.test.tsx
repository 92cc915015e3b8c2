import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { beforeAll, expect, test, vi } from 'vitest';
import { Loading } from '../../core/loading';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { ConnectionContext } from '../appContext';
import { draw, step, texts } from '../navigation/testStage';
import { EmptyState } from './EmptyState';
import { ErrorBox } from './ErrorBox';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

test('a failed request is retried only once when the connection is back, though two views show the failure', async () => {
  const connection = observable({ isLost: true, lastHeard: 0 });
  const fetch = vi.fn(async () => 'Ann').mockRejectedValueOnce(new Error('Offline'));
  const answer = new Loading(fetch);
  const load = () => void answer.load();
  const View = observer(() =>
    answer.state === 'failed' ? (
      <>
        <EmptyState icon="alert" title="Offline" onRetry={load} />
        <ErrorBox text="Offline" onRetry={load} />
      </>
    ) : (
      <p>{answer.value}</p>
    ),
  );
  await draw(
    <ConnectionContext value={connection}>
      <View />
    </ConnectionContext>,
  );
  await step(load);
  expect([texts('button'), fetch.mock.calls.length]).toEqual([['Retry', 'Refresh'], 1]);
  await step(() => runInAction(() => (connection.isLost = false)));
  await expect.poll(() => texts('p')).toEqual(['Ann']);
  expect(fetch).toHaveBeenCalledTimes(2);
});
