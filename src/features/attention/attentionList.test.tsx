import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { memoryPreferences } from '../../platform/preferences';
import { step, texts } from '../../ui/navigation/testStage';
import { openAttention } from './openAttention';

test('objects that start to need attention join the open list, on a v3 server too', async () => {
  const preferences = memoryPreferences();
  await preferences.write('qelvo_setup_v1', JSON.stringify({ cloud_server_url: 'http://box.home.localhost:4180' }));
  const { app, hub, cloud, navigator } = await openHome(undefined, { preferences });
  expect(app.newCabinet.version).toBe('v3');
  await step(() => void openAttention(navigator, hub));
  const ids = () => texts('[data-testid^="attention.object."]').length;
  await expect.poll(ids).toBe(3);
  cloud.account('ann@home.test', 'new')!.home.set(33, 'state.status', 8);
  await expect.poll(ids).toBe(4);
  cloud.fail('objects/attention', { status: 500 });
  cloud.account('ann@home.test', 'new')!.home.set(33, 'state.status', 7);
  await expect.poll(() => texts('[role=status]')).toEqual(['No server connection']);
  expect(ids()).toBe(4);
});

test('a device with an empty battery says why it is listed', async () => {
  const { hub, cloud, navigator } = await openHome();
  cloud.account('ann@home.test', 'new')!.home.set(33, 'power', { batteries: { 1: { level: 0 } } });
  await step(() => void openAttention(navigator, hub));
  await expect.poll(() => texts('[data-group="other"]').join()).toContain('Normal · Low battery');
});
