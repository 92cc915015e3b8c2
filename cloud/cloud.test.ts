import { expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { refuse } from './answers';
import { createCloud } from './createCloud';
import { makeClient } from './testClient';

const json = { 'content-type': 'application/json' };
const plainForm = 'application/x-www-form-urlencoded';
const formInParts = 'multipart/form-data';
const form = (fields: Record<string, string>) => ({ method: 'POST', body: new URLSearchParams(fields) });
const post = (body: JsonMap, headers = {}) => ({
  method: 'POST',
  headers: { ...json, ...headers },
  body: JSON.stringify(body),
});

/** Sends one call as a signed-in user. In address, headers and body, TOKEN stands for the token. */
async function call(address: string, init: RequestInit = {}, cabinet: 'old' | 'new' = 'new') {
  const cloud = createCloud([]);
  const missed: string[] = [];
  cloud.onMissed = ({ reason }) => missed.push(reason);
  const token = cloud.signIn('ann@home.test', cabinet);
  cloud.newCabinet('POST', 'echo', ({ params }) => params);
  cloud.newCabinet('GET', 'echo', ({ params }) => params);
  cloud.oldCabinet('echo', ({ params }) => ({ name: params.name }));
  cloud.oldCabinet('v1/echo', ({ params }) => ({ name: params.name }));
  cloud.oldCabinet('GET v1/echo', ({ params }) => params);
  const filled = <T>(value: T) => JSON.parse(JSON.stringify(value ?? {}).replaceAll('TOKEN', token)) as T;
  const body =
    init.body instanceof URLSearchParams
      ? new URLSearchParams(init.body.toString().replaceAll('TOKEN', token))
      : (init.body as string | undefined)?.replaceAll('TOKEN', token);
  const request = new Request(`http://${address.replaceAll('TOKEN', token)}`, {
    ...init,
    headers: filled(init.headers),
    body,
  });
  const response = await cloud.fetch(request);
  const text = await response.text();
  return { status: response.status, text, missed };
}

const bearer = { authorization: 'Bearer TOKEN' };
const bare = { authorization: 'TOKEN' };

test.each([
  ['my.x.test/api/v4/echo?name=a', { headers: bearer }, '{"name":"a"}'],
  ['box.x.test/api/v3/echo', post({ name: 'a' }, bearer), '{"name":"a"}'],
  ['api.x.test/api/echo', form({ j: '{"token":"TOKEN","name":"a"}' }), '{"success":true,"name":"a"}'],
  ['api.x.test/api/v1/echo', post({ token: 'TOKEN', name: 'a' }, bare), '{"success":true,"name":"a"}'],
  ['api.x.test/api/v1/echo?name=a&id=-5&null=', { headers: bare }, '{"success":true,"name":"a","id":-5,"null":""}'],
])('%s takes its own form of request', async (address, init, answer) => {
  const { status, text } = await call(address, init, address.startsWith('api') ? 'old' : 'new');
  expect([status, text]).toEqual([200, answer]);
});

test.each<[string, RequestInit, string]>([
  ['my.x.test/api/v3/echo', { headers: bearer }, 'No such route'],
  ['box.x.test/api/v4/echo', { headers: bearer }, 'No such route'],
  ['my.x.test/api/v4/nothing', { headers: bearer }, 'No such route'],
  ['s1.my.x.test/api/v4/echo', { headers: bearer }, 'This name is for event streams only'],
  ['my.x.test/api/v4/echo', { headers: { authorization: 'TOKEN' } }, 'The token needs "Bearer "'],
  ['my.x.test/api/v4/echo?token=TOKEN', { headers: bearer }, 'The token belongs in its header only'],
  ['my.x.test/api/v4/echo', post([] as never, bearer), 'The body is no JSON object'],
  ['my.x.test/api/v4/echo?name=a', post({}, bearer), 'The parameters belong in the body'],
  [
    'my.x.test/api/v4/users/email',
    { ...post({ code: '100000' }, bearer), method: 'PATCH' },
    'The parameters belong in the query',
  ],
  [
    'my.x.test/api/v4/echo',
    { method: 'POST', headers: bearer, body: '{}' },
    'The body needs "Content-Type: application/json"',
  ],
  ['api.x.test/api/echo', post({ token: 'TOKEN' }), `The parameters belong in a form, ${plainForm}`],
  [
    'api.x.test/api/echo',
    { method: 'POST', headers: { 'content-type': formInParts } },
    `The parameters belong in a form, ${plainForm}`,
  ],
  ['api.x.test/api/projects/set_project', form({ j: '{}' }), `The parameters belong in a form, ${formInParts}`],
  ['api.x.test/api/echo', form({ j: '{}', token: 'TOKEN' }), 'The form has exactly one field, "j"'],
  ['api.x.test/api/v1/echo', post({}, bare), 'The token belongs in the header and in the body'],
  ['api.x.test/api/v1/echo?token=TOKEN', { headers: bare }, 'The token belongs in its header only'],
  ['api.x.test/api/v1/echo', { headers: { ...bare, 'content-length': '2' } }, 'A GET has no body'],
  ['api.x.test/api/v1/integration/token', post({ token: 'TOKEN' }, bare), 'The token belongs in its header only'],
])('%s with %j is a fault of the app', async (address, init, why) => {
  const { status, missed } = await call(address, init);
  expect([status >= 400, missed]).toEqual([true, [why]]);
});

test('each cabinet has its own form of refusal', async () => {
  const none = await call('my.x.test/api/v4/echo');
  expect([none.status, none.text]).toEqual([401, '{"success":false,"error":3009,"message":"Invalid token"}']);
  expect((await call('my.x.test/api/v4/echo', { headers: { language: 'ru' } })).text).toContain(
    'Недействительный токен',
  );
  const foreign = await call('api.x.test/api/echo', form({ j: '{"token":"TOKEN"}' }), 'new');
  expect([foreign.status, foreign.text]).toEqual([
    200,
    '{"success":false,"exceptions":[{"code":5000010001,"parameters":{}}]}',
  ]);
});

test('a handler can refuse a call, and a test can make the next call fail', async () => {
  const { cloud, request } = makeClient('my');
  cloud.newCabinet('GET', 'things/:id', ({ id }) => (id === 1 ? {} : refuse('objectNotFound')));
  expect((await request('GET', 'things/2')).status).toBe(404);
  cloud.fail('GET things/:id', { error: 5022 });
  cloud.fail('things/1', 'drop');
  expect(await (await request('GET', 'things/1')).json()).toMatchObject({ error: 5022 });
  await expect(request('GET', 'things/1')).rejects.toThrow(TypeError);
  expect((await request('GET', 'things/1')).status).toBe(200);
});

test.each([
  [{ command: 5 }, 200],
  [{ command: 5, payload: {} }, 400],
  [{ command: 5, timeout: 60 }, 400],
  [{ command: 15, payload: { a: 1 } }, 400],
  [{ command: 15, payload: { a: 1 }, timeout: 60 }, 200],
  [{ command: '5' }, 400],
])('the command %j is answered with %i', async (body, status) => {
  const { request } = makeClient('my');
  expect((await request('POST', 'devices/610/command', body)).status).toBe(status);
});

test.each<[string, JsonMap, JsonMap]>([
  ['POST objects/sse/add', { ids: [33], fields: ['name'] }, { filter: { ids: [33] }, fields: ['name'] }],
  ['POST objects/sse/ids', { domain: 'devices', filter: {} }, { name: 'lights', domain: 'devices', filter: {} }],
  ['POST devices/list/sharing', { ids: [33], friend_id: '502' }, { ids: [33], friend_id: 502 }],
  [
    'POST devices/tariffs',
    { object_id: 615, tariffs: [{ name: 'Day', price: 5, start: 0, end: 0 }] },
    { object_id: 615, tariffs: [{ name: 'Day', price: 5, raraz: 0, end: 0 }] },
  ],
  ['DELETE projects', { id: 1 }, { ids: [1] }],
])('%s with %j is a fault of the app', async (call, wrongParams, rightParams) => {
  const { cloud, request, follow } = makeClient('my');
  const { body } = (await (await follow('sse/page')).next())!;
  const [method = '', path = ''] = call.split(' ');
  const send = (params: JsonMap) => request(method, path, params, { 'subscription-hash': String(body.hash) });
  expect((await send(wrongParams)).status).toBe(400);
  expect(cloud.missed).toHaveLength(1);
  expect((await send(rightParams)).status).toBe(200);
});

test('in the old cabinet a command takes effect only after a while', async () => {
  vi.useFakeTimers();
  const cloud = createCloud([]);
  const token = cloud.signIn('otto@home.test', 'old');
  const request = async (path: string, params: JsonMap) => {
    const init = form({ j: JSON.stringify({ token, ...params }) });
    return (await cloud.fetch(new Request(`http://api.home.test/api/${path}`, init))).json();
  };
  const log = async () => (await request('objects/get_object', { id_object: 3103 })).config.log;
  expect(await request('task/send_opentherm_program_3x_system', { id_object: 3103, log: 1 })).toEqual({
    success: true,
  });
  expect(await log()).toBe(0);
  vi.advanceTimersByTime(5000);
  expect(await log()).toBe(1);
  vi.useRealTimers();
});
