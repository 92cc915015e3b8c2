import { expect, test } from 'vitest';
import { parseCloudJson } from '../src/core/json/order';
import type { JsonMap } from '../src/core/json/json';
import { createCloud } from './createCloud';

const box = 'http://box.home.localhost:4180';

function client() {
  const cloud = createCloud();
  const token = cloud.signIn('ann@home.test', 'new');
  const ask = (method: string, path: string, body?: JsonMap, headers: Record<string, string> = {}) =>
    cloud.fetch(
      new Request(box + path, {
        method,
        headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json', ...headers },
        body: body && JSON.stringify(body),
      }),
    );
  return { cloud, token, ask };
}

test('a command shows on every open stream of the object and then ends', async () => {
  const { ask } = client();
  const first = await ask('GET', '/api/v3/sse/devices/610/');
  const second = await ask('GET', '/api/v3/sse/devices/610/');
  const answer = await ask('POST', '/api/v3/devices/610/command', {
    command: 0,
    payload: { settings: { air: { setpoint: 23 } } },
    timeout: 60,
  });
  const { command_id } = (await answer.json()) as { command_id: string };
  for (const stream of [first, second]) {
    const text = await readUntil(stream, 'event: delete');
    const events = [...text.matchAll(/event: (.+)\ndata: (.+)\n\n/g)].map(([, type, data]) => [type, data]);
    expect(events.map(([type]) => type)).toEqual(['subscription-hash', 'create', 'update', 'update', 'delete']);
    expect(events[3]![1]).toContain('"jsonpath":"settings.air.setpoint","value":23');
    expect(parseCloudJson(events[4]![1]!)).toEqual({ commands: { [command_id]: { code: 0 } } });
  }
});

async function readUntil(response: Response, end: string) {
  let text = '';
  const reader = response.body!.pipeThrough(new TextDecoderStream()).getReader();
  while (!text.includes(end) || !text.endsWith('\n\n')) text += (await reader.read()).value;
  await reader.cancel();
  return text;
}
