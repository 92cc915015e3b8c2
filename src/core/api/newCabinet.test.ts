import { expect, test, vi } from 'vitest';
import { refuse } from '../../../cloud/answers';
import { StaleAnswer } from '../turns';
import { FormatFailure, ServerFailure, SessionFailure, TimeoutFailure } from './errors';
import { makeClients } from './testClients';

const box = 'http://box.home.localhost:4180';

test('a call uses the API version of its server', async () => {
  const { cloud, newCabinet } = makeClients('new');
  cloud.newCabinet('GET', 'users/sessions', ({ params }) => ({ sessions: [params] }));
  cloud.newCabinet('GET', 'access/tech', () => ({ technicians: [] }));
  cloud.newCabinet('DELETE', 'users', ({ params }) => params as never);

  expect(await newCabinet.v3Call('users/sessions', 'GET', { page: 2, ids: [4, 5], none: null })).toEqual({
    sessions: [{ page: '2', ids: '4,5' }],
  });
  await newCabinet.v3Call('access/technicians', 'GET');
  await newCabinet.v3Call('users', 'DELETE', { password: 'x' });
  expect(cloud.calls.map(({ path }) => path)).toEqual([
    '/api/v4/users/sessions',
    '/api/v4/access/tech',
    '/api/v3/users',
  ]);
  await expect(newCabinet.v3Call('devices/12/settings', 'POST')).rejects.toThrow(
    'Unexpected v3 account request: POST my.home.localhost/api/v3/devices/12/settings',
  );
  expect(cloud.calls).toHaveLength(3);

  const atBox = makeClients('new', box);
  atBox.cloud.newCabinet('GET', 'users/sessions', () => ({}));
  await atBox.newCabinet.v3Call('users/sessions', 'GET');
  expect(atBox.cloud.calls[0]?.path).toBe('/api/v3/users/sessions');
});

test('another server gets no token of the user', async () => {
  const { cloud, access, newCabinet } = makeClients('new');
  cloud.newCabinet('GET', 'ping', () => ({}), { open: true });
  await newCabinet.v3Call('ping', 'GET', undefined, { server: box });
  await newCabinet.accountRequest('ping', { method: 'GET', server: box, headers: { authorization: 'Bearer own' } });
  expect(cloud.calls.map(({ headers }) => headers.authorization)).toEqual([undefined, 'Bearer own']);

  expect(newCabinet.streamRequest('sse/session').headers.authorization).toBe(`Bearer ${access.token}`);
  expect(newCabinet.streamRequest('sse/devices/list', {}, { server: box }).headers).not.toHaveProperty('authorization');
  access.switchTo({ cabinet: 'old', token: 'old' });
  await expect(newCabinet.v3Call('ping', 'GET')).rejects.toThrow('The new cabinet is not in force');
});

test('streams are spread over hosts of their own, in the version of the server', () => {
  const { newCabinet } = makeClients('new');
  const urls = [1, 2].map(() => newCabinet.streamRequest('/sse/session', { ids: [1, 2] }).url);
  expect(urls).toEqual([
    'http://s1.my.home.localhost:4180/api/v4/sse/session?ids=1%2C2',
    'http://s2.my.home.localhost:4180/api/v4/sse/session?ids=1%2C2',
  ]);
  expect(() => newCabinet.streamRequest('api/v3/sse/devices/list')).toThrow('Unexpected v3 account request: GET');
});

test.each([
  ['a refusal', { error: 3004 }, ServerFailure],
  ['a refused token', { status: 401 }, SessionFailure],
  ["somebody's login page", { body: '<html>' }, FormatFailure],
  ['half an answer', { body: '{"sessions":[{"id"' }, FormatFailure],
  ['a list', { body: '[1]' }, FormatFailure],
] as const)('%s is a failure of its kind', async (_, trouble, kind) => {
  const { cloud, newCabinet, told } = makeClients('new');
  cloud.fail('users/sessions', trouble);
  await expect(newCabinet.v3Call('users/sessions', 'GET')).rejects.toBeInstanceOf(kind);
  expect(told.notices).toEqual([]);
});

test('ten calls that meet an ended session report it once; after a sign-out they report nothing', async () => {
  const { cloud, access, newCabinet, told } = makeClients('new');
  cloud.newCabinet('GET', 'users/sessions', () => ({}));
  cloud.signOut(access.token);
  const ask = () => Array.from({ length: 10 }, () => newCabinet.accountRequest('users/sessions', { method: 'GET' }));
  const refused = await Promise.allSettled(ask());
  expect(refused.every(({ status }) => status === 'rejected')).toBe(true);
  expect(told).toMatchObject({ refusedTokens: 1, notices: [] });

  const calls = ask();
  access.switchTo({ token: '' });
  for (const call of calls) await expect(call).rejects.toBeInstanceOf(StaleAnswer);
  expect(told).toMatchObject({ refusedTokens: 1, notices: [] });
});

