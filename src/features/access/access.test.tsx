import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { press, step, texts } from '../../ui/navigation/testStage';
import AccessPage from './AccessPage';

async function openPeople() {
  const home = await openHome();
  const { navigator } = home;
  await step(() => void navigator.push(AccessPage, {}));
  const answers = () =>
    home.cloud.calls.filter(({ path }) => path.endsWith('/status')).map(({ params }) => params as unknown);
  return { ...home, answers };
}

const rows = () => texts('[data-testid^="access.friend."]').length;

test('of several invitations that are withdrawn, the one that the cloud refuses stays ticked', async () => {
  const { cloud, hub, answers } = await openPeople();
  for (const name of ['zoe', 'yan', 'xenia']) await hub.sharing.invite({ email: `${name}@home.test` });
  await press('access.friends.status.outgoing');
  await expect.poll(rows).toBe(3);
  const row = document.querySelector('[data-testid^="access.friend."]')!;
  await step(() => row.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true })));
  await press('access.friends.select-all');
  expect(texts('h1').at(-1)).toBe('Selected: 3');
  await press('access.friends.batch.cancel');
  cloud.fail('PATCH access/friends/5/status', { error: 1002 });
  await press('access.confirm.submit');
  await expect.poll(() => texts('[role=alert]').join()).toMatch(/^Failed: 1 of 3\. ./);
  expect(answers()).toHaveLength(3);
  expect([rows(), texts('h1').at(-1)]).toEqual([1, 'Selected: 1']);
});

test('who waits is counted until accepted', async () => {
  const { hub } = await openPeople();
  await expect.poll(() => texts('[data-testid="access.friends.incoming-count"]')).toEqual(['1']);
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  await press('access.member.accept');
  await expect.poll(() => hub.accountFeed.access.friends).toBe(0);
  await expect.poll(() => texts('button')).toContain('Remove');
  await press('nav.back');
  await press('access.friends.status.accepted');
  await expect.poll(rows).toBe(3);
});

test('a technician who was removed is shown as rejected, with nothing left to answer', async () => {
  const { answers } = await openPeople();
  await press('access.kind.technicians');
  await expect.poll(() => texts('[data-testid^="access.technician."]').length).toBe(1);
  await press('access.technician.7');
  await expect.poll(() => texts('button')).toContain('Remove');
  await press('access.technician.remove');
  await press('access.confirm.submit');
  await expect.poll(() => texts('p').join()).toContain('Declined. The installer has no access.');
  expect(answers()).toEqual([{ status: 2 }]);
  expect(texts('[data-testid^="access.technician."]:not([data-testid$=".back"])')).toEqual([]);
});
