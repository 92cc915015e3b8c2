import { beforeAll, expect, test, vi } from 'vitest';
import { Notices } from '../../core/notices';
import { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectUser } from '../../core/sharing/people';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts, type } from '../../ui/navigation/testStage';
import { shareObjects } from './shareObjects';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const boris: ObjectUser = { id: 501, name: 'Boris', alias: 'Neighbour', email: 'boris@home.test', permission: 0 };
const house = new CloudObject({ id: 412, type: 0x1001006, name: 'House' });
const sensor = new CloudObject({ id: 33, type: 0x100c001, name: 'Living room' });
/** Chooses a level, which is an option and not a button. */
const choose = (level: number) =>
  step(() => document.querySelector<HTMLElement>(`[data-testid="access.permission.${level}"]`)!.click());
const isChecked = (part: string) =>
  document.querySelector<HTMLInputElement>(`[data-testid="access.scope.${part}"] input`)!.checked;

async function start(objects: CloudObject[], options?: Parameters<typeof shareObjects>[3]) {
  const notices = new Notices();
  const navigator = await drawNavigator({ notices });
  const sharing = { findFriends: vi.fn(async () => [boris]), share: vi.fn(async () => {}) };
  const done = vi.fn();
  await step(() => void shareObjects(navigator, { sharing }, objects, options).then(done));
  return { navigator, notices, sharing, done };
}

test('the switches keep their state after a step back, and a refusal leaves the last step open', async () => {
  const { sharing, done } = await start([house]);
  await press('access.recipient.501');
  await choose(2);
  await press('access.scope.parent');
  expect(document.querySelector('[data-testid="access.permission.submit"]')).toHaveProperty('disabled', true);
  await press('access.scope.programs');
  await press('decision.back');
  await choose(3);
  expect(['parent', 'devices', 'programs'].map(isChecked)).toEqual([false, false, true]);

  sharing.share.mockRejectedValueOnce(new Error('No rights'));
  await press('access.permission.submit');
  expect(texts('[role=alert]')).toEqual(['Could not change the access. No rights']);
  expect(done).not.toHaveBeenCalled();
  await press('access.permission.submit');
  await expect.poll(() => done.mock.calls).toEqual([[true]]);
  const scope = expect.objectContaining({ system: true, parent: false, devices: false, programs: true });
  expect(sharing.share).toHaveBeenLastCalledWith([412], 501, 3, scope);
});

test.each([
  ['counts', true, undefined],
  ['reports a failure', false, 'Take access back: No rights'],
])('a pending grant %s even if the page was left', async (_, isAccepted, notice) => {
  const { navigator, notices, sharing, done } = await start([sensor], { person: boris, mayRevoke: true });
  expect(sharing.findFriends).not.toHaveBeenCalled();
  await press('access.recipient.501');
  await choose(0);
  let end = () => {};
  sharing.share.mockReturnValueOnce(
    new Promise((agree, refuse) => (end = () => (isAccepted ? agree() : refuse(new Error('No rights'))))),
  );
  await press('access.permission.submit');
  await step(() => navigator.top && navigator.close(navigator.top));
  expect(done).not.toHaveBeenCalled();
  await step(() => end());
  expect(done).toHaveBeenCalledWith(isAccepted);
  expect(notices.current?.title).toBe(notice);
});

test('revoking access includes all parts, which can not be changed meanwhile', async () => {
  const { sharing } = await start([house], { person: boris, mayRevoke: true });
  await press('access.recipient.501');
  await choose(0);
  let agree = () => {};
  sharing.share.mockReturnValueOnce(new Promise((resolve) => (agree = resolve)));
  await press('access.permission.submit');
  await press('access.scope.devices');
  expect(['parent', 'devices', 'programs'].map(isChecked)).toEqual([true, true, true]);
  expect(document.querySelector('[data-locked="true"]')).toBeNull();
  const scope = expect.objectContaining({ parent: true, devices: true, programs: true });
  expect(sharing.share).toHaveBeenLastCalledWith([412], 501, 0, scope);
  await step(() => agree());
});

test.each([
  ['', { person: { ...boris, permission: 2 } }],
  [' found by the search', { users: [{ ...boris, permission: 2 }] }],
])('lowering the access of a person%s tells that parts left off stay as they were', async (_, options) => {
  await start([house], { ...options, mayRevoke: true });
  await press('access.recipient.501');
  const notes = () => texts('p').filter((text) => text === 'What is off stays as it was.').length;
  for (const [level, count] of [
    [3, 0],
    [1, 1],
  ] as const) {
    await choose(level);
    expect(notes()).toBe(count);
    await press('decision.back');
  }
});

test('quick typing sends one request, and access to several objects can’t be revoked', async () => {
  const { sharing } = await start([sensor, house], { mayRevoke: true });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  sharing.findFriends.mockClear();
  const field = document.querySelector<HTMLInputElement>('[data-testid="access.user"]')!;
  await type(field, 'a');
  await step(() => vi.advanceTimersByTime(200));
  await type(field, 'ab');
  await step(() => vi.advanceTimersByTime(249));
  expect(sharing.findFriends).not.toHaveBeenCalled();
  await step(() => vi.advanceTimersByTime(1));
  vi.useRealTimers();
  expect(sharing.findFriends.mock.calls).toEqual([['ab']]);
  await press('access.recipient.501');
  expect(document.querySelector('[data-testid="access.permission.0"]')).toBeNull();
  expect(document.querySelector('[data-testid="access.permission.1"]')).not.toBeNull();
});
