import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { makeClients } from '../api/testClients';
import type { AccessCounts } from '../realtime/accountFeed';
import { scopeOf, Sharing } from './sharing';

const house = 0x1001006;
const circuits = 0x2006000;
const sensor = 0x100c001;

function make() {
  const clients = makeClients('new');
  const told: unknown[] = [];
  const accountFeed = {
    access: { friends: 1 },
    countAnswer: async (...news: [string, AccessCounts]) => void told.push(news),
  };
  const sharing = new Sharing(clients.newCabinet, accountFeed);
  const sent = () =>
    clients.cloud.calls.splice(0).map(({ method, path, params }) => [method, path.replace('/api/v4/', ''), params]);
  return { ...clients, sharing, told, sent };
}

test('friends are answered by words, technicians by numbers, and the count of waiting people is updated', async () => {
  const { sharing, told, sent } = make();
  await sharing.answer('friends', 3, 'accept');
  await sharing.answer('friends', 3, 'remove');
  await sharing.answer('technicians', 7, 'remove');
  await expect(sharing.answer('technicians', 7, 'cancel')).rejects.toThrow('Technicians have no outgoing requests');
  expect(sent()).toEqual([
    ['PATCH', 'access/friends/3/status', { action: 'accept' }],
    ['PATCH', 'access/friends/3/status', { action: 'remove' }],
    ['PATCH', 'access/tech/7/status', { status: 2 }],
  ]);
  expect(told).toEqual([['friends', { friends: 1 }]]);
});

test('texts are sent trimmed, and empty ones are left out', async () => {
  const { sharing, sent } = make();
  await sharing.rename(501, '  ');
  await sharing.invite({ email: ' zoe@home.test ', alias: ' ', message: ' Come in ' });
  expect((await sharing.findFriends(' vera ')).map(({ id }) => id)).toEqual([502]);
  expect(sent().map(([, , params]) => params)).toEqual([
    { user_id: 501, alias: null },
    { email: 'zoe@home.test', message: 'Come in' },
    { per_page: '3', statuses: '1', text: 'vera' },
  ]);
});

test('a grant names the parts of controllers and blocks; taking it back needs no level', async () => {
  const { sharing, access, cloud, sent } = make();
  const programmesOnly = { ...scopeOf([house]), parent: false, programs: true };
  await sharing.share([412], 501, 2, programmesOnly);
  await sharing.share([33], 501, 1, scopeOf([circuits]));
  await sharing.share([33], 501, 0, scopeOf([sensor]));
  await expect(sharing.share([], 501, 1, scopeOf([]))).rejects.toThrow('Invalid permission or selection');
  expect(sent()).toEqual([
    [
      'POST',
      'sharing',
      {
        user_ids: [501],
        object_ids: [412],
        permission: 2,
        system_perm: { parent: false, devices: false, programs: true },
      },
    ],
    [
      'POST',
      'sharing',
      { user_ids: [501], object_ids: [33], permission: 1, block_perm: { parent: true, devices: false } },
    ],
    ['DELETE', 'sharing', { user_ids: [501], object_ids: [33] }],
  ]);
  expect(scopeOf([sensor, circuits])).toMatchObject({ system: false, block: true, parent: true, devices: false });

  cloud.fail('sharing', { late: 20 });
  const late = sharing.share([33], 501, 1, scopeOf([sensor]));
  await expect.poll(() => cloud.calls).toHaveLength(1);
  access.switchTo({ token: 'another' });
  await expect(late).rejects.toThrow('Connection changed');
});

test('a revocation is sent after an earlier grant, which would give the access back if it arrived later', async () => {
  const { sharing, cloud, lifecycle, sent } = make();
  cloud.fail('sharing', { late: 50 });
  for (const level of [3, 0] as const) void sharing.share([412], 501, level, scopeOf([sensor]));
  // The owner leaves the app at once.
  runInAction(() => (lifecycle.isActive = false));
  await sharing.settled;
  expect(sent().map(([method]) => method)).toEqual(['POST', 'DELETE']);
  expect(cloud.account('ann@home.test', 'new')!.home.shares.get(412)?.has(501)).toBe(false);
});
