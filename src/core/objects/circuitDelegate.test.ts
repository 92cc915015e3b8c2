import { reaction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { valueIn } from '../json/read';
import { settle } from '../realtime/testStreams';
import { makeStore } from './testStore';

const offset = 'settings.temperature_sensors.outside.offset';
const main = 'settings.temperature_sensors.outside.main';
const heating = 0x2006001;
const circuit = (id: number): JsonMap => ({
  id,
  type: 0x2008001,
  settings: { temperature_sensors: { outside: { offset: 0 } } },
});
const rules = {
  hasCircuits: (type: number) => type === heating,
  outsideSensorPaths: (type: number) => (type === heating ? [offset] : []),
  references: () => [{ path: main, special: [] }],
};

/** A heating programme with three circuits, opened from a list. */
async function start(version: 'v3' | 'v4' = 'v3', json: JsonMap = {}) {
  const programme = {
    id: 7001,
    type: heating,
    settings: {},
    dashboard: { children: [0, 7011, 7011, 7012, 7013] },
    ...json,
  };
  const made = makeStore(version, [programme, circuit(7011), circuit(7012), circuit(7013)], rules);
  const object = made.listed(7001);
  made.store.openObject(object);
  await settle(50);
  const told: unknown[] = [];
  reaction(
    () => made.notices.current,
    (notice) => notice && told.push(notice.title),
  );
  const targets = () => made.cloud.calls.flatMap(({ path }) => /(\d+)\/command$/.exec(path)?.[1] ?? []);
  return { ...made, object, told, targets };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(['v3', 'v4'] as const)(
  'the outside sensor is read from the first circuit and set in all, on %s',
  async (version) => {
    const { home, object, targets, told, cloud } = await start(version);
    expect(object.valueAt(offset)).toBe(0);
    object.queueEdit(0, offset, offset, (value) => Number(value) + 2);
    expect([object.valueAt(offset), object.isPathPending(offset)]).toEqual([2, true]);
    await settle(300);
    expect(targets()).toEqual(['7011', '7012', '7013']);
    // Another change waits for the first.
    object.queueEdit(0, offset, offset, () => 3);
    expect(object.valueAt(offset)).toBe(3);
    await settle(5000);
    expect([object.valueAt(offset), object.isPathPending(offset), told]).toEqual([3, false, []]);
    const stored = [7011, 7012, 7013].map((id) => valueIn(home.objects.get(id)!, offset));
    expect(stored).toEqual([3, 3, 3]);
    home.set(7011, offset, 5);
    await settle(10);
    expect(object.storedValueAt(offset)).toBe(5);
    expect(cloud.missed).toEqual([]);
  },
);

test.each(['v3', 'v4'] as const)(
  'a sensor that the circuits name but that no longer exists counts as absent, on %s',
  async (version) => {
    const { home, object } = await start(version);
    for (const id of [7011, 7012, 7013]) home.set(id, main, 7099);
    await settle(50);
    expect([object.valueAt(main), object.isAbsent(7099), object.isAbsent(7011)]).toEqual([7099, true, false]);
  },
);

test('several refusals of one write give one notice; another write fails while the first is in flight', async () => {
  const { home, object, told, cloud } = await start();
  cloud.fail('programs/7012/command', { error: 5011 });
  home.disturb({ code: 0x30001 });
  home.disturb({ code: 0x20008 });
  const write = () => object.circuits!.write({ [offset]: 2 });
  const first = write();
  await expect(write()).rejects.toThrow('Outside sensor control is unavailable');
  await settle(3000);
  expect(await first).toBe('cmd-1');
  expect(told).toHaveLength(1);
  home.disturb({ code: 0x30001 });
  void write();
  await settle(3000);
  expect(told).toEqual([told[0], 'Система занята, повторите команду позже']);
  await expect(object.circuits!.write({ [offset]: 2, 'settings.mode': 1 })).rejects.toThrow(
    'Not an outside sensor path',
  );
});

test('a programme with a sensor of its own keeps its settings itself', async () => {
  const settings = { temperature_sensors: { outside: { offset: 7 } } };
  const { object, targets } = await start('v3', { settings });
  object.queueEdit(0, offset, offset, () => 8);
  await settle(3000);
  expect([object.valueAt(offset), targets()]).toEqual([8, ['7001']]);
});

test.each<[string, JsonMap]>([
  ['a guest', { access: { permission: 2 } }],
  ['a programme without circuits', { dashboard: { children: [] } }],
])('%s can set nothing', async (_, json) => {
  const { object, targets } = await start('v3', json);
  await expect(object.circuits!.write({ [offset]: 2 })).rejects.toThrow('Outside sensor control is unavailable');
  expect(targets()).toEqual([]);
});

test('only the first circuit stays open, and it closes with the page', async () => {
  const { cloud, home, object, store } = await start();
  const open = () => [...cloud.streams.open].map(({ exchange }) => exchange.id).toSorted();
  object.queueEdit(0, offset, offset, () => 2);
  home.set(7001, 'dashboard.children', [7013, 7011]);
  await settle(10);
  expect(open()).toEqual([7001, 7011, 7012, 7013]);
  await settle(3000);
  expect(open()).toEqual([7001, 7013]);
  object.queueEdit(0, 'settings.mode', 'settings.mode', () => 1);
  store.closeObject(object);
  expect(open()).toEqual([7001]);
  store.openObject(object);
  await settle(3000);
  expect(open()).toEqual([7001, 7013]);
  store.closeObject(object);
  expect(open()).toEqual([]);
});
