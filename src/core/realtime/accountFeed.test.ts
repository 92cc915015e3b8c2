import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AccountFeed } from './accountFeed';
import { settle, startStreams, type Version, versions } from './testStreams';

function start(version: Version, hidden: number[] = [], lastAttention = 0) {
  const { cloud, home, ...services } = startStreams(version);
  const { access } = services;
  for (const object of home.objects.values()) if (object.state) home.set(Number(object.id), 'state.status', 7);
  const hiddenObjects = observable.array(hidden);
  const sessionEnded = vi.fn(() => access.switchTo({ token: '' }));
  const feed = new AccountFeed({
    ...services,
    hiddenObjects: () => hiddenObjects.slice(),
    lastAttention: () => lastAttention,
    sessionEnded,
  });
  const setTroubled = (...ids: number[]) => ids.forEach((id) => home.set(id, 'state.status', 8));
  return { cloud, access, feed, hiddenObjects, sessionEnded, setTroubled };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)(
  '%s: counts objects that need attention and requests for access, until the cloud ends the session',
  async (version) => {
    const { cloud, access, feed, sessionEnded, setTroubled } = start(version);
    setTroubled(33, 518);
    await settle();
    expect([feed.attention, feed.access]).toEqual([2, { friends: 1, technicians: 0 }]);
    setTroubled(27);
    await settle();
    expect(feed.attention).toBe(3);
    cloud.signOut(access.token);
    await settle(60_000);
    expect(sessionEnded).toHaveBeenCalledOnce();
    expect([feed.attention, feed.access, cloud.streams.open.size]).toEqual([0, {}, 0]);
    expect(cloud.missed).toEqual([]);
  },
);

test('hidden objects do not count, and hold back the number for 3 s at most: until then, that of the last run stays', async () => {
  const { cloud, feed, hiddenObjects, setTroubled } = start('v4', [33, 97], 4);
  setTroubled(33, 518, 27);
  for (let i = 0; i < 2; i++) cloud.fail('objects/sse/ids', { status: 500 });
  expect(feed.attention).toBe(4);
  await settle(2_900);
  expect(feed.attention).toBe(4);
  await settle(200);
  expect(feed.attention).toBe(3);
  await settle(5_000);
  expect(feed.attention).toBe(2);
  runInAction(() => hiddenObjects.replace([33, 518]));
  await settle();
  expect(feed.attention).toBe(1);
  runInAction(() => hiddenObjects.clear());
  expect(feed.attention).toBe(3);
});

test.each([
  ['v3', 'sse/users/sessions', 'create'],
  ['v4', 'sse/session', 'add'],
] as const)(
  '%s: the number of the last run does not stay if the cloud leaves out a zero',
  async (version, path, type) => {
    const { cloud, ...services } = startStreams(version);
    cloud.stream(path, (stream) => stream.send(type, {}), { version });
    const feed = new AccountFeed({ ...services, hiddenObjects: () => [], lastAttention: () => 4, sessionEnded() {} });
    expect(feed.attention).toBe(4);
    await settle();
    expect(feed.attention).toBe(0);
  },
);

test('a known number stays, and requests for access end once the account arrives without them', async () => {
  const { cloud, feed, setTroubled } = start('v4', [33, 97]);
  setTroubled(33, 518, 27);
  await settle();
  expect([feed.attention, feed.access]).toEqual([2, { friends: 1, technicians: 0 }]);
  await settle(5_000);
  expect(feed.attention).toBe(2);
  [...cloud.streams.open][0]!.send('add', { settings: {} });
  await settle();
  expect(feed.access).toEqual({});
});

test('requests for access that a v3 server could not count are counted once the connection is back', async () => {
  const { cloud, feed } = start('v3');
  cloud.fail('access/friends', { status: 502 });
  await settle();
  expect(feed.access).toEqual({ technicians: 0 });
  cloud.streams.closeAll();
  await settle(6_000);
  expect(feed.access).toEqual({ friends: 1, technicians: 0 });
});

test('an answered request for access does not come back with other news', async () => {
  const { cloud, feed, setTroubled } = start('v4');
  await settle();
  cloud.fail('access/friends', { status: 500 });
  await Promise.all([feed.countAnswer('friends', feed.access), settle()]);
  setTroubled(33);
  await settle();
  expect([feed.attention, feed.access.friends]).toEqual([1, 0]);
});

test('an answered request for access no longer counts, unless newer counts have arrived', async () => {
  const { feed } = start('v4');
  await settle();
  const before = feed.access;
  const done = feed.countAnswer('friends', before);
  expect(feed.access.friends).toBe(0);
  await settle();
  await done;
  expect(feed.access.friends).toBe(1);
  void feed.countAnswer('friends', before);
  expect(feed.access.friends).toBe(1);
  await settle();
});
