import { autorun, reaction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectionFailure } from '../api/errors';
import type { Json, JsonMap } from '../json/json';
import { settle } from '../realtime/testStreams';
import { setTexts } from '../texts/translate';
import { CloudObject } from './cloudObject';
import { applyObjectEvent } from './objectEvents';
import { makeStore } from './testStore';

const setpoint = 'settings.coolant.setpoint';
const mode = 'settings.coolant.mode';
const list = 'settings.list';

/** Opens an object without a stream. The test plays the cloud, whose command ids are "c1", "c2" … */
function start() {
  const { store, notices, operations, setActive } = makeStore('v3');
  const settings = { coolant: { setpoint: 40, mode: 0 }, list: ['a'] };
  const object = new CloudObject({ id: 7, type: 0x101a001, settings });
  const sent: [number, JsonMap][] = [];
  const send = vi.fn(async (_: number, code: number, data: JsonMap): Promise<JsonMap> => {
    sent.push([code, structuredClone(data)]);
    return { command_id: `c${sent.length}` };
  });
  store.openObject(object, { subscribe: false, send });
  const told: unknown[] = [];
  reaction(
    () => notices.current,
    (notice) => notice && told.push([notice.tone, notice.title, notice.details]),
  );
  const change = (path: string, value: Json, code = 0) => object.queueEdit(code, path, path, () => value);
  const set = (path: string, value: Json, code = 0) => {
    const data = { settings: { coolant: { [path.split('.').at(-1)!]: value } } };
    return object.sendObjectCommand(code, data, new Set([path]), { [path]: value });
  };
  const finish = async (id: string, code: number) => {
    applyObjectEvent(object, 'delete', { commands: { [id]: { code } } });
    await settle();
  };
  return { store, object, sent, send, told, operations, setActive, change, set, finish };
}

const settingsOf = (coolant: JsonMap) => [0, { settings: { coolant } }];

beforeEach(() => {
  vi.useFakeTimers();
  setTexts('ru', { 'app.lockedByProgram': 'Управляет программа' });
});
afterEach(() => void vi.useRealTimers());

test('settings wait for the settings command in flight, and leave together without unchanged values', async () => {
  const { object, sent, set, finish, operations } = start();
  const first = set(setpoint, 41);
  const others = [set(setpoint, 42), set(mode, 0), set(mode, 1), set(setpoint, 41)];
  expect(await first).toBe('c1');
  await finish('c1', 0);
  expect(await Promise.all(others)).toEqual(['c2', 'c2', 'c2', 'c2']);
  expect(sent).toEqual([settingsOf({ setpoint: 41 }), settingsOf({ mode: 1 })]);

  const last = set(mode, 1);
  await finish('c2', 0);
  expect(await last).toBe('');
  expect(sent).toHaveLength(2);
  expect(object.isPathPending(mode)).toBe(false);
  const steps = operations.records.map(({ event, details }) => [event, details.command_id]);
  expect(steps).toEqual([
    ['commandStarted', undefined],
    ...others.map(() => ['commandQueued', undefined]),
    ['commandAccepted', 'c1'],
    ['commandResult', 'c1'],
    ['commandStarted', undefined],
    ['commandAccepted', 'c2'],
    ['commandQueued', undefined],
    ['commandResult', 'c2'],
    ['commandUnchanged', undefined],
  ]);
});

test('a value that is sent with others replaces a waiting change of the same setting', async () => {
  const { object, sent, change, set, finish } = start();
  change(mode, 1);
  change(setpoint, 41);
  void set(setpoint, 45);
  expect(object.valueAt(setpoint)).toBe(45);
  await finish('c1', 0);
  expect(sent).toEqual([settingsOf({ mode: 1 }), settingsOf({ setpoint: 45 })]);
});

test('it also replaces a change that waits for a fresh copy after the return to the app', async () => {
  const { sent, change, set, finish, setActive } = start();
  setActive(false);
  setActive(true);
  const name = 'settings.coolant.name';
  change(name, 'old');
  await set(name, 'new');
  await finish('c1', 0);
  await settle(4000);
  expect(sent).toEqual([settingsOf({ name: 'new' })]);
});

test('after half a minute without a result, the next change is made to the value in flight', async () => {
  const { object, sent, change } = start();
  change(setpoint, 41);
  object.queueEdit(0, setpoint, setpoint, (value) => Number(value) + 1);
  await settle(30_000);
  change(setpoint, 40);
  await settle(30_000);
  expect(sent).toEqual([41, 42, 40].map((value) => settingsOf({ setpoint: value })));
});

test('a null in flight is a value too', async () => {
  const { object, sent, change } = start();
  change(mode, null);
  await settle(30_000);
  change(mode, 0);
  expect(object.valueAt(mode)).toBe(0);
  expect(sent).toEqual([null, 0].map((value) => settingsOf({ mode: value })));
});

test('a change back to the stored value sends nothing', async () => {
  const { object, sent, change, finish } = start();
  change(mode, 1);
  change(setpoint, 41);
  change(setpoint, 40);
  expect(object.isPathPending(setpoint)).toBe(true);
  await finish('c1', 0);
  expect(sent).toEqual([settingsOf({ mode: 1 })]);
  expect(object.isPathPending(setpoint)).toBe(false);
});

test('settings have to wait for another kind of command that changes the same value', async () => {
  const { sent, change, set, finish } = start();
  change(setpoint, 45, 45);
  await expect(set(setpoint, 41)).rejects.toThrow('Object control is busy');
  await expect(set(setpoint, 41, 20)).rejects.toThrow('Object control is busy');
  change(setpoint, 41);
  await settle();
  expect(sent).toHaveLength(1);
  await finish('c1', 0);
  expect(sent.map(([code]) => code)).toEqual([45, 0]);
});

