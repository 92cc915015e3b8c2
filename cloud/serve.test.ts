import { mkdtempSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { expect, test } from 'vitest';
import { createCloud } from './createCloud';
import { serve } from './serve';

test('the page and its files come from the folder, a taken port is refused', async () => {
  const folder = mkdtempSync(`${tmpdir()}/page-`);
  writeFileSync(`${folder}/index.html`, '<title>Page</title>');
  writeFileSync(`${folder}/app-Ab3_d5fG.js`, 'run()');
  const server = await serve({ cloud: createCloud([]), folder, port: 0 });
  const { port, address } = server.address() as AddressInfo;
  const get = async (path: string) => {
    const response = await fetch(`http://localhost:${port}${path}`);
    return [response.status, response.headers.get('content-encoding'), await response.text()];
  };
  expect(await get('/devices/12')).toEqual([200, 'gzip', '<title>Page</title>']);
  expect(await get('/app-Ab3_d5fG.js')).toEqual([200, 'gzip', 'run()']);
  expect((await get('/app-gone.js'))[0]).toBe(404);
  expect(['127.0.0.1', '::1']).toContain(address);
  expect((await get('/%2e%2e/%2e%2e/etc/passwd'))[2]).toBe('<title>Page</title>');
  await expect(serve({ cloud: createCloud([]), folder, port })).rejects.toMatchObject({ code: 'EADDRINUSE' });
  server.closeAllConnections();
  server.close();
});
