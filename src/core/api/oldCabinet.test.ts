import { runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { refuseOld } from '../../../cloud/answers';
import { makeDevice } from '../../../tests/device';
import { ApiKey } from '../../features/apiKey/apiKey';
import { MeterSearch } from '../../old/devices/adding/meterSearch';
import type { Http, HttpRequest } from '../../platform/http';
import type { JsonMap } from '../json/json';
import { InvitationList, SentHistory } from '../lists/old/oldNotifications';
import { BackgroundFailure } from '../loading';
import { OperationLog } from '../log/operationLog';
import { StaleAnswer } from '../turns';
import { Billing } from './billing';
import { AccountMovedFailure, FormatFailure, ServerFailure, SessionFailure, TimeoutFailure } from './errors';
import { failureText } from './errorTexts';
import { buildLegacyCommand, Commands, legacyCommandCode } from './old/commands';
import { OldBackups } from './old/oldBackups';
import { OldCabinetClient } from './oldCabinet';
import { makeClients } from './testClients';
import { Transport } from './transport';

const echo = ({ params }: { params: JsonMap }) => ({ echo: params });

test('a call has the format of its version', async () => {
  const { cloud, access, oldCabinet } = makeClients('old');
  const { token } = access;
  cloud.oldCabinet('objects/list', echo);
  cloud.oldCabinet('v1/integration/token', echo);
  cloud.oldCabinet('DELETE v1/users/account', echo);
  cloud.oldCabinet('upload/image', ({ params, file }) => ({ echo: params, name: (file as File).name }), { file: true });
  cloud.oldCabinet('v1/files', ({ params, file }) => ({ echo: params, name: (file as File).name, type: file?.type }), {
    file: true,
  });

  const ask = async (path: string, options: Parameters<typeof oldCabinet.legacyRequest>[1]) =>
    (await oldCabinet.legacyRequest(path, options)).echo;
  expect(await ask('objects/list', { params: { ids: [1] } })).toEqual({ token, ids: [1] });
  expect(await ask('v1/integration/token', { version: 1 })).toEqual({});
  expect(await ask('v1/users/account', { method: 'DELETE', version: 1, params: { a: 1 } })).toEqual({ token, a: 1 });
  expect(await oldCabinet.uploadImage(new File(['x'], 'Plan.PNG'))).toMatchObject({
    echo: { token },
    name: 'plan.png',
  });
  const file = new Blob(['x'], { type: 'text/csv' });
  expect(await oldCabinet.legacyRequest('v1/files', { version: 1, params: { n: 5 }, file })).toEqual({
    success: true,
    echo: { token, n: '5' },
    name: 'file.bin',
    type: 'application/octet-stream',
  });
});

/** The last request of a client whose cloud answers with empty objects. */
async function lastRequest(ask: (client: OldCabinetClient) => unknown) {
  vi.useFakeTimers();
  const { access, foreground } = makeClients('old');
  const sent: HttpRequest[] = [];
  const http: Http = async (request) => {
    sent.push({ ...request, signal: undefined });
    return { status: 200, headers: new Headers(), body: new Blob(['{}']).stream() };
  };
  const transport = new Transport(http, access, new OperationLog());
  const reports = { notice: () => {}, tokenRefused: () => {}, accountMoved: () => {} };
  await Promise.resolve(ask(new OldCabinetClient(access, transport, foreground, reports))).catch(() => undefined);
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  return { access, request: sent.at(-1) };
}

const get = (path: string) => (client: OldCabinetClient) => client.legacyRequest(path, { method: 'GET', version: 1 });
const noFile = () => Promise.reject(new Error('No file'));

test.each<[string, (client: OldCabinetClient) => unknown]>([
  ['system_backups/backup?object_id=3012', (client) => new OldBackups(client, noFile, 3012, '').list()],
  ['system_backups/backup/7?null=', (client) => new OldBackups(client, noFile, 3012, '').download(7)],
  ['integration/token', (client) => new ApiKey(client).loading.load()],
  ['billing/get_billing_page_data', (client) => new Billing(client).load()],
  ['telegram/link', get('v1/telegram/link')],
  [
    'notifications/history?list_amount=40&list_raraz=0&timestamp_raraz=60&timestamp_end=120',
    (client) => new SentHistory(client, { from: new Date(60_000), to: new Date(120_000) }).refresh(),
  ],
  ['notifications/friend_invites', (client) => new InvitationList(client).refresh()],
  ['task/get_heat_request_receivers?object_id=3201', (client) => client.heatRequestReceivers(3201)],
  ['task/adding_counter_state?system_id=3012', (client) => new MeterSearch(client, { isActive: true }, 3012).start()],
])('%s is a GET with nothing but the token in its header', async (address, ask) => {
  const { access, request } = await lastRequest(ask);
  const url = `${access.address}/api/v1/${address}`;
  expect(request).toEqual({ url, method: 'GET', headers: { Authorization: access.token }, redirect: 'error' });
});

test.each<[string, (client: OldCabinetClient) => unknown]>([
  ['set_project', ({ projects }) => projects.set(undefined, { name: 'Attic' })],
  ['change_project_data', ({ projects }) => projects.change(7, { name: 'Attic' })],
  ['change_main_project', ({ projects }) => projects.makeMain(7)],
])('%s is sent as multipart form data without a file', async (name, ask) => {
  const { url, body } = (await lastRequest(ask)).request!;
  expect(url).toMatch(`/api/projects/${name}`);
  expect([...(body as FormData).keys()]).toEqual(['j']);
});

test('the receivers of a heat request have names', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const answers = [{ receivers: [{ id: 7, name: 'Bath' }] }, {}, { receivers: [null] }];
  cloud.oldCabinet('GET v1/task/get_heat_request_receivers', () => answers.shift()!);
  const ask = () => oldCabinet.heatRequestReceivers(3201);
  expect(await ask()).toEqual([{ id: 7, name: 'Bath', config: { name: 'Bath' } }]);
  expect(await ask()).toEqual([]);
  await expect(ask()).rejects.toBeInstanceOf(FormatFailure);
});

