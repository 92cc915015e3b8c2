import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { ann, makeDevice } from '../../../tests/device';
import { browserHttp, type HttpRequest } from '../../platform/http';
import { OperationLog } from '../log/operationLog';
import { Access } from './access';
import { ConnectionFailure } from './errors';
import { Transport } from './transport';

test('no redirect takes a password or a token to another address', async () => {
  const paths: (string | undefined)[] = [];
  const server = createServer(({ url }, answer) => {
    paths.push(url);
    answer.writeHead(url === '/elsewhere' ? 200 : 307, { location: '/elsewhere' }).end('{}');
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const { access, oldCabinet, login } = await makeDevice({
    http: (request) => browserHttp({ ...request, url: origin + new URL(request.url).pathname }),
  }).start();
  login.setField('email', ann.email);
  login.setField('password', ann.password);
  await login.signIn();
  access.switchTo({ cabinet: 'old', token: 'secret' });
  await expect(oldCabinet.legacyRequest('v1/telegram/link', { method: 'GET', version: 1 })).rejects.toThrow(
    ConnectionFailure,
  );
  expect(paths).toEqual(expect.arrayContaining(['/api/user/login', '/api/v1/telegram/link']));
  expect(paths).not.toContain('/elsewhere');
});

test('an abandoned request closes its connection', async () => {
  let signal: AbortSignal | undefined;
  const http = async (request: HttpRequest) => {
    signal = request.signal;
    throw new Error('Given up');
  };
  const transport = new Transport(http, new Access(), new OperationLog());
  const call = { url: 'https://box.home/api/v3/lamp', method: 'POST', path: 'lamp', isOfAccount: false };
  await expect(transport.exchange(call, () => ({}))).rejects.toThrow(ConnectionFailure);
  expect(signal?.aborted).toBe(true);
});
