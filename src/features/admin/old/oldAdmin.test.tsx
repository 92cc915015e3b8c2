import { expect, test, vi } from 'vitest';
import { openHome } from '../../../../tests/home';
import { step, texts } from '../../../ui/navigation/testStage';
import OldAdminTab from './OldAdminTab';

/** Reports that the end of the list is in view. */
class EndInView {
  constructor(private readonly report: (entries: { isIntersecting: boolean }[]) => void) {}
  observe = () => queueMicrotask(() => this.report([{ isIntersecting: true }]));
  disconnect() {}
}

test('the list of users goes on loading where the visit of one has interrupted it', async () => {
  const { cloud, navigator } = await openHome({ email: 'ada@home.test', password: 'warm-house-3' });
  vi.stubGlobal('IntersectionObserver', EndInView);
  cloud.fail('qelvo4_users/list', { late: 0 });
  cloud.fail('qelvo4_users/list', { late: new Promise(() => {}) });
  await step(() => void navigator.push(OldAdminTab, {}));
  await expect.poll(() => cloud.calls.filter(({ path }) => path.endsWith('users/list'))).toHaveLength(2);
  await step(() => navigator.back());
  await step(() => void navigator.push(OldAdminTab, {}));
  await expect.poll(() => texts('[data-testid^="admin.user."]').length).toBeGreaterThan(40);
});
