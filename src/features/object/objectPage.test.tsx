import { runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { ConnectionFailure } from '../../core/api/errors';
import { press, step, texts } from '../../ui/navigation/testStage';
import ObjectPage from './ObjectPage';

test('an object that was opened without a connection comes once that is back', async () => {
  const { app, hub, navigator } = await openHome();
  vi.spyOn(hub.objects, 'fetchObject').mockRejectedValueOnce(new ConnectionFailure('Gone'));
  const lose = (isLost: boolean) => step(() => runInAction(() => (app.connection.isLost = isLost)));
  await lose(true);
  await step(() => void navigator.push(ObjectPage, { id: 33 }));
  await expect.poll(() => texts('[data-testid="object.error"]')).toHaveLength(1);
  await lose(false);
  await expect.poll(() => texts('h1')).toContain('Living room');
});

test('what has happened and what was measured stay as they were left while another tab is on show', async () => {
  const { app, navigator } = await openHome();
  await step(() => void navigator.push(ObjectPage, { id: 33, tab: 'journal' }));
  await expect.poll(() => texts('[data-testid="object.feed.telemetry"]')).toHaveLength(1);
  await press('object.feed.telemetry');
  const share = vi.spyOn(app.platform, 'share').mockResolvedValue();
  await press('share.link');
  expect(share).toHaveBeenCalledWith(expect.stringMatching(/\/33\?tab=telemetry$/));
  await press('telemetry.order');
  await press('object.tab.settings');
  expect(texts('[data-testid="telemetry.order"]')).toEqual([]);
  const ask = vi.spyOn(app.newCabinet, 'v3Call');
  await press('object.tab.telemetry');
  expect(texts('[data-testid="telemetry.order"]')).toEqual(['Oldest first']);
  // What has come meanwhile is there too.
  expect(ask.mock.calls.map(([path]) => path)).toContain('telemetry');
});
