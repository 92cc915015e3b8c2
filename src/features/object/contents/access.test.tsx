import { expect, test, vi } from 'vitest';
import { openHome } from '../../../../tests/home';
import { CloudObject } from '../../../core/objects/cloudObject';
import { press, step, texts } from '../../../ui/navigation/testStage';
import Access from './access';

test.each([
  [1, ['access.grant', 'access.friends']],
  [2, ['access.refuse']],
])('with the sharing %i an object offers %j', async (sharing, offered) => {
  const { navigator } = await openHome();
  const object = new CloudObject({ id: 33, type: 0x100c001, access: { sharing, permission: 1 } });
  await step(() => void navigator.push(Access, { object, tab: { id: 'access', title: 'Access' } }));
  const seen = () =>
    ['access.grant', 'access.friends', 'access.refuse'].filter((id) => texts(`[data-testid="${id}"]`).length);
  await expect.poll(seen).toEqual(offered);
});

test('the list has a friend whose access the cloud has saved, even if its answer got lost, and never disappears', async () => {
  const { hub, cloud, navigator } = await openHome();
  const object = new CloudObject({ id: 33, type: 0x100c001, access: { sharing: 0, permission: 3 } });
  await step(() => void navigator.push(Access, { object, tab: { id: 'access', title: 'Access' } }));
  const emptyNote = () => texts('[data-testid="access.panel.empty"]').length;
  await expect.poll(emptyNote).toBe(1);
  const share = hub.sharing.share.bind(hub.sharing);
  vi.spyOn(hub.sharing, 'share').mockImplementationOnce(async (...grant) => {
    await share(...grant);
    throw new Error('The link broke');
  });
  for (const id of ['access.grant', 'access.recipient.501', 'access.permission.2', 'access.permission.submit']) {
    const find = () => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
    await expect.poll(find).not.toBe(null);
    await step(() => find()!.click());
  }
  await expect.poll(() => texts('[role=alert]').join()).toContain('The link broke');
  const retry = () => texts('[data-testid="access.panel.retry"]').length;
  const friend = () => texts('[data-testid="access.user.501.permission"]').length;
  cloud.fail('GET sharing/:id/info', { status: 502 });
  await press('decision.cancel');
  await expect.poll(retry).toBe(1);
  expect(emptyNote()).toBe(0);
  await press('access.panel.retry');
  await expect.poll(friend).toBe(1);
  cloud.fail('GET sharing/:id/info', { status: 502 });
  await press('access.friends');
  await step(() => navigator.back());
  await expect.poll(retry).toBe(1);
  expect(friend()).toBe(1);
  cloud.calls.length = 0;
  await press('access.grant');
  await expect.poll(() => texts('[data-testid="access.recipient.501"]')).toHaveLength(1);
  await press('decision.cancel');
  expect(cloud.calls.filter(({ path }) => path.includes('33'))).toEqual([]);
});

test('a friend whom the user removes is no longer listed, even if the user is back before the cloud has answered', async () => {
  const { cloud, navigator } = await openHome();
  const { home } = cloud.account('ann@home.test', 'new')!;
  home.share(33, 501, 2);
  cloud.newCabinet('PATCH', 'access/friends/:id/status', async () => {
    await new Promise((resolve) => setTimeout(resolve, 200));
    home.share(33, 501, 0);
    return {};
  });
  const object = new CloudObject({ id: 33, type: 0x100c001, access: { sharing: 1, permission: 3 } });
  await step(() => void navigator.push(Access, { object, tab: { id: 'access', title: 'Access' } }));
  const users = () => texts('[data-testid="access.user.501.permission"]').length;
  await expect.poll(users).toBe(1);
  for (const id of ['access.friends', 'access.friend.1', 'access.member.remove', 'access.confirm.submit']) {
    const find = () => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
    await expect.poll(find).not.toBe(null);
    await step(() => find()!.click());
  }
  for (let page = 0; page < 2; page++) await step(() => navigator.back());
  await expect.poll(users).toBe(0);
});
