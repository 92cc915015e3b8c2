import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { ConnectionContext } from '../../ui/appContext';
import { draw, step } from '../../ui/navigation/testStage';
import { ChartMessage } from './ChartMessage';

test('a chart that failed without a connection loads again when the connection is back', async () => {
  const connection = observable({ isLost: true, lastHeard: 0 });
  const onRetry = vi.fn();
  await draw(
    <ConnectionContext value={connection}>
      <ChartMessage text="Could not load the chart" isLoading={false} onRetry={onRetry} id="graph" />
    </ConnectionContext>,
  );
  expect(onRetry).not.toHaveBeenCalled();
  await step(() => runInAction(() => (connection.isLost = false)));
  await expect.poll(() => onRetry.mock.calls.length).toBe(1);
});
