import { expect, test } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { createCloud } from './createCloud';

function start() {
  const cloud = createCloud(['access']);
  const request = async (email: string, method: string, path: string, body?: JsonMap) => {
    const headers = { authorization: `Bearer ${cloud.signIn(email, 'new')}`, 'content-type': 'application/json' };
    const init = { method, headers, body: body && JSON.stringify(body) };
    const response = await cloud.fetch(new Request(`http://my.home.test/api/v4/${path}`, init));
    return { status: response.status, answer: (await response.json()) as JsonMap };
  };
  const requestOld = async (path: string, params: JsonMap) => {
    const token = cloud.signIn('otto@home.test', 'old');
    const body = new URLSearchParams({ j: JSON.stringify({ token, ...params }) });
    const response = await cloud.fetch(new Request(`http://api.home.test/api/${path}`, { method: 'POST', body }));
    return (await response.json()) as JsonMap;
  };
  return { cloud, request, requestOld };
}

test('a grant for a controller covers its scope, and leaves earlier grants alone', async () => {
  const { cloud, request } = start();
  const { home } = cloud.accounts[0]!;
  const share = (more: JsonMap) =>
    request('ann@home.test', 'POST', 'sharing', { user_ids: [501], object_ids: [412], permission: 2, ...more });
  expect((await share({ system_perm: { parent: false, devices: false, programs: false } })).status).toBe(400);
  await share({ system_perm: { parent: true, devices: false, programs: true } });
  const isShared = (id: number) => home.isSharedWith(home.objects.get(id)!, 501);
  expect([412, 33, 660].map(isShared)).toEqual([true, false, true]);
  const { answer } = await request('ann@home.test', 'GET', 'sharing/412/info');
  expect((answer.users as JsonMap[]).map(({ name, permission }) => [name, permission])).toEqual([
    ['Vera', 2],
    ['Boris', 2],
  ]);
  expect(home.objects.get(412)?.access).toMatchObject({ sharing: 1 });
});

test('a user who has received a house learns who owns it, and can’t share it', async () => {
  const { request } = start();
  const { answer } = await request('vera@home.test', 'GET', 'sharing/412/info');
  expect(answer).toMatchObject({ users: [], owner: { email: 'ann@home.test' } });
  const grant = { user_ids: [501], object_ids: [412], permission: 1 };
  expect((await request('vera@home.test', 'POST', 'sharing', grant)).status).toBe(403);
  const { friends } = (await request('vera@home.test', 'GET', 'access/friends')).answer;
  expect((friends as JsonMap[]).map(({ name }) => name)).toEqual(['Ann', 'Boris', 'Gleb']);
});

test('a friend’s commands run in the owner’s home, and both users see their effect', async () => {
  const { cloud, request } = start();
  const [ann, vera] = ['ann@home.test', 'vera@home.test'].map((email) => cloud.account(email, 'new')!.home);
  const lights = () => [ann!, vera!].map(({ objects }) => valueIn(objects.get(602), 'state.status'));
  expect([lights(), ann!.objects.get(412)?.connection]).toEqual([[6, 6], vera!.objects.get(412)?.connection]);
  vera!.pace = 0;
  await request('vera@home.test', 'POST', 'devices/602/command', {
    command: 23,
    payload: { state: true },
    timeout: 60,
  });
  await expect.poll(lights).toEqual([5, 5]);
  ann!.set(602, 'state.status', 6);
  ann!.set(602, 'favorite', true);
  expect([lights(), vera!.objects.get(602)?.favorite]).toEqual([[6, 6], false]);
});

test('a shared object appears in the receiver’s home, and disappears when it is taken back or given up', async () => {
  const { cloud, request } = start();
  const { home } = cloud.account('vera@home.test', 'new')!;
  const grant = { user_ids: [502], object_ids: [412] };
  await request('ann@home.test', 'DELETE', 'sharing', grant);
  expect([...home.objects.keys()]).toEqual([]);
  await request('ann@home.test', 'POST', 'sharing', { ...grant, object_ids: [412, 33], permission: 1 });
  expect([...home.objects.values()].map(({ id, access }) => [id, access])).toEqual([
    [412, { permission: 1, sharing: 2 }],
    [33, { permission: 1, sharing: 2 }],
  ]);
  await request('vera@home.test', 'DELETE', 'objects', { ids: [33] });
  const usersOf = async (id: number) => (await request('ann@home.test', 'GET', `sharing/${id}/info`)).answer.users;
  expect([await usersOf(33), await usersOf(412)]).toMatchObject([[], [{ name: 'Vera' }]]);
  await request('ann@home.test', 'PATCH', 'access/friends/2/status', { action: 'remove' });
  expect([await usersOf(412), home.objects.size]).toEqual([[], 0]);
});

test('a device that is shared by itself stays when its controller is taken back', async () => {
  const { cloud, request } = start();
  const { home } = cloud.account('vera@home.test', 'new')!;
  await request('ann@home.test', 'POST', 'sharing', { user_ids: [502], object_ids: [518, 631], permission: 1 });
  await request('ann@home.test', 'DELETE', 'sharing', { user_ids: [502], object_ids: [412] });
  expect([...home.objects.keys()]).toEqual([518, 631]);
  await request('ann@home.test', 'DELETE', 'sharing', { user_ids: [502], object_ids: [518, 631] });
  expect(home.objects.size).toBe(0);
});

test('a new controller can be shared with everyone, and still belongs to its owner', async () => {
  const { cloud, request } = start();
  const add = (email: string) => request(email, 'POST', 'devices/add_system', { serial_number: 'AB12-3456-7QC4' });
  await add('vera@home.test');
  const id = Math.max(...cloud.account('vera@home.test', 'new')!.home.objects.keys());
  await request('vera@home.test', 'POST', 'sharing', { user_ids: [100], object_ids: [id], permission: 2 });
  expect(cloud.account('ann@home.test', 'new')!.home.objects.get(id)?.serial_number).toBe('AB12-3456-7QC4');
  expect([(await add('vera@home.test')).answer, (await add('ann@home.test')).answer]).toMatchObject([
    { error: 5005 },
    { error: 5006 },
  ]);
});

test('the old cabinet grants rights only to people whom the account trusts', async () => {
  const { requestOld } = start();
  const grant = (id_user: number, security: string) =>
    requestOld('objects/set_objects_security_for_users', { data: [{ id_user, id_object: 3101, security }] });
  expect([await grant(701, 'rwx'), await grant(799, 'r')].map(({ success }) => success)).toEqual([false, false]);
  await grant(701, 'x');
  const users = async () => (await requestOld('objects/list_object_users', { id_object: 3101 })).list as JsonMap[];
  expect(await users()).toEqual([expect.objectContaining({ id_user: 701, security: 'x' })]);
  await requestOld('user/delete_friendly_user', { id_user: 701 });
  expect(await users()).toEqual([]);
});
