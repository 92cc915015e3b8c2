import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { makeClients } from '../api/testClients';
import type { Json } from '../json/json';
import { Notices } from '../notices';
import { Streams } from '../realtime/eventStream';
import { CloudObject } from './cloudObject';
import { ObjectStore } from './objectStore';

const circuit = 641;
const setpoint = 'settings.comfort.setpoint.value';
const rules = { mirrorOf: () => undefined, hasCircuits: () => false, outsideSensorPaths: () => [] };

async function start(id = circuit) {
  const { cloud, ...clients } = makeClients('new', buildSettings.firstServer);
  const { home } = cloud.accounts[0]!;
  const streams = new Streams({ ...clients, http: httpOver(cloud.fetch) });
  const notices = new Notices();
  const objects = new ObjectStore({ ...clients, streams, notices, rules });
  const { type } = home.objects.get(id)!;
  const object = new CloudObject({ id, type: type! });
  objects.openObject(object);
  await settle();
  const payloads = () =>
    cloud.calls.filter(({ path }) => path.endsWith('/command')).map(({ params }) => params.payload);
  return { cloud, home, objects, object, notices, payloads, ...clients };
}

const settle = (ms = 10) => vi.advanceTimersByTimeAsync(ms);
const add = (step: number) => (value: Json) => Number(value) + step;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('quick changes of a value show at once and go out as two commands', async () => {
  const { home, object, payloads, cloud } = await start();
  const seen = new Set<unknown>();
  const stop = autorun(() => seen.add(object.valueAt(setpoint)));
  for (let i = 0; i < 3; i++) object.queueEdit(0, setpoint, setpoint, add(0.5));
  expect([...seen]).toEqual([23, 23.5, 24, 24.5]);
  expect(object.isPathPending(setpoint)).toBe(true);
  await settle(3000);
  stop();
  expect([...seen]).toEqual([23, 23.5, 24, 24.5]);
  expect(payloads()).toEqual([23.5, 24.5].map((value) => ({ settings: { comfort: { setpoint: { value } } } })));
  expect(object.isPathPending(setpoint)).toBe(false);
  expect(home.objects.get(circuit)).toMatchObject({ settings: { comfort: { setpoint: { value: 24.5 } } } });
  expect(cloud.missed).toEqual([]);
});
