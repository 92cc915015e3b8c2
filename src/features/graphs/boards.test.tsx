import { expect, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { press, step, texts } from '../../ui/navigation/testStage';
import GraphBoardsPage from './GraphBoardsPage';

test('a deleted object is named, and only objects that failed to load are requested again', async () => {
  const { hub, navigator } = await openHome();
  const room = { id: 33, name: 'Living room', type: 16826369 };
  const saved = { extra: [room, { ...room, id: 999_999, name: 'Old boiler' }], chosen: [[33, [2]]], period: '24h' };
  await hub.userSettings.set('appearance.frontend.mobile.graphs.boards', [{ id: 'a', saved }]);
  vi.spyOn(hub.objects, 'fetchObject').mockRejectedValueOnce(new Error('Too late'));
  await step(() => void navigator.push(GraphBoardsPage, {}));
  const notes = () => texts('[role=status] > p, [role=status] > button');
  const gone =
    'Removed, or no longer shared with you: Old boiler. Use the × beside the name to remove it from the comparison.';
  await expect.poll(notes).toEqual([gone, 'Some objects could not be loaded', 'Retry']);
  await press('graphs.boards.retryObjects');
  await expect.poll(notes).toEqual([gone]);
  await press('combinedChart.remove.999999');
  await expect.poll(notes).toEqual([]);
});
