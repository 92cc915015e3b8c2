import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { afterAll, expect, test } from 'vitest';
import type { Connect } from './clients/main';
import { startApp } from './startApp';

// A global of the page, for the functions given to `evaluate`.
declare const connect: Connect;

const app = await startApp('clients');
afterAll(app.close);

test('calls of every form go through while a dozen streams stay open', async () => {
  const { cloud, address } = app;
  const { port } = new URL(address);
  cloud.oldCabinet('GET v1/integration/token', ({ params }) => ({ got: params.kind }));
  cloud.oldCabinet('upload/image', ({ file }) => ({ size: file?.size }), { file: true });
  cloud.newCabinet('DELETE', 'projects/:id/file', ({ params }) => ({ deleted: params.file_name }));
  cloud.newCabinet('GET', 'analytics/reports/download', ({ params }) => {
    const headers = { 'content-disposition': `attachment; filename="report-${params.id}.pdf"` };
    return new Response('PDF', { headers });
  });
  const servers = {
    new: { cabinet: 'new', address: `http://box.home.localhost:${port}`, token: cloud.signIn('ann@home.test', 'new') },
    old: { cabinet: 'old', address: `http://api.home.localhost:${port}`, token: cloud.signIn('ann@home.test', 'old') },
  } as const;

  const page = await app.newPhone();
  const answers = await page.evaluate(async (to) => {
    const { newCabinet } = connect(to.new);
    const { oldCabinet } = connect(to.old);
    const streams = Array.from({ length: 12 }, () => {
      const { url, headers } = newCabinet.streamRequest('sse/users/sessions');
      return fetch(url, { headers });
    });
    const types = (await Promise.all(streams)).map(({ headers }) => headers.get('content-type'));
    const { bytes, fileName } = await newCabinet.download('analytics/reports/download', { id: 7 });
    return {
      types: [...new Set(types)],
      get: await oldCabinet.legacyRequest('v1/integration/token', { method: 'GET', version: 1, params: { kind: 'a' } }),
      upload: await oldCabinet.uploadImage(new File(['12345'], 'Plan.png')),
      removal: await newCabinet.v3Call('projects/4/file', 'DELETE', { file_name: 'old.png' }),
      download: [bytes.length, fileName],
    };
  }, servers);
  expect(answers).toEqual({
    types: ['text/event-stream'],
    get: { success: true, got: 'a' },
    upload: { success: true, size: 5 },
    removal: { deleted: 'old.png' },
    download: [3, 'report-7.pdf'],
  });
  expect(cloud.missed).toEqual([]);
});

test('the browser asks once whether a call may be made, not before each', async () => {
  const { cloud, address } = app;
  cloud.newCabinet('POST', 'lamps', () => ({}));
  const page = await app.newPhone();
  let questions = 0;
  const count = (message: unknown) =>
    void (questions += Number((message as { request: IncomingMessage }).request.method === 'OPTIONS'));
  subscribe('http.server.request.start', count);
  const server = `http://box.home.localhost:${new URL(address).port}`;
  await page.evaluate(
    async (to) => {
      const { newCabinet } = connect(to);
      for (const isOn of [true, false, true]) await newCabinet.v3Call('lamps', 'POST', { isOn });
    },
    { cabinet: 'new', address: server, token: cloud.signIn('ann@home.test', 'new') } as const,
  );
  unsubscribe('http.server.request.start', count);
  expect(questions).toBe(1);
});

test('a change that is sent while the page reloads arrives, although the browser first asks whether it may', async () => {
  const { cloud, address } = app;
  cloud.newCabinet('POST', 'doors', () => ({}));
  const page = await app.newPhone();
  const answerLate = (message: unknown) => {
    const { request, response } = message as { request: IncomingMessage; response: ServerResponse };
    const end = response.end.bind(response);
    if (request.method === 'OPTIONS') response.end = () => setTimeout(end, 200) && response;
  };
  subscribe('http.server.request.start', answerLate);
  await page.evaluate(
    (to) => {
      const { newCabinet } = connect(to);
      addEventListener('visibilitychange', () => void newCabinet.v3Call('doors', 'POST', { isOpen: false }));
    },
    {
      cabinet: 'new',
      address: `http://box.home.localhost:${new URL(address).port}`,
      token: cloud.signIn('ann@home.test', 'new'),
    } as const,
  );
  await page.reload();
  await expect.poll(() => cloud.calls.filter(({ path }) => path.endsWith('/doors')).length).toBe(1);
  unsubscribe('http.server.request.start', answerLate);
});
