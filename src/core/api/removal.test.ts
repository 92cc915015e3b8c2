import { expect, test } from 'vitest';
import { refuse } from '../../../cloud/answers';
import { Removal } from './removal';
import { makeClients } from './testClients';

const system = { json: { id: 5, type: 0x1001005 } };
const sensor = { json: { id: 6, type: 0x1002005 } };
const foreign = { json: { id: 7, type: 0x1002005 } };
const programme = { json: { id: 8, isProgramme: true } };

function make(cabinet: 'old' | 'new') {
  const clients = makeClients(cabinet);
  const removal = new Removal(clients.access, clients.newCabinet, clients.oldCabinet, {
    isRemovable: (object) => object !== foreign,
    isProgramme: (object) => object === programme,
  });
  const removed: number[] = [];
  removal.onDeleted((id) => removed.push(id));
  const sent = () => clients.cloud.calls.map(({ method, path, params }) => [method, path, params]);
  return { ...clients, removal, removed, sent };
}

test('the new cabinet deletes a controller by a call of its own, and never with others', async () => {
  const { cloud, removal, removed, sent } = make('new');
  cloud.newCabinet('POST', 'devices/delete_system', () => ({ success: true, error: 0 }));
  cloud.newCabinet('DELETE', 'objects', () => ({}));
  for (const group of [
    [system, sensor],
    [sensor, foreign],
  ])
    await expect(removal.deleteObjects(group)).rejects.toThrow('Object is not removable');
  await expect(removal.deleteObject(foreign)).rejects.toThrow('Object is not removable');
  expect(await removal.deleteObjects([])).toEqual({});
  expect(sent()).toEqual([]);

  await removal.deleteObject(system);
  await removal.deleteObject(sensor);
  await removal.deleteObjects([sensor, programme]);
  expect(sent()).toEqual([
    ['POST', '/api/v4/devices/delete_system', { id: 5 }],
    ['DELETE', '/api/v4/objects', { ids: [6] }],
    ['DELETE', '/api/v4/objects', { ids: [6, 8] }],
  ]);
  expect(removed).toEqual([5, 6, 6, 8]);
});

test('a deletion is not announced if it was refused, or the account has changed', async () => {
  const { cloud, access, removal, removed } = make('new');
  cloud.newCabinet('DELETE', 'objects', () => refuse(17, 200));
  await expect(removal.deleteObject(sensor)).rejects.toMatchObject({ details: { error: 17 } });
  const late = removal.deleteObject(sensor);
  access.switchTo({ token: 'another' });
  await expect(late).rejects.toThrow('Connection changed');
  expect(removed).toEqual([]);
});

test('an object that is gone counts as deleted, and the others are deleted then', async () => {
  const { cloud, removal, removed } = make('new');
  const missing = () => refuse('objectNotFound');
  cloud.newCabinet('POST', 'devices/delete_system', missing);
  cloud.newCabinet('DELETE', 'objects', ({ params }) => ((params.ids as number[]).includes(6) ? missing() : {}));
  await removal.deleteObject(system);
  await removal.deleteObjects([sensor, programme]);
  expect(removed).toEqual([5, 6, 8]);
  expect(cloud.calls.at(-1)!.params.ids).toEqual([8]);
});

test('only an object of someone else can be given up', async () => {
  const { cloud, removal, removed, sent } = make('new');
  cloud.newCabinet('DELETE', 'objects', () => ({}));
  for (const sharing of [0, 1])
    await expect(removal.refuse({ json: { id: 5, access: { sharing } } })).rejects.toThrow('not refused');
  await removal.refuse({ json: { id: 6, access: { sharing: 2 } } });
  expect([sent(), removed]).toEqual([[['DELETE', '/api/v4/objects', { ids: [6] }]], [6]]);
});

test('the old cabinet deletes programmes by a call of their own', async () => {
  const { cloud, removal, removed } = make('old');
  cloud.oldCabinet('task/delete_program_3x_system', () => ({}));
  cloud.oldCabinet('objects/delete_objects', () => ({}));
  await removal.deleteObject(programme);
  await removal.deleteObject(system);
  expect(cloud.calls.map(({ path, params }) => [path, params.id_objects])).toEqual([
    ['/api/task/delete_program_3x_system', [8]],
    ['/api/objects/delete_objects', [5]],
  ]);
  expect(removed).toEqual([8, 5]);
});