test('a named command is sent in its version, with the id of its object', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const commands = new Commands(oldCabinet);
  cloud.oldCabinet('v1/task/set_mixer', echo);
  cloud.oldCabinet('task/send_system_name', echo);
  const mixer = { json: { id: '42' } };
  expect(await commands.sendCommand(mixer, 'set_mixer', { pza: 3 }, 1)).toMatchObject({
    echo: { object_id: 42, pza: 3 },
  });
  expect(await commands.sendCommand(mixer, 'set_mixer', {})).toMatchObject({ echo: { object_id: 42 } });
  cloud.oldCabinet('task/set_thermostat_modbus', echo);
  const master = { device_master: { auto: true, id: 255 } };
  expect(await commands.sendCommand(mixer, 'set_thermostat_modbus', master)).toMatchObject({ echo: { id_object: 42 } });
  expect(await commands.sendCommand(mixer, 'send_system_name', { name: 'Home' })).toMatchObject({
    echo: { id_object: 42, name: 'Home' },
  });
});

test('a framed command names its system and fails once its time is over', async () => {
  vi.useFakeTimers();
  const { cloud, oldCabinet } = makeClients('old');
  cloud.oldCabinet('qelvo4/send_command', () => ({}));
  const rules = { json: { id_system: 123, local_id: 7, config: { name: 'Rules' } } };
  const frame = buildLegacyCommand(rules, legacyCommandCode.alterObject, 65536, { remove: true, path: 'name' });
  const handle = new Commands(oldCabinet).sendLegacyCommand(rules, frame);
  const outcome = handle.outcome.catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(9_900);
  expect(handle.hasFailed).toBe(false);
  await vi.advanceTimersByTimeAsync(200);
  expect(await outcome).toBeInstanceOf(TimeoutFailure);
  expect(handle.hasFailed).toBe(true);
  expect(JSON.stringify(cloud.calls[0]?.params.commands_to_system)).toBe(
    `{"123":[{"id":${handle.id},"command":{"cmd_id":2147483648,"targ_id":65536,"tmt_sec":10,` +
      '"json":{"object":{"id":7,"name":"Rules"},"remove":true,"path":"name"}}}]}',
  );
  vi.useRealTimers();
});

test('only the third refusal within a minute shows a notice, unless the user has just asked', async () => {
  vi.useFakeTimers();
  const { cloud, oldCabinet, told } = makeClients('old');
  cloud.oldCabinet('objects/list', () => refuseOld(5000010034));
  const ask = (options = {}) =>
    expect(oldCabinet.legacyRequest('objects/list', options)).rejects.toThrow(ServerFailure);
  await ask();
  await vi.advanceTimersByTimeAsync(60_000);
  await ask();
  await ask();
  expect(told.notices).toEqual([]);
  await ask({ quiet: true });
  expect(told.notices).toEqual([]);
  await ask();
  expect(told.notices).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(60_000);
  await ask({ alwaysNotify: true });
  expect(told.notices).toHaveLength(2);
  vi.useRealTimers();
});

test('an answer is judged by its content, and by its status if that says nothing', async () => {
  const { cloud, oldCabinet, told } = makeClients('old');
  const ask = () => oldCabinet.legacyRequest('objects/list', { alwaysNotify: true });
  cloud.oldCabinet('objects/list', () => new Response('{"success":true}', { status: 500 }));
  expect(await ask()).toEqual({ success: true });
  cloud.oldCabinet('objects/list', () => new Response('{"message":"Server error"}', { status: 500 }));
  await expect(ask()).rejects.toMatchObject({ name: 'GatewayFailure' });
  const exceptions = '"exceptions":[{"code":5000010034}]';
  for (const refusal of [JSON.stringify(`{"success":false,${exceptions}}`), `{${exceptions}}`]) {
    cloud.oldCabinet('objects/list', () => new Response(refusal, { status: 400 }));
    await expect(ask()).rejects.toMatchObject({ name: 'ServerFailure' });
  }
  cloud.oldCabinet('objects/list', () => new Response('{"mail":true}', { status: 403 }));
  await expect(ask()).rejects.toMatchObject({ name: 'ConfirmationPending' });
  cloud.fail('objects/list', { status: 502 });
  const gateway: unknown = await ask().catch((failure: unknown) => failure);
  expect(gateway).toMatchObject({ name: 'GatewayFailure', message: 'responce.statusCode: 502' });
  expect(failureText(gateway)).toBe('Unable to connect to the server. Try again.');
  expect(told.notices).toEqual([]);
  cloud.fail('objects/list', 'drop');
  await expect(ask()).rejects.toMatchObject({ name: 'ConnectionFailure' });
  expect(told.notices).toHaveLength(1);
});