test('a call without an answer ends after its time and closes the connection', async () => {
  const { cloud, newCabinet, told } = makeClients('new');
  let signal: AbortSignal | undefined;
  cloud.newCabinet('POST', 'slow', ({ request }) => {
    signal = request.signal;
    return new Promise(() => {});
  });
  vi.useFakeTimers();
  const failure = newCabinet.accountRequest('slow').catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(29_999);
  expect(signal?.aborted).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  vi.useRealTimers();
  expect(await failure).toEqual(new TimeoutFailure(30_000));
  expect(signal?.aborted).toBe(true);
  expect(told.notices).toMatchObject([{ tone: 'error', details: expect.stringContaining('No complete response') }]);
});

test.each(['new', 'old'] as const)('no secret of a refused call reaches log, notice or event (%s)', async (cabinet) => {
  const printed = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const { cloud, access, newCabinet, oldCabinet, told, operations } = makeClients(cabinet);
  const answer = { success: false, error: 3001, user_token: 'tok-77', cfg_wifi_psw: 'wifi-pass' };
  cloud.newCabinet('POST', 'users/password', () => new Response(JSON.stringify(answer)));
  cloud.oldCabinet('users/password', () => new Response(JSON.stringify(answer)));

  const params = { password: 'hunter2', cfg_wifi_psw: 'wifi-pass', name: 'Ann' };
  const call =
    cabinet === 'new'
      ? newCabinet.accountRequest('users/password', { params })
      : oldCabinet.legacyRequest('users/password', { params, alwaysNotify: true });
  await expect(call).rejects.toThrow('success != true');

  const everything = JSON.stringify([told, operations.records, printed.mock.calls]);
  printed.mockRestore();
  expect(everything).toContain('Ann');
  expect(told).toMatchObject({ notices: [{ tone: 'error' }], events: { length: cabinet === 'old' ? 1 : 0 } });
  for (const secret of ['hunter2', 'tok-77', 'wifi-pass', access.token]) expect(everything).not.toContain(secret);
});

test('no text that a secret call sends reaches a log or a notice', async () => {
  const printed = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const { cloud, newCabinet, told } = makeClients('new');
  cloud.fail('users/password', 'drop');
  const params = { old: 'hunter2', new: 'hunter3' };
  await expect(newCabinet.accountRequest('users/password?code=hunter4', { params, secret: true })).rejects.toThrow(
    'closed',
  );
  expect(told.notices).toHaveLength(1);
  expect(JSON.stringify([told, printed.mock.calls])).not.toContain('hunter');
  printed.mockRestore();
});

test('only the beginning of a long answer is logged', async () => {
  const printed = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const { cloud, newCabinet } = makeClients('new');
  cloud.newCabinet('GET', 'objects', () => ({ names: Array.from({ length: 10_000 }, () => 'Sensor') }));
  expect(await newCabinet.v3Call('objects', 'GET')).toMatchObject({ names: { length: 10_000 } });
  const log = printed.mock.calls.join();
  printed.mockRestore();
  expect(log).toContain('Sensor');
  expect(log.length).toBeLessThan(2000);
});

test.each([
  [`filename="r.pdf"; filename*=UTF-8''%D0%9E%D1%82%D1%87%D1%91%D1%82.pdf`, 'Отчёт.pdf'],
  ['filename="%D0%9E%D1%82%D1%87%D1%91%D1%82.pdf"', 'Отчёт.pdf'],
  ['filename=100%.pdf', '100%.pdf'],
  ['filename="../reports/r.pdf"', 'r.pdf'],
  [`filename*=UTF-8''C:%5Creports%5Cr.pdf`, 'r.pdf'],
])('a file that comes with %s is called "%s"', async (name, expected) => {
  const { cloud, newCabinet } = makeClients('new');
  const headers = { 'content-disposition': `attachment; ${name}` };
  cloud.newCabinet('GET', 'analytics/reports/download', () => new Response('PDF', { headers }));
  const { bytes, fileName } = await newCabinet.download('analytics/reports/download', { id: 1 });
  expect([new TextDecoder().decode(bytes), fileName]).toEqual(['PDF', expected]);
});

test('a file is uploaded with its type; the cloud can refuse it with any status', async () => {
  const { cloud, newCabinet } = makeClients('new');
  const statuses: Record<string, number> = { 'image/gif': 400, 'image/bmp': 200 };
  const take = ({ file }: { file?: Blob }) =>
    file?.type === 'image/png' ? new Response('stored') : refuse(6011, statuses[file!.type]);
  cloud.newCabinet('PUT', 'projects/:id/image', take, { file: true });
  const image = (type: string) => newCabinet.upload('projects/4/image', 'PUT', new Blob(['x'], { type }));
  await image('image/png');
  for (const type of Object.keys(statuses)) await expect(image(type)).rejects.toThrow(ServerFailure);
});
