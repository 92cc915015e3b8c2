import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { settle } from '../../realtime/testStreams';
import { type ObjectServices, ObjectStore } from '../objectStore';
import { guardState, isArmed, toggleGuard } from './guard';
import { holderOf } from './objectHolder';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const command = 'task/send_security_program_3x_system';

/** A guard that arms after a delay in seconds, and has a state code. */
function start(delay: number, code = 113) {
  const clients = makeClients('old');
  const { cloud } = clients;
  const notices = new Notices();
  const store = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const copy = (active = 0): JsonMap => ({
    id: 3101,
    cloud_type: 32769,
    name: 'Guard',
    lk: { state: code, state_name: 'Idle' },
    config: { arm_del: delay, flags: { security_active: active } },
  });
  const holder = holderOf(store, parseObjectRecord(copy()));
  const sent = () => cloud.calls.flatMap(({ path, params }) => (path.endsWith(command) ? params.security_active : []));
  const toggle = async (after = 1000) => {
    await vi.advanceTimersByTimeAsync(after);
    toggleGuard(holder, notices);
    await settle(5);
  };
  return { cloud, notices, holder, copy, sent, toggle };
}

test('a house counts as armed during the delay, even if snapshots differ', async () => {
  const { notices, holder, copy, sent, toggle } = start(60);
  await toggle();
  expect([sent(), notices.current]).toMatchObject([[1], { tone: 'success' }]);
  const shownAfter = (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    holder.applySnapshot(copy());
    return isArmed(holder);
  };
  expect([shownAfter(1), shownAfter(88), shownAfter(2)]).toEqual([true, true, false]);

  await toggle();
  await toggle();
  expect([sent(), isArmed(holder), holder.record.stateName]).toEqual([[1, 1, 0], false, 'Снят с охраны']);
});

test('a second press counts after a second, even if the first one has no answer yet', async () => {
  const { cloud, notices, holder, sent, toggle } = start(60);
  let answer!: () => void;
  cloud.fail(command, { late: new Promise<void>((resolve) => (answer = resolve)) });
  await toggle();
  await toggle(900);
  expect(isArmed(holder)).toBe(true);
  await toggle(100);
  expect(isArmed(holder)).toBe(false);
  answer();
  await settle(5);
  expect([sent(), notices.current]).toEqual([[1, 0], undefined]);
});

test('without a delay the new state shows at once, and overrides one stale snapshot', async () => {
  const { notices, holder, copy, toggle } = start(0);
  await toggle();
  const shown = () => [isArmed(holder), holder.record.stateName];
  expect([shown(), notices.current]).toEqual([[true, 'На охране'], undefined]);
  holder.applySnapshot(copy());
  expect(shown()).toEqual([true, 'На охране']);
  vi.advanceTimersByTime(10_000);
  holder.applySnapshot(copy());
  expect(shown()).toEqual([false, 'Idle']);
});

test('a refusal restores the old state, and the user is told why', async () => {
  const { cloud, notices, holder, toggle } = start(60);
  cloud.fail(command, { error: 5000010034 });
  await toggle();
  expect([isArmed(holder), notices.current]).toMatchObject([false, { tone: 'error' }]);
});

test('a guard without sensors is never armed, but can be disarmed', async () => {
  const { notices, holder, copy, sent, toggle } = start(0, 111);
  await toggle();
  expect([sent(), notices.current]).toMatchObject([[], { tone: 'error' }]);
  holder.applySnapshot(copy(1));
  await toggle();
  expect([sent(), guardState(holder)]).toEqual([[0], 0]);
});