test('a refusal in place of a list, or a list of the wrong type, fails the request, and a picture has minutes to upload', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  cloud.oldCabinet('objects/list', () => ({ list: 'busy' }));
  await expect(oldCabinet.legacyListItems('objects/list')).rejects.toThrow(FormatFailure);
  cloud.oldCabinet('objects/list', () => ({}));
  expect(await oldCabinet.legacyListItems('objects/list')).toEqual([]);
  await expect(oldCabinet.legacyListItems('objects/list', { needsList: true })).rejects.toThrow(FormatFailure);
  cloud.fail('objects/list', { body: '{"exceptions":[{"code":5000010034}]}' });
  await expect(oldCabinet.legacyListItems('objects/list')).rejects.toThrow(ServerFailure);

  vi.useFakeTimers();
  cloud.oldCabinet('upload/image', () => ({ file: 'a.png' }), { file: true });
  cloud.delay = 40_000;
  const stored = oldCabinet.uploadImage(new File(['x'], 'a.png'));
  await vi.advanceTimersByTimeAsync(40_100);
  expect(await stored).toMatchObject({ file: 'a.png' });
  vi.useRealTimers();
});

test('a moved account and an ended session are reported, not shown', async () => {
  const { cloud, access, oldCabinet, told } = makeClients('old');
  cloud.oldCabinet('user/login', () => refuseOld(5000010118, { va3_url: 'https://my.x.y' }), { open: true });
  await expect(oldCabinet.legacyRequest('user/login', { anonymous: true })).rejects.toThrow(AccountMovedFailure);
  expect(told).toMatchObject({ moved: [{ exceptions: [{ parameters: { va3_url: 'https://my.x.y' } }] }] });
  expect(told).toMatchObject({ notices: [], events: [] });

  cloud.oldCabinet('objects/list', () => ({}));
  cloud.signOut(access.token);
  const calls = [1, 2, 3, 4].map(() => oldCabinet.legacyRequest('objects/list'));
  for (const call of calls) await expect(call).rejects.toThrow(SessionFailure);
  expect(told).toMatchObject({ refusedTokens: 1, notices: [] });
});

test('a sign-out silences the requests in flight', async () => {
  const { cloud, access, oldCabinet, told } = makeClients('old');
  cloud.fail('objects/list', { status: 502 });
  const call = oldCabinet.legacyRequest('objects/list', { alwaysNotify: true });
  access.switchTo({ token: '' });
  await expect(call).rejects.toThrow(StaleAnswer);
  expect(told).toMatchObject({ notices: [], events: [] });
});

test('in the background only the personal backup is sent', async () => {
  const { cloud, foreground, lifecycle, newCabinet, oldCabinet } = makeClients('old');
  cloud.oldCabinet('v1/system_backups/backup/personal', () => ({}));
  runInAction(() => (lifecycle.isActive = false));
  await expect(newCabinet.accountRequest('x', { server: 'http://box.home.localhost' })).rejects.toThrow(
    BackgroundFailure,
  );
  await expect(oldCabinet.legacyRequest('objects/list')).rejects.toThrow(BackgroundFailure);
  await oldCabinet.legacyRequest('v1/system_backups/backup/personal', { version: 1 });
  expect(cloud.calls).toHaveLength(1);

  const back = foreground.whenActive();
  runInAction(() => (lifecycle.isActive = true));
  await back;
  const promptIsOver = foreground.keepActive();
  foreground.beforePause(() => void oldCabinet.legacyRequest('user/info_about_systems'));
  runInAction(() => (lifecycle.isActive = false));
  expect(foreground.isActive).toBe(true);
  promptIsOver();

  // Pending changes are sent at the last moment.
  runInAction(() => (lifecycle.isActive = true));
  expect(cloud.calls).toHaveLength(1);
  runInAction(() => (lifecycle.isActive = false));
  expect([cloud.calls.length, foreground.isActive]).toEqual([2, false]);
});

test('failed requests are reported to the statistics, with the account', async () => {
  const countFailure = vi.fn<(message: string, email?: string) => void>();
  const device = makeDevice({ countFailure });
  const app = await device.start();
  await device.signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
  device.cloud.fail('objects/list', { error: 5000010034 });
  await expect(app.oldCabinet.legacyRequest('objects/list', { quiet: true })).rejects.toThrow(ServerFailure);
  expect(countFailure.mock.calls).toEqual([[expect.stringMatching(/^objects\/list:\{/), 'otto@home.test']]);
});
