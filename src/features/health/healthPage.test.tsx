import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { press, step, texts } from '../../ui/navigation/testStage';
import HealthPage from './HealthPage';

test('problems are counted only once their list is here', async () => {
  const { cloud, navigator } = await openHome();
  cloud.fail('objects/sse/ids', { error: 5022 });
  await step(() => void navigator.push(HealthPage, {}));
  const filters = () => texts('[data-testid^="health.filter."]');
  await expect.poll(() => document.body.textContent).toContain('The system is offline');
  expect(filters().join()).not.toMatch(/\d/);
  await press('health.retry');
  await expect.poll(() => filters()[0]).toMatch(/[1-9]$/);
});
