import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { ann, makeDevice } from '../../../tests/device';
import { browserHttp } from '../../platform/http';

test('no answer leads a password on to another address', async () => {
  const paths: (string | undefined)[] = [];
  const server = createServer(({ url }, answer) => {
    paths.push(url);
    answer.writeHead(url === '/elsewhere' ? 200 : 307, { location: '/elsewhere' }).end('{}');
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const { login } = await makeDevice({
    http: (request) => browserHttp({ ...request, url: origin + new URL(request.url).pathname }),
  }).start();
  login.type('email', ann.email);
  login.type('password', ann.password);
  await login.signIn();
  expect(paths.length).toBeGreaterThan(0);
  expect(paths).not.toContain('/elsewhere');
});
