import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { valueIn } from '../src/core/json/read';
import { type EventReader, makeClient } from './testClient';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function readUntil(stream: EventReader, isLast: (text: string) => boolean) {
  const texts: string[] = [];
  do {
    const { type, body } = (await stream.next())!;
    texts.push(`${type} ${JSON.stringify(body)}`);
  } while (!isLast(texts.at(-1)!));
  return texts;
}

test.each(['my', 'box'] as const)('on %s a backup tells its stages, and is there before the result', async (server) => {
  const { ask, follow, home } = makeClient(server, ['controllers']);
  const list = async () =>
    ((await (await ask('GET', 'devices/230/backups')).json()) as { backups: { id: number }[] }).backups;
  expect(await list()).toEqual([]);
  const stream = await follow(server === 'my' ? 'sse/session' : 'sse/devices/230');
  await ask('POST', 'devices/230/command', { command: 14 });
  const before = home.objects.size;
  await vi.advanceTimersByTimeAsync(10_000);
  const all = await readUntil(stream, (text) => text.includes('"code":262146'));
  const stages = all.filter((text) => text.startsWith('update') && text.includes('processes'));
  expect(stages[0]).toContain('"type":7');
  expect(stages.at(-1)).toMatch(/"type":8,"data":{"size":(\d+),"ready":\1}/);
  const [backup, ...others] = await list();
  expect([others.length, home.objects.size]).toEqual([0, before]);
  const file = await ask('GET', `devices/230/backups/${backup!.id}`);
  expect((await file.arrayBuffer()).byteLength).toBeGreaterThan(1000);
  await ask('DELETE', `devices/230/backups/${backup!.id}`);
  expect(await list()).toEqual([]);
});

test('a controller comes by its number, once, and works after its update', async () => {
  const { cloud, ask, home } = makeClient('my', ['controllers']);
  const add = async (serial: string) => {
    const answer = (await (await ask('POST', 'devices/add_system', { serial_number: serial })).json()) as object;
    return 'error' in answer ? answer.error : 'added';
  };
  expect([await add('AB12-3456'), await add('AB12-3456-7QC4'), await add('AB12-3456-7QC4')]).toEqual([
    5007,
    'added',
    5005,
  ]);
  const id = Math.max(...home.objects.keys());
  const state = () => valueIn(home.objects.get(id), 'state.status');
  expect(state()).toBe(21);
  await ask('POST', `devices/${id}/command`, { command: 49 });
  await vi.advanceTimersByTimeAsync(10_000);
  expect([state(), valueIn(home.objects.get(id), 'versions.main')]).toEqual([3, { software: '4.1.0', actual: true }]);

  const order = (payload: object) => ask('POST', `commands/${id}`, { command: 17, payload } as never);
  expect((await order({ type: 0 })).status).toBe(400);
  const count = home.objects.size;
  expect((await order({ type: 0, address: 0, baudrate: 0 })).status).toBe(200);
  await vi.advanceTimersByTimeAsync(1000);
  expect([home.objects.size, cloud.missed]).toEqual([count + 1, []]);
});
