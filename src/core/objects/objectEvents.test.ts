import { autorun } from 'mobx';
import { expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { CloudObject } from './cloudObject';
import { applyObjectEvent } from './objectEvents';
import type { ProcessFinished } from './processTable';

const of = (id: number) => ({ instance: { root: 'objects', id } });

/** A system with a sensor, as its stream sends it. */
function open(extra: JsonMap = {}) {
  const object = new CloudObject({ id: 1, name: 'From a list', power: null });
  const objects = {
    1: { id: 1, type: 0x1001006, name: 'House', ...extra },
    2: { id: 2, parent_id: 1, name: 'Sensor' },
  };
  applyObjectEvent(object, 'create', { objects });
  return object;
}

test('a full copy replaces the members that it has, and the related objects', () => {
  const object = open({ links: { 5: { blocked: true } } });
  const [sensor] = object.children;
  expect([object.isBlocked, sensor?.name]).toEqual([true, 'Sensor']);
  applyObjectEvent(object, 'settings', { settings: { a: { old: 1 } } });
  applyObjectEvent(object, 'add', { objects: { 3: { id: 3, parent_id: 1 } } });
  expect(object.children.map(({ id }) => id)).toEqual([2, 3]);

  const text =
    '{"objects":{"30":{"id":30,"parent_id":1},"2":{"id":2,"parent_id":1,"name":"New"},"1":{"id":1,"links":{}}}}';
  applyObjectEvent(object, 'create', parseCloudJson(text) as JsonMap);
  applyObjectEvent(object, 'settings', { settings: { a: { new: 1 } } });
  expect(object.children.map(({ id }) => id)).toEqual([30, 2]);
  expect(object.children[1]).toBe(sensor);
  expect(sensor!.name).toBe('New');
  expect(object.json).toEqual({
    id: 1,
    type: 0x1001006,
    name: 'House',
    power: null,
    links: {},
    settings: { a: { new: 1 } },
  });
  applyObjectEvent(object, 'create', { objects: { 2: { id: 2 } } });
  expect(object.children).toHaveLength(2);
});

test('an event with a hundred changes notifies observers once; changes that do not fit are skipped, and their values not logged', () => {
  const log = vi.spyOn(console, 'debug').mockReturnValue();
  const object = open({ state: { status: 3 }, list: [] });
  const seen: unknown[] = [];
  const stop = autorun(() => seen.push([object.storedValueAt('state.status'), object.children[0]?.name]));
  applyObjectEvent(object, 'update', {
    updates: [
      { jsonpath: '$.missing.password', value: 'secret' },
      { value: 4 },
      null,
      { jsonpath: '$.name', value: 'A', ...of(2) },
      { jsonpath: '$.name', value: 'B', ...of(77) },
      ...Array.from({ length: 100 }, (_, i) => ({ jsonpath: '$.state.status', value: i, ...of(1) })),
    ],
  });
  stop();
  expect(seen).toEqual([
    [3, 'Sensor'],
    [99, 'A'],
  ]);
  expect(log.mock.calls.join()).toContain('$.missing.password');
  expect(log.mock.calls.join()).not.toContain('secret');
  log.mockRestore();
});

test('processes and the progress of commands are listed until they end', () => {
  const object = open();
  const finished: ProcessFinished[] = [];
  object.finished.listen((one) => finished.push(one));
  applyObjectEvent(object, 'update', {
    processes: { p1: { object_id: 1, code: 0, type: 7, data: 50 }, p2: { object_id: 1 } },
    commands: { c1: { progress: { type: 3, data: 10 } }, c2: { object_id: 2 } },
  });
  applyObjectEvent(object, 'update', { commands: { c2: { progress: { type: 4 } } } });
  expect(object.processes).toEqual([
    { key: 'p1', objectId: 1, type: 7, data: 50 },
    { key: 'command:c1', objectId: 1, type: 3, data: 10 },
    { key: 'command:c2', objectId: 2, type: 4, data: undefined },
  ]);
  applyObjectEvent(object, 'settings', { settings: {}, processes: {} });
  expect(object.processes.map(({ key }) => key)).toEqual(['command:c1', 'command:c2']);
  applyObjectEvent(object, 'delete', {
    commands: { c1: { code: 0 }, c2: null },
    processes: { p9: { code: 3, type: 1 } },
  });
  expect(object.processes).toEqual([]);
  expect(finished).toEqual([
    { key: 'command:c1', objectId: 1, type: 3, code: 0 },
    { key: 'p9', objectId: undefined, type: 1, code: 3 },
  ]);
});