test('a response without a command id is a failure, and the old value is back', async () => {
  const { object, send, told, change } = start();
  send.mockResolvedValueOnce({ command_id: '' });
  change(setpoint, 41);
  await settle();
  expect(object.valueAt(setpoint)).toBe(40);
  const why = 'Ответ сервера не содержит корректный command_id';
  expect(told).toEqual([['error', why, 'Не удалось сохранить изменение']]);
});

test('a command is pending until its result, even if its response was lost', async () => {
  const { object, send, set, finish } = start();
  send.mockImplementationOnce(async () => {
    const data = settingsOf({ setpoint: 41 })[1]!;
    applyObjectEvent(object, 'update', { commands: { c1: { object_id: 7, data } } });
    throw new ConnectionFailure('');
  });
  await expect(set(setpoint, 41)).rejects.toThrow(ConnectionFailure);
  expect(object.isPathPending(setpoint)).toBe(true);
  await finish('c1', 0);
  expect(object.isPathPending(setpoint)).toBe(false);
});

test('a value is pending if another phone began to change it while a response was awaited', async () => {
  const { object, change } = start();
  const seen: boolean[] = [];
  autorun(() => seen.push(object.isPathPending(mode)));
  change(setpoint, 41);
  const data = settingsOf({ mode: 1 })[1]!;
  applyObjectEvent(object, 'update', { commands: { other: { object_id: 7, data } } });
  await settle();
  expect(seen.at(-1)).toBe(true);
});

test('a change of a list waits for the change that another phone has in flight, but not for ever', async () => {
  const { object, sent, finish, setActive } = start();
  const value = ['a', 'x'];
  const other = { object_id: 7, type: 0, data: { settings: { list: value } } };
  const add = (item: string) => object.queueEdit(0, list, list, (items) => [...(items as string[]), item]);
  applyObjectEvent(object, 'update', { commands: { other } });
  add('b');
  await finish('other', 0);
  // The other phone sends its next command at once. Values can be reported after the result.
  applyObjectEvent(object, 'update', { commands: { next: other } });
  await settle(3000);
  await finish('next', 0);
  expect(sent).toEqual([]);
  // The command may be reported once more after its end.
  applyObjectEvent(object, 'update', { commands: { next: other }, updates: [{ jsonpath: `$.${list}`, value }] });
  await settle(3000);
  expect(sent).toEqual([[0, { settings: { list: ['a', 'x', 'b'] } }]]);
  await finish('c1', 0);
  applyObjectEvent(object, 'update', { commands: { another: other } });
  add('c');
  await settle(29_000);
  expect(sent).toHaveLength(1);
  await settle(4000);
  expect(sent).toHaveLength(2);
  await finish('c2', 0);
  applyObjectEvent(object, 'update', { commands: { last: other } });
  add('d');
  expect(sent).toHaveLength(2);
  setActive(false);
  expect(sent).toHaveLength(3);
});

test('a waiting change is dropped if a programme locks the setting, and the user is told', async () => {
  const { object, sent, told, change, finish } = start();
  change(mode, 1);
  change(setpoint, 41);
  applyObjectEvent(object, 'update', { updates: [{ jsonpath: '$.blocked', value: true }] });
  await finish('c1', 0);
  expect(sent).toHaveLength(1);
  expect(object.valueAt(setpoint)).toBe(40);
  expect(told).toEqual([['neutral', 'Управляет программа', undefined]]);
});

test('a reported change is repeated in the list that the user has in flight', async () => {
  const { object, change, finish } = start();
  change(list, ['a', 'b']);
  const other = { jsonpath: `$.${list}`, operation: 'insert', key: 0, value: 'x' };
  applyObjectEvent(object, 'update', { updates: [other] });
  expect([object.storedValueAt(list), object.valueAt(list)]).toEqual([
    ['x', 'a'],
    ['x', 'a', 'b'],
  ]);
  await finish('c1', 0);
  expect(object.storedValueAt(list)).toEqual(['x', 'a', 'b']);
});

test('values that are reported only after the results of their commands do not replace the next one in flight', async () => {
  const { object, change, finish } = start();
  change(list, ['b']);
  change(list, ['c']);
  await finish('c1', 0);
  change(list, ['d']);
  await finish('c2', 0);
  const updates = [['b'], ['c']].map((value) => ({ jsonpath: `$.${list}`, value }));
  applyObjectEvent(object, 'update', { updates });
  expect(object.valueAt(list)).toEqual(['d']);
});

test('a full copy overrides values in flight only where it brings a new value', async () => {
  const { object, change } = start();
  change(setpoint, 41);
  applyObjectEvent(object, 'settings', { settings: { coolant: { setpoint: 40 } } });
  expect(object.valueAt(setpoint)).toBe(41);
  const section = { coolant: { setpoint: 40, mode: 3 } };
  applyObjectEvent(object, 'update', { updates: [{ jsonpath: 'settings', value: section }] });
  expect([object.valueAt(setpoint), object.valueAt(mode)]).toEqual([41, 3]);
  applyObjectEvent(object, 'settings', { settings: { coolant: { setpoint: 50 } } });
  expect(object.valueAt(setpoint)).toBe(50);
});

test('an object that is reopened before all changes were sent takes changes again', async () => {
  const { store, object, sent, change, finish } = start();
  change(setpoint, 41);
  change(setpoint, 42);
  store.closeObject(object);
  expect(() => change(setpoint, 43)).toThrow('Object control is unavailable');
  store.openObject(object);
  await finish('c1', 0);
  change(setpoint, 43);
  await finish('c2', 0);
  expect(sent).toHaveLength(3);
  store.closeObject(object);
  await finish('c3', 0);
  expect(object.control).toBeUndefined();
});
